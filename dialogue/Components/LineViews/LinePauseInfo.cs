using Nightlore.Engine;

namespace Nightlore;

/// <summary>How long the typing rests after any of these characters.</summary>
public sealed class LinePauseInfo
{
    [Authored] public string Characters = "";
    [Authored] public float Duration;
}

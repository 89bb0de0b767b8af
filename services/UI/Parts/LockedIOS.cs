using Nightlore.Engine;

namespace Nightlore;

/// <summary>Locked on devices that may not offer it.</summary>
public sealed class LockedIOS : LockedComponent
{
    [Authored] private bool isIOS;

    public override bool IsLocked() => IsActiveAndEnabled && isIOS;
}

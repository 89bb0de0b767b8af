using Nightlore.Engine;

namespace Nightlore;

/// <summary>Stops a sequence with a question.</summary>
public sealed class ShowChoiceMarker : TimelineMarker
{
    /// <summary>The answer is remembered under it.</summary>
    [Authored] private string m_Id = "";

    /// <summary>A text for each answer.</summary>
    [Authored] private string[] m_LocalizedChoiceTexts = [];

    public string Id => m_Id;
    public IReadOnlyList<string> LocalizedChoiceTexts => m_LocalizedChoiceTexts;
}

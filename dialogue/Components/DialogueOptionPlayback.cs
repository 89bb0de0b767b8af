namespace Nightlore;

/// <summary>One choice as it is shown.</summary>
public sealed class DialogueOptionPlayback
{
    /// <summary>Its place among all of its set, those that can't be chosen included.</summary>
    public int DialogueOptionID { get; set; }
    public string TextID { get; set; } = "";
    public DialogueLocalizedLine Line { get; set; } = new();
    public bool IsAvailable { get; set; }
    public bool IsPlayback { get; set; }
    public bool SelectedOption { get; set; }
}

public sealed class DialogueOptionPlaybackState
{
    /// <summary>True when the story is replayed: <see cref="SelectedOption"/> then contains what was chosen before.</summary>
    public bool IsPlayback { get; set; }

    /// <summary>-1 while nothing is chosen.</summary>
    public int SelectedOption { get; set; } = -1;
    public DialogueOptionPlayback[] Options { get; set; } = [];
}

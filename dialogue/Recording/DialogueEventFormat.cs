namespace Nightlore;

/// <summary>The codes of the entries in a recording. Each is followed by the entry's data.</summary>
public enum DialogueEventFormat : short
{
    DialogueStart = 0,
    DialogueComplete = 1,
    StartNode = 2,
    CompleteNode = 3,
    Line = 4,
    OptionSelected = 5,
    Snapshot = 6,
    Command = 7,
}

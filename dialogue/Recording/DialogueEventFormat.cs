namespace Nightlore;

/// <summary>What stands in a recording: the code, then what belongs to it.</summary>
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

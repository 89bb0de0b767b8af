/*
 * Reads the data of line and option events, after the event's code has been read. The fields carry
 * no marks, so they must be read in the order in which the recorder's RecordLineNoHeader and
 * RecordOptionSelected wrote them.
 */
namespace Nightlore;

public static class DialogueScriptReaderUtility
{
    public static (string Id, string[] Substitutions) ReadLineInternal(DialogueStreamReader reader)
    {
        var id = reader.ReadString();
        var substitutions = new string[reader.ReadInt32()];
        for (var i = 0; i < substitutions.Length; i++)
            substitutions[i] = reader.ReadString();
        return (id, substitutions);
    }

    public static DialogueOptionPlaybackState ReadScriptOptionSelected(DialogueStreamReader reader, DialogueRunnerRecorder recorder)
    {
        var selected = reader.ReadInt32();
        var options = new DialogueOptionPlayback[reader.ReadInt32()];
        for (var i = 0; i < options.Length; i++)
        {
            var (id, substitutions) = ReadLineInternal(reader);
            // The initializers run from top to bottom, so their order is the order in the stream.
            // Before Initialize has given a way to localize, the line has just its id and
            // substitutions.
            options[i] = new()
            {
                Line = recorder.GetLocalizedLineFunc?.Invoke(id, substitutions) ?? new() { TextID = id, Substitutions = substitutions },
                DialogueOptionID = reader.ReadInt32(),
                TextID = reader.ReadString(),
                IsAvailable = reader.ReadBoolean(),
                IsPlayback = true,
            };
            // The selection is an option's id, not its index: 7 marks the option whose id is 7.
            options[i].SelectedOption = options[i].DialogueOptionID == selected;
        }
        return new() { IsPlayback = true, SelectedOption = selected, Options = options };
    }
}

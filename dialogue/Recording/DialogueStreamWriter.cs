using System.Text;

namespace Nightlore;

/// <summary>Appends events to a story's recording, which it shares with the <see cref="DialogueStreamReader"/>.</summary>
public sealed class DialogueStreamWriter(DialogueRunnerRecorder recorder, Stream stream) : IDisposable
{
    private readonly BinaryWriter writer = new(stream, Encoding.UTF8, leaveOpen: true);

    public DialogueRunnerRecorder ScriptPlayer { get; } = recorder;

    public long Position
    {
        get => stream.Position;
        set => stream.Position = value;
    }

    public void BeginWriteEvent(DialogueEventFormat code)
    {
        writer.Write((short)code);
        ScriptPlayer.WriteCount++;
    }

    public void Write(string value) => writer.Write(value);
    public void Write(int value) => writer.Write(value);
    public void Write(bool value) => writer.Write(value);
    public void Write(float value) => writer.Write(value);
    public void Write(long value) => writer.Write(value);
    public void Write(decimal value) => writer.Write(value);
    public void Write(byte value) => writer.Write(value);
    public void Write(short value) => writer.Write(value);
    public void Write(char value) => writer.Write(value);
    public void Write(char[] value) => writer.Write(value);
    public void Write(char[] value, int index, int count) => writer.Write(value, index, count);
    public void Write(byte[] value) => writer.Write(value);
    public void Write(byte[] value, int index, int count) => writer.Write(value, index, count);

    /// <summary>Only a number goes into the recording; the recorder keeps the name that belongs to it.</summary>
    public void WritePropertyName(string name) => writer.Write(ScriptPlayer.GetPropertyName(name).Id);

    public void Write(PropertyName name)
    {
        if (!ScriptPlayer.TryGetPropertyNameString(name, out _))
        {
            ScriptPlayer.Presenter?.LogError(
                $"Could not find property name {name.Id}, we MUST always generate a property name from string so that we can store the pairing! Call WritePropertyName instead");
        }
        writer.Write(name.Id);
    }

    public PropertyName GetPropertyName(string name) => ScriptPlayer.GetPropertyName(name);

    public bool TryGetPropertyNameString(PropertyName name, out string? text) => ScriptPlayer.TryGetPropertyNameString(name, out text);

    public void LogRecording(string message)
    {
        if (ScriptPlayer.Logging)
            ScriptPlayer.Presenter?.Log(ScriptPlayer.DebugLogShowStreamPosition ? $"{message}\n{stream.Position}/{stream.Length}" : message);
    }

    public void Dispose() => writer.Dispose();
}

/// <summary>A name as a number. Equal names give equal numbers while the game runs.</summary>
public readonly record struct PropertyName(int Id)
{
    public static PropertyName Of(string name)
    {
        // FNV-1a: the same in every run of the game, unlike the hash of a string.
        var hash = 2166136261u;
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619u;
        return new(unchecked((int)hash));
    }
}

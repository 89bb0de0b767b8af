using Nightlore.Engine;

namespace Brindle;

public readonly record struct LogLine(LogType Type, string Text);

/// <summary>
/// Writes log lines to the terminal, and keeps the last ones for the console window. While it is disabled, nothing is logged.
/// </summary>
public sealed class EngineLogger : ILogHandler
{
    private const int Kept = 2000;

    private readonly Lock gate = new();
    private readonly Queue<LogLine> lines = new();

    public bool Enabled { get; set; } = true;

    /// <summary>Receives the lines instead of the terminal.</summary>
    public Action<LogLine>? Output { get; set; }

    public event Action<LogLine>? Written;

    public LogLine[] Lines
    {
        get
        {
            lock (gate)
                return [.. lines];
        }
    }

    public void LogFormat(LogType logType, object? context, string format, params object?[] args) =>
        Write(logType, args.Length == 0 ? format : string.Format(format, args));

    public void LogException(Exception exception, object? context) =>
        Write(LogType.Exception, context is string { Length: > 0 } where ? $"{where}: {exception}" : exception.ToString());

    public void Write(LogType type, string text)
    {
        if (!Enabled)
            return;
        var line = new LogLine(type, text);
        lock (gate)
        {
            lines.Enqueue(line);
            if (lines.Count > Kept)
                lines.Dequeue();
        }
        if (Output is { } output)
            output(line);
        else
            Log.ToConsole(new(type switch { LogType.Log => LogLevel.Log, LogType.Warning => LogLevel.Warning, _ => LogLevel.Error }, text, null));
        Written?.Invoke(line);
    }
}

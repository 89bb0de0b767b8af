/*
 * Sends the messages of the game and the engine to one EngineLogger, and passes commands on to a
 * CommandCollection. The plain, tagged and warning or error overloads end in Write, which filters,
 * formats and stamps the line; exceptions take their own way through LogException, to crash
 * reporting, listeners and log. The constructor puts Take into the host's log sink, so engine
 * entries join the same two ways. Dispose undoes this. Failures of unobserved tasks are logged
 * only after SetupUnobservedTaskExceptions has been called.
 */
using System.Globalization;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The game's logger and its command console. Lines carry the seconds since the start; exceptions also go to crash reporting.
/// </summary>
public sealed class BConsole : ILogger, ICommandConsole, IDisposable
{
    private readonly CommandCollection commands = new();
    private readonly Host host;
    private readonly ICrashReporting? crashReporting;
    private readonly Action<LogEntry>? formerSink;

    public BConsole(Host host, EngineLogger engineDefaultHandler, ICrashReporting? crashReporting = null)
    {
        (this.host, this.crashReporting, EngineDefaultHandler) = (host, crashReporting, engineDefaultHandler);
        // Kept only so that Dispose can put it back; Take doesn't pass entries on to it.
        formerSink = host.LogSink;
        host.LogSink = Take;
        logEnabled = true;
    }

    public event Action<Exception>? OnExceptionLogged;

    /// <summary>Set once crash reporting has started.</summary>
    public bool CrashReportingAvailable { get; set; }
    public EngineLogger EngineDefaultHandler { get; }
    public LogType filterLogType { get; set; } = LogType.Log;

    /// <summary>Switches the output of <see cref="EngineLogger"/>. If it is off, nothing in the game is logged.</summary>
    public bool logEnabled
    {
        get => EngineDefaultHandler.Enabled;
        set => EngineDefaultHandler.Enabled = value;
    }

    public ILogHandler logHandler => this;

    public IReadOnlyCollection<string> CommandPaths => commands.Paths;

    /// <summary>
    /// Lower values are graver, so a filter of Warning (2) lets Error, Assert and Warning through
    /// and stops Log (3). Exception is 4, the highest, and needs its own tests: exceptions pass any
    /// filter, and a filter of Exception lets nothing else through.
    /// </summary>
    public bool IsLogTypeAllowed(LogType logType) =>
        logEnabled && (logType == LogType.Exception || filterLogType != LogType.Exception && logType <= filterLogType);

    public void Log(LogType logType, object? message) => Log(logType, message, (object?)null);

    public void Log(LogType logType, object? message, object? context) => Write(logType, null, message);

    public void Log(LogType logType, string tag, object? message) => Write(logType, tag, message);

    public void Log(LogType logType, string tag, object? message, object? context) => Write(logType, tag, message);

    public void Log(object? message) => Write(LogType.Log, null, message);

    public void Log(string tag, object? message) => Write(LogType.Log, tag, message);

    public void Log(string tag, object? message, object? context) => Write(LogType.Log, tag, message);

    public void LogWarning(string tag, object? message) => Write(LogType.Warning, tag, message);

    public void LogWarning(string tag, object? message, object? context) => Write(LogType.Warning, tag, message);

    public void LogError(string tag, object? message) => Write(LogType.Error, tag, message);

    public void LogError(string tag, object? message, object? context) => Write(LogType.Error, tag, message);

    public void LogFormat(LogType logType, string format, params object?[] args)
    {
        // Checked before formatting, to spare the work for a line that would be dropped. Without
        // arguments the format is taken literally, so braces in it can't throw.
        if (IsLogTypeAllowed(logType))
            Write(logType, null, args.Length == 0 ? format : string.Format(format, args));
    }

    /// <summary>
    /// Goes straight to the handler: no filter by type and no time stamp, only the handler's own
    /// switch.
    /// </summary>
    void ILogHandler.LogFormat(LogType logType, object? context, string format, params object?[] args) =>
        EngineDefaultHandler.LogFormat(logType, context, format, args);

    public void LogException(Exception exception) => LogException(exception, null);

    public void LogException(Exception exception, object? context)
    {
        // Reporting and listeners come before the switch is read, so both still get the exception
        // while logging is off.
        if (CrashReportingAvailable)
            LogCrashReportException(exception);
        OnExceptionLogged?.Invoke(exception);
        if (logEnabled)
            EngineDefaultHandler.LogException(exception, context);
    }

    public void AddCommand(string commandPath, Action<ICommandConsoleContext> action) => commands.InsertCommand(commandPath, action);

    public void InvokeCommand(string commandPath) => commands.InvokeAction(commandPath);

    /// <summary>
    /// To be called once: a second call would subscribe twice, and Dispose takes away one
    /// subscription.
    /// </summary>
    public void SetupUnobservedTaskExceptions() => TaskScheduler.UnobservedTaskException += LogExceptionsThatAreHiddenByAwaiting;

    public void Dispose()
    {
        TaskScheduler.UnobservedTaskException -= LogExceptionsThatAreHiddenByAwaiting;
        // Delegates are equal when target and method are, so this finds our own sink. One that
        // somebody else has installed since then stays.
        if (host.LogSink == Take)
            host.LogSink = formerSink;
    }

    /// <summary>Reports the parts of an aggregate exception one by one. If reporting fails, that is only logged.</summary>
    private void LogCrashReportException(Exception exception)
    {
        // Read for each exception, so a change of the setting counts from the next one on.
        if (crashReporting is not { IsCollectionEnabled: true } reporting)
            return;
        try
        {
            if (exception is not AggregateException aggregate)
            {
                reporting.RecordException(exception);
                return;
            }
            // Nested aggregates are dissolved: one that holds A and another aggregate of B and C
            // is recorded as A, B and C.
            foreach (var inner in aggregate.Flatten().InnerExceptions)
                reporting.RecordException(inner);
        }
        catch (Exception e)
        {
            // Written to the handler directly, because LogException would call the failing
            // reporter again and could go round without end.
            EngineDefaultHandler.Write(LogType.Warning, $"Crash reporting failed: {e.Message}");
        }
    }

    /// <summary>
    /// The runtime raises this when a failed task is finalized and nobody has looked at its
    /// exception, so it comes late and on the finalizer's thread.
    /// </summary>
    private void LogExceptionsThatAreHiddenByAwaiting(object? sender, UnobservedTaskExceptionEventArgs e) => LogException(e.Exception);

    private void Write(LogType type, string? tag, object? message)
    {
        if (!IsLogTypeAllowed(type))
            return;
        // Numbers and dates in the message look the same under any culture, and null becomes
        // "Null".
        var text = message is IFormattable formattable ? formattable.ToString(null, CultureInfo.InvariantCulture) : message?.ToString() ?? "Null";
        // The time follows the current culture, unlike the message. After 12.5 seconds, "ready"
        // with the tag "Save" gives "[12.5000000] Save | ready", or a decimal comma where the
        // culture has one.
        var time = ((float)host.Time.UnscaledSeconds).ToString("0.0000000", CultureInfo.CurrentCulture);
        EngineDefaultHandler.Write(type, tag is null ? $"[{time}] {text}" : $"[{time}] {tag} | {text}");
    }

    /// <summary>Logs an entry that comes from the engine.</summary>
    private void Take(LogEntry entry)
    {
        switch (entry.Level)
        {
            // The message travels as the context, which EngineLogger puts before the exception's
            // text. An entry of this level must carry an exception.
            case LogLevel.Exception: LogException(entry.Exception!, entry.Message); break;
            case LogLevel.Error: LogError("Engine", entry.Message); break;
            case LogLevel.Warning: LogWarning("Engine", entry.Message); break;
            default: Log("Engine", entry.Message); break;
        }
    }
}

namespace Brindle;

public enum LogType
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

public interface ILogHandler
{
    void LogFormat(LogType logType, object? context, string format, params object?[] args);
    void LogException(Exception exception, object? context);
}

/// <summary>The game's log. A tag names the part of the game that writes, a context the object that the message is about.</summary>
public interface ILogger : ILogHandler
{
    bool logEnabled { get; set; }
    LogType filterLogType { get; set; }
    bool IsLogTypeAllowed(LogType logType);
    void Log(LogType logType, object? message);
    void Log(LogType logType, object? message, object? context);
    void Log(LogType logType, string tag, object? message);
    void Log(LogType logType, string tag, object? message, object? context);
    void Log(object? message);
    void Log(string tag, object? message);
    void Log(string tag, object? message, object? context);
    void LogWarning(string tag, object? message);
    void LogWarning(string tag, object? message, object? context);
    void LogError(string tag, object? message);
    void LogError(string tag, object? message, object? context);
    void LogFormat(LogType logType, string format, params object?[] args);
    void LogException(Exception exception);
}

/// <summary>Reports exceptions to the developers of the game.</summary>
public interface ICrashReporting
{
    bool IsCollectionEnabled { get; }
    void RecordException(Exception exception);

    void SetUserId(string id) { }
}

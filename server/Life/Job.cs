namespace Nightlore.Server;

/// <summary>
/// Work that is due at some time, whether anybody plays or not. Deriving from this is all: the server finds the class by itself.
/// Each run is a short transaction of its own. After days without a running server a job runs once: it computes what has happened since.
/// </summary>
public abstract class Job
{
    internal const string List = "jobs";

    /// <summary>What was due is no longer when this returns, unless it is scheduled again.</summary>
    /// <param name="subject">Whom or what it was scheduled for.</param>
    /// <param name="due">When it should have run, in Unix seconds like <see cref="Call.Now"/>.</param>
    public abstract void Run(Call call, string subject, long due);

    /// <summary>When it is due after a clock that was far ahead was set right, for jobs that belong to an hour of the day.</summary>
    public virtual long? PlanAnew(Call call, string subject) => null;
}

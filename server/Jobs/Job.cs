using System.Globalization;

namespace Nightlore.Server;

/// <summary>
/// Work that runs at a set time, whether anybody plays or not. The server finds derived classes by itself.
/// Each run is a short transaction. After days without a server, a job runs once and computes what has happened since.
/// </summary>
public abstract class Job
{
    internal const string List = "jobs";

    /// <summary>Runs once. Plan the job again here if it should be repeated.</summary>
    /// <param name="subject">The id for which it was planned.</param>
    /// <param name="due">When it should have run, in Unix seconds like <see cref="Call.Now"/>.</param>
    public abstract void Run(Call call, string subject, long due);

    /// <summary>A new time after a clock that was far ahead is set right. Only jobs that belong to an hour of the day need it.</summary>
    public virtual long? PlanAnew(Call call, string subject) => null;

    /// <summary>For jobs that are planned for a shard.</summary>
    protected static int ShardOf(string subject) => int.Parse(subject, CultureInfo.InvariantCulture);
}

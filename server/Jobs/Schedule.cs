namespace Nightlore.Server;

public static class Schedule
{
    /// <summary>The job runs at that time, or as soon as a server runs. A second plan for the same subject replaces the first.</summary>
    public static void Plan<T>(this World world, string subject, long at)
        where T : Job =>
        world.EnterJob($"{typeof(T).Name} {subject}", at);

    public static bool IsPlanned<T>(this World world, string subject)
        where T : Job =>
        world.ValueIn(Job.List, $"{typeof(T).Name} {subject}") is not null;

    public static bool IsDue<T>(this World world, string subject, long now)
        where T : Job =>
        world.ValueIn(Job.List, $"{typeof(T).Name} {subject}") <= now;

    public static void Cancel<T>(this World world, string subject)
        where T : Job =>
        world.Leave(Job.List, $"{typeof(T).Name} {subject}");
}

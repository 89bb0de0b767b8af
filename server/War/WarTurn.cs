namespace Nightlore.Server;

/// <summary>Lets a war go on at the time of its next event.</summary>
internal sealed class WarTurn : Job
{
    public override void Run(Call call, string subject, long due)
    {
        var war = War.FindOrBegin(subject, call);
        war.PlayOn();
        war.Save();
    }

    /// <summary>Starts the shard's war and those of its cluster. From then on, they plan their own turns.</summary>
    public static void Begin(int shard, Call call)
    {
        // Neighbours must exist first. On this shard they do: of jobs due at the same time, theirs runs first. Other shards take a few minutes.
        Begin($"{shard}", 0, call);
        foreach (var instance in ClusterWars.InstancesOf(shard, call))
            Begin(instance, 300, call);
    }

    private static void Begin(string instance, int seconds, Call call)
    {
        if (!call.World.IsPlanned<WarTurn>(instance))
            call.World.Plan<WarTurn>(instance, call.Now + seconds);
    }
}

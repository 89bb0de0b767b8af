using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Lets a war go on, whether anybody looks or not.</summary>
internal sealed class WarTurn : Job
{
    public override void Run(Call call, string subject, long due)
    {
        var war = War.FindOrBegin(subject, call);
        war.PlayOn();
        war.Save();
    }

    /// <summary>The shard's war, and those that it fights together with others. Once begun, they go on by themselves.</summary>
    public static void Begin(int shard, Call call)
    {
        // Of what is due at one time the neighbours move in first, by name. Those elsewhere take a few minutes.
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

/// <summary>Somebody's house or teams have changed, or the account was erased.</summary>
internal sealed class WarChange : Job
{
    public override void Run(Call call, string subject, long due)
    {
        var (uid, shard) = subject.Split(' ') is [var first, var second] ? (first, int.Parse(second, CultureInfo.InvariantCulture)) : throw new ArgumentException($"\"{subject}\" names no player and shard.");
        foreach (var instance in ClusterWars.InstancesOf(shard, call).Prepend($"{shard}"))
        {
            if (War.Find(instance, call) is not { } war || !war.Concerns(uid))
                continue;
            war.CatchUp();
            war.Update(uid);
            war.Save();
        }
    }

    public static void Plan(string uid, int shard, World world, long now) => world.Plan<WarChange>($"{uid} {shard}", now);
}

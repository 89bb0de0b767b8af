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

/// <summary>Takes up what has changed of the houses and teams of those who fight, and whose account was erased: all of it at once, every few seconds.</summary>
internal sealed class WarChanges : Job
{
    private const int Seconds = 3;

    public override void Run(Call call, string subject, long due)
    {
        var shard = int.Parse(subject, CultureInfo.InvariantCulture);
        var changed = call.World.Survey(ListOf(shard)).Select(static x => x.Member).ToArray();
        // Whoever comes meanwhile finds this job planned, and plans none. So it looks again, until there is surely nobody: a count notices who comes, a survey doesn't.
        if (changed.Length == 0 && call.World.CountIn(ListOf(shard)) == 0)
            return;
        call.World.Plan<WarChanges>(subject, call.Now + Seconds);
        foreach (var person in changed)
            call.World.Leave(ListOf(shard), person);
        foreach (var instance in ClusterWars.InstancesOf(shard, call).Prepend($"{shard}"))
        {
            if (War.Find(instance, call) is not { } war)
                continue;
            var concerned = changed.Select(UidOf).Where(war.Concerns).ToArray();
            if (concerned.Length == 0)
            {
                war.PutBack();
                continue;
            }
            war.CatchUp();
            foreach (var uid in concerned)
                war.Update(uid);
            war.Save();
        }
    }

    public static void Plan(string uid, int shard, World world, long now)
    {
        world.Enter(ListOf(shard), $"{uid} changed", now);
        if (!world.IsPlanned<WarChanges>($"{shard}"))
            world.Plan<WarChanges>($"{shard}", now + Seconds);
    }

    private static string ListOf(int shard) => $"{shard} WarChanges";

    /// <summary>Whoever is erased leaves all lists. This entry has another name, and stays.</summary>
    private static string UidOf(string member) => member.Split(' ')[0];
}

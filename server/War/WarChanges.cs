namespace Nightlore.Server;

/// <summary>Brings changes of houses, teams and accounts into the wars, all together every few seconds.</summary>
internal sealed class WarChanges : Job
{
    private const int Seconds = 3;

    public override void Run(Call call, string subject, long due)
    {
        var shard = ShardOf(subject);
        var changed = call.World.Survey(ListOf(shard)).Select(static x => x.Member).ToArray();
        // A change that comes meanwhile finds this job planned and plans none. So the job runs until the list is surely empty:
        // unlike a survey, a count conflicts with new entries.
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

    /// <summary>An erased account leaves all lists under its id. The entry's longer name keeps it here.</summary>
    private static string UidOf(string member) => member.Split(' ')[0];
}

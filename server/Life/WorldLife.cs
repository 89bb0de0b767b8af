using System.Diagnostics;
using System.Reflection;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Runs the jobs that are due, beside the requests. What is late goes first: nobody meets a world from yesterday.</summary>
internal sealed class WorldLife(WorldFile file, WorldContent content, WorldKey key, Chance chance, int jobPatience, Action<string> log)
{
    private const long SecondsToNextTry = 3600;

    /// <summary>A clock that goes back by less only lets the jobs wait a little.</summary>
    private const long SecondsSetBack = 2 * Constants.SECONDS_IN_DAY;

    private static readonly TimeSpan round = TimeSpan.FromMinutes(1);

    private readonly Dictionary<string, Job> jobs = Assembly.GetExecutingAssembly().GetTypes()
        .Where(x => !x.IsAbstract && x.IsAssignableTo(typeof(Job)))
        .ToDictionary(x => x.Name, x => (Job)Activator.CreateInstance(x)!);

    public async Task GoOnAsync(CancellationToken stopping)
    {
        try
        {
            while (true)
            {
                // Another server on the same world may have planned something.
                file.NextJob = 0;
                await CatchUpAsync(0, stopping);
                await file.JobPlanned.WaitAsync(TimeSpan.FromSeconds(Math.Clamp(file.NextJob - CommonUtils.UnixTimeSeconds(), 1, (long)round.TotalSeconds)), stopping);
            }
        }
        catch (OperationCanceledException)
        {
            // The server stops.
        }
    }

    /// <summary>Before a request. Costs nothing while no job is late.</summary>
    public ValueTask CatchUpAsync() => CatchUpAsync(jobPatience, CancellationToken.None);

    /// <summary>A call that no game has asked for.</summary>
    public async Task DoAsync(Action<Call> work)
    {
        using var world = await file.OpenAloneAsync();
        var call = new Call(world, content, key, chance, null);
        work(call);
        Store(call);
    }

    private async ValueTask CatchUpAsync(long patience, CancellationToken cancel)
    {
        while (CommonUtils.UnixTimeSeconds() - patience >= file.NextJob)
        {
            using var world = await file.OpenAloneAsync(cancel);
            BringBack(world);
            var next = world.AtLeast(Job.List, 0, 1).FirstOrDefault();
            file.NextJob = next?.Value ?? long.MaxValue;
            if (next is null || next.Value > CommonUtils.UnixTimeSeconds() - patience || !Run(next, world))
                return;
        }
    }

    /// <summary>Plans that were made by a clock that was far ahead lie in a future that never came: they are as far away now as they were then.</summary>
    private static void BringBack(World world)
    {
        var (now, last) = (CommonUtils.UnixTimeSeconds(), world.Find<LastRound>(Job.List)?.At ?? 0);
        if (last - now <= SecondsSetBack)
            return;
        foreach (var job in world.AtLeast(Job.List, 0, int.MaxValue).ToArray())
            world.EnterJob(job.Member, Math.Max(now, job.Value - (last - now)));
        world.Store(Job.List, new LastRound { At = now });
        world.Commit();
        world.StartAgain();
    }

    /// <returns>Whether it makes sense to go on at once.</returns>
    private bool Run(Place next, World world)
    {
        var (name, subject) = next.Member.Split(' ', 2) is [var first, var second] ? (first, second) : (next.Member, "");
        var started = Stopwatch.GetTimestamp();
        try
        {
            var call = new Call(world, content, key, chance, null);
            world.Leave(Job.List, next.Member);
            // A job of an older version that nobody does any more is forgotten.
            jobs.GetValueOrDefault(name)?.Run(call, subject, next.Value);
            world.Store(Job.List, new LastRound { At = call.Now });
            Store(call);
            log($"job {next.Member}: done, {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0.0} ms");
            return true;
        }
        catch (Exception e)
        {
            log($"job {next.Member}: {e}");
            return PutOff(next, world);
        }
    }

    private void Store(Call call)
    {
        Standings.BringUpToDate(call.World, content, call.Now);
        News.MentionShared(call.World);
        News.KeepForOthers(call.World, caller: null);
        call.World.Commit();
    }

    /// <summary>A job that fails must not hold up the others.</summary>
    private bool PutOff(Place job, World world)
    {
        try
        {
            world.StartAgain();
            world.EnterJob(job.Member, CommonUtils.UnixTimeSeconds() + SecondsToNextTry);
            world.Commit();
            return true;
        }
        catch (Exception e)
        {
            // Most likely the disk is full. Everything is as it was, and the next request tries again.
            log($"job {job.Member} can't be put off: {e.Message}");
            return false;
        }
    }
}

/// <summary>When a job ran last, by the clock of that time.</summary>
internal sealed class LastRound
{
    public long At { get; set; }
}

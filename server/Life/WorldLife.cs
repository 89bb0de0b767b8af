using System.Diagnostics;
using System.Reflection;
using Duskmere;
using Microsoft.Data.Sqlite;

namespace Nightlore.Server;

/// <summary>Runs the jobs that are due, beside the requests. What is late goes first: nobody meets a world from yesterday.</summary>
/// <param name="jobPatience">With 0, jobs run one after the other, and a test finds the same world each time.</param>
internal sealed class WorldLife(WorldFile file, WorldContent content, WorldKey key, Chance chance, int jobPatience, Action<string> log, Action<string> logFault)
{
    private const long SecondsToNextTry = 3600;
    private const long MillisecondsStuck = 5000;
    private const int MostPerRound = 100;
    private const int MostAtOnce = 4;

    /// <summary>A clock that goes back by less only lets the jobs wait a little.</summary>
    private const long SecondsSetBack = 600;

    private static readonly TimeSpan round = TimeSpan.FromMinutes(1);

    private readonly ParallelOptions atOnce = new() { MaxDegreeOfParallelism = jobPatience == 0 ? 1 : MostAtOnce };

    /// <summary>Nobody begins a round before the last one is over.</summary>
    private readonly SemaphoreSlim turn = new(1, 1);

    private readonly Dictionary<string, Job> jobs = Assembly.GetExecutingAssembly().GetTypes()
        .Where(x => !x.IsAbstract && x.IsAssignableTo(typeof(Job)))
        .ToDictionary(x => x.Name, x => (Job)Activator.CreateInstance(x)!);

    /// <summary>The last round has found jobs that could neither be done nor put off.</summary>
    private volatile bool hasStuckJobs;
    private long nextTry;

    /// <summary>When it was last noted that jobs have run.</summary>
    private long noted;

    public async Task GoOnAsync(CancellationToken stopping)
    {
        try
        {
            while (true)
            {
                // Whatever the time of the next job: another server on the same world may have planned something.
                while (await PlayRoundAsync(0, stopping))
                {
                }
                // What can't be stored now can't be stored in a second either.
                var wait = hasStuckJobs ? (long)round.TotalSeconds : Math.Clamp(file.NextJob - CommonUtils.UnixTimeSeconds(), 1, (long)round.TotalSeconds);
                await file.JobPlanned.WaitAsync(TimeSpan.FromSeconds(wait), stopping);
            }
        }
        catch (OperationCanceledException)
        {
            // The server stops.
        }
    }

    /// <summary>Before a request. Costs nothing while no job is late, and the clock goes on.</summary>
    public async ValueTask CatchUpAsync()
    {
        // Every request would try the same in vain.
        if (hasStuckJobs && Environment.TickCount64 < nextTry)
            return;
        while ((CommonUtils.UnixTimeSeconds() is var now && now - jobPatience >= file.NextJob || now < noted - SecondsSetBack)
            && await PlayRoundAsync(jobPatience, CancellationToken.None))
        {
        }
    }

    /// <summary>A call that no game has asked for.</summary>
    public async Task DoAsync(Action<Call> work)
    {
        using var world = await file.OpenAloneAsync();
        var call = new Call(world, content, key, chance, null);
        work(call);
        Finish(call);
        world.Commit();
    }

    /// <returns>Whether there may be more to do.</returns>
    private async Task<bool> PlayRoundAsync(long patience, CancellationToken cancel)
    {
        await turn.WaitAsync(cancel);
        try
        {
            var due = await FindDueAsync(patience);
            hasStuckJobs = false;
            await Parallel.ForEachAsync(due, atOnce, async (job, _) =>
            {
                // Not "|=": it would take up what was true before the wait.
                if (!await RunAsync(job))
                    (hasStuckJobs, nextTry) = (true, Environment.TickCount64 + MillisecondsStuck);
            });
            return due.Count > 0 && !hasStuckJobs;
        }
        catch (SqliteException e)
        {
            // Whoever asks something of the world is told what is wrong with it. The jobs wait for the next round.
            logFault($"Nobody can look for jobs: {e.Message}");
            return false;
        }
        finally
        {
            turn.Release();
        }
    }

    /// <summary>Only jobs of one kind run side by side: of what is due at one time, some rely on others that come first by name.</summary>
    private async Task<List<Place>> FindDueAsync(long patience)
    {
        await BringBackAsync();
        file.WatchPlans();
        using var world = file.Open();
        var next = world.AtLeast(Job.List, 0, MostPerRound);
        file.ExpectNextJob(next.Count == 0 ? long.MaxValue : next[0].Value);
        var latest = CommonUtils.UnixTimeSeconds() - patience;
        return [.. next.TakeWhile(x => x.Value <= latest && KindOf(x) == KindOf(next[0]))];
    }

    /// <summary>
    /// Plans that were made by a clock that was far ahead lie in a future that never came. They are as far away now as they were then, and those that
    /// belong to an hour of the day find it anew.
    /// </summary>
    private async Task BringBackAsync()
    {
        using (var world = file.Open())
        {
            noted = Math.Min(noted, CommonUtils.UnixTimeSeconds());
            if (!IsSetBack(world))
                return;
        }
        await file.DoAsync(world =>
        {
            if (!IsSetBack(world))
                return null;
            var call = new Call(world, content, key, chance, null);
            var ahead = world.Find<LastRound>(Job.List)!.At - call.Now;
            foreach (var job in world.AtLeast(Job.List, 0, int.MaxValue))
                world.EnterJob(job.Member, jobs.GetValueOrDefault(KindOf(job))?.PlanAnew(call, SubjectOf(job)) ?? Math.Max(call.Now, job.Value - ahead));
            world.Store(Job.List, new LastRound { At = call.Now });
            return world.Take();
        });
    }

    private static bool IsSetBack(World world) => world.Find<LastRound>(Job.List)?.At - CommonUtils.UnixTimeSeconds() > SecondsSetBack;

    /// <returns>Whether it makes sense to go on at once.</returns>
    private async Task<bool> RunAsync(Place job)
    {
        var started = Stopwatch.GetTimestamp();
        try
        {
            var now = CommonUtils.UnixTimeSeconds();
            await file.DoAsync(world => Run(job, world));
            if (Math.Abs(now - noted) >= round.TotalSeconds)
                noted = now;
            log($"job {job.Member}: done, {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0.0} ms");
            return true;
        }
        catch (Exception e)
        {
            logFault($"job {job.Member}: {(e is SqliteException ? e.Message : e)}");
            return await PutOffAsync(job);
        }
    }

    /// <returns>Nothing if another server was faster.</returns>
    private WorldChanges? Run(Place job, World world)
    {
        if (world.ValueIn(Job.List, job.Member) != job.Value)
            return null;
        var call = new Call(world, content, key, chance, null);
        world.Leave(Job.List, job.Member);
        // A job of an older version that nobody does any more is forgotten.
        jobs.GetValueOrDefault(KindOf(job))?.Run(call, SubjectOf(job), job.Value);
        if (Math.Abs(call.Now - noted) >= round.TotalSeconds)
            world.Store(Job.List, new LastRound { At = call.Now });
        Finish(call);
        return world.Take();
    }

    private void Finish(Call call)
    {
        Standings.BringUpToDate(call.World, content, call.Now);
        News.MentionShared(call.World);
        News.KeepForOthers(call.World, caller: null);
    }

    /// <summary>A job that fails must not hold up the others.</summary>
    private async Task<bool> PutOffAsync(Place job)
    {
        try
        {
            await file.DoAsync(world =>
            {
                world.EnterJob(job.Member, CommonUtils.UnixTimeSeconds() + SecondsToNextTry);
                return world.Take();
            });
            return true;
        }
        catch (Exception e)
        {
            // Most likely the disk is full. Everything is as it was, and one of the next requests tries again.
            logFault($"job {job.Member} can't be put off: {e.Message}");
            return false;
        }
    }

    private static string KindOf(Place job) => job.Member.Split(' ', 2)[0];

    private static string SubjectOf(Place job) => job.Member.Split(' ', 2) is [_, var subject] ? subject : "";
}

/// <summary>When a job ran last, by the clock of that time.</summary>
internal sealed class LastRound
{
    public long At { get; set; }
}

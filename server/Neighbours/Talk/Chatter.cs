using Duskmere;

namespace Nightlore.Server;

/// <summary>What was said among the neighbours of a shard, so that nobody reads the same twice.</summary>
public sealed class Chatter
{
    private const int TalksPerDay = 5;
    private const int SecondsBetweenTalks = 600;
    private const int DaysBeforeSameTalk = 14;
    private const int DaysBeforeSameLine = 7;
    private const int MostWatched = 20;
    private const int MostInSight = 30;

    /// <summary>One talk of so many is held in the room of all academies.</summary>
    private const int TalksPerTalkAbroad = 3;

    /// <summary>As many as anybody would scroll back.</summary>
    private const long MostMissed = 20 * 3600;

    private static readonly Dictionary<string, string> nowhere = [];

    /// <summary>Of whoever came last.</summary>
    public string? Language { get; set; }

    /// <summary>The talk that goes on. A player who writes something stops it.</summary>
    public string? Talk { get; set; }

    /// <summary>By the place of a line or talk in its book, the day on which it was said.</summary>
    public Dictionary<string, long> Said { get; set; } = [];
    public long Day { get; set; }

    /// <summary>The lines that may still stand in sight somewhere, the latest last.</summary>
    public List<string> Latest { get; set; } = [];

    /// <summary>Until then all has been said.</summary>
    public long At { get; set; }

    /// <summary>What was talked about today.</summary>
    public HashSet<string> Today { get; set; } = [];

    /// <summary>Called when somebody comes in.</summary>
    internal static void Wake(Player player, Call call)
    {
        var shard = $"{player.ProfileSeen.Shard}";
        var chatter = call.World.Get<Chatter>(shard);
        if (chatter.Language != player.Record.Lang)
        {
            chatter.Language = player.Record.Lang;
            call.World.Store(shard, chatter);
        }
        if (!call.World.IsPlanned<Evening>(shard))
            call.World.Plan<Evening>(shard, call.Now + 1);
    }

    /// <summary>Neighbours have their hours.</summary>
    internal static bool IsUp(Player player, Call call) => Voice.Of(player.Uid, call.World) is { } neighbour
        && TalkBook.In("en", call.Content).HabitOf(neighbour).Habit.IsAwake(call.Content.HourOn(player.ProfileSeen.Shard, call.Now));

    /// <summary>Whoever is awake at that hour.</summary>
    internal static List<Voice> Awake(int shard, TalkBook book, int hour, World world) =>
        [.. world.Survey(Standings.In(shard, Standing.Neighbours)).Select(x => Voice.Of(x.Member, world)).OfType<Voice>().Where(x => book.HabitOf(x).Habit.IsAwake(hour))];

    /// <summary>A line for this occasion that nobody has said for a week, in the neighbour's own way if there is one.</summary>
    /// <param name="mayRepeat">If all have been said, one that was said longest ago.</param>
    /// <returns>Nothing if all have been said.</returns>
    internal string? Choose(string occasion, Voice by, TalkBook book, IReadOnlyDictionary<string, string> places, long today, Chance chance, bool mayRepeat = false)
    {
        var habit = book.HabitOf(by).Name;
        var all = book.Lines.GetValueOrDefault(occasion) ?? [];
        var free = all.Select((x, i) => (Line: x, Key: $"{occasion}/{i}")).Where(x => x.Line.By == "any" || x.Line.By == habit)
            .Where(x => !x.Line.Text.Contains('{') || places.Any(y => y.Value.Length > 0 && x.Line.Text.Contains($"{{{y.Key}}}", StringComparison.Ordinal)))
            .Where(x => mayRepeat || !Said.TryGetValue(x.Key, out var day) || today - day >= DaysBeforeSameLine).ToArray();
        if (free.Length == 0)
            return null;
        if (mayRepeat)
        {
            var longest = free.Min(x => LastSaid(x.Key));
            free = [.. free.Where(x => LastSaid(x.Key) == longest)];
        }
        var own = free.Where(x => x.Line.By == habit).ToArray();
        var (line, key) = own.Length > 0 && chance.Next(2) == 0 ? own[chance.Next(own.Length)] : free[chance.Next(free.Length)];
        Said[key] = today;
        Latest.Remove(key);
        Latest.Add(key);
        if (Latest.Count > MostInSight)
            Latest.RemoveAt(0);
        return book.Write(line, habit, places);

        (long Day, int Place) LastSaid(string line) => (Said.GetValueOrDefault(line), Latest.IndexOf(line));
    }

    /// <summary>The neighbours talk among themselves, whether anybody reads it or not.</summary>
    internal sealed class Evening : Job
    {
        public override void Run(Call call, string subject, long due)
        {
            var shard = int.Parse(subject, System.Globalization.CultureInfo.InvariantCulture);
            var chatter = call.World.Get<Chatter>(subject);
            if (call.World.CountIn(Standings.In(shard, Standing.Neighbours)) == 0)
            {
                // They are still carrying their boxes.
                call.World.Plan<Evening>(subject, call.Now + 2);
                return;
            }
            var chance = Chance.From((int)(call.Now % int.MaxValue));
            // What nobody was there for has been said all the same.
            var at = chatter.At == 0 ? call.Now - MostMissed / 3 : Math.Max(chatter.At + SecondsBetweenTalks, call.Now - MostMissed);
            at = Math.Max(at, LastHeard(ChatConstants.ShardRoomKey(shard), call) + 1);
            for (; at < call.Now - SecondsBetweenTalks; at += chance.Next(SecondsBetweenTalks, 6 * SecondsBetweenTalks))
                chatter.Begin(shard, at, isLive: false, chance, call);
            chatter.Begin(shard, call.Now, isLive: true, chance, call);
            foreach (var player in call.FindPlayers(call.World.Top(Standings.In(shard, Standing.Players), MostWatched).Select(static x => x.Member)).Where(x => x.Profile.LastLogin > call.Now - MostMissed))
                Ears.Notice(player, chatter, chance, call);
            chatter.At = call.Now;
            call.World.Store(subject, chatter);
            call.World.Plan<Evening>(subject, call.Now + chance.Next(SecondsBetweenTalks, 4 * SecondsBetweenTalks));
        }
    }

    /// <summary>Nobody says anything before what was said already.</summary>
    private static long LastHeard(string room, Call call) =>
        call.World.History(ChatRoom.HistoryOf(room)) is [.., var last] ? CommonUtils.DeserializeBinary<ChatMessage>(last)!.Utx : 0;

    private void Begin(int shard, long at, bool isLive, Chance chance, Call call)
    {
        var book = TalkBook.In(Language, call.Content);
        var (today, hour) = (call.Content.DayOn(shard, at), call.Content.HourOn(shard, at));
        if (Day != today)
        {
            (Day, Today) = (today, []);
            foreach (var old in Said.Where(x => today - x.Value >= DaysBeforeSameTalk).Select(static x => x.Key).ToArray())
                Said.Remove(old);
        }
        var cluster = chance.Next(TalksPerTalkAbroad) == 0 ? call.Content.ClusterOf(shard) : null;
        if (cluster is not null && !isLive)
            at = Math.Max(at, LastHeard(ChatConstants.ClusterRoomKey(cluster), call) + 1);
        var awake = cluster is null ? Awake(shard, book, hour, call.World) : [.. call.Content.Clusters[cluster].ShardList!.SelectMany(x => Awake(x, book, call.Content.HourOn(x, at), call.World))];
        if (awake.Count < 3 || at > call.Now)
            return;
        var talks = Today.Count >= TalksPerDay
            ? []
            : book.Talks.Where(x => x.Fits(call.Content.WeekdayOn(shard, at), hour) && !Today.Contains(x.About) && !Said.ContainsKey(x.Id)).ToArray();
        if (talks.Length == 0 || chance.Next(3) == 0)
            Greet(awake, cluster, at, hour, isLive, book, chance, call);
        else
            Hold(talks[chance.Next(talks.Length)], shard, awake, cluster, at, isLive, book, chance, call);
    }

    private void Greet(List<Voice> awake, string? cluster, long at, int hour, bool isLive, TalkBook book, Chance chance, Call call)
    {
        var time = hour switch { >= 2 and < 5 => "SmallHours", >= 5 and < 11 => "Morning", >= 11 and < 17 => "Noon", >= 17 and < 20 => "Dusk", >= 20 => "Evening", _ => "Midnight" };
        var by = awake[chance.Next(awake.Count)];
        if (Said.GetValueOrDefault(time, -1) == Day || Choose($"Greeting.{time}", by, book, nowhere, Day, chance) is not { } text)
            return;
        Said[time] = Day;
        Speak(by, text, cluster, at, isLive, null, call);
    }

    private void Hold(Talk talk, int shard, List<Voice> awake, string? cluster, long at, bool isLive, TalkBook book, Chance chance, Call call)
    {
        (Said[talk.Id], Talk) = (Day, isLive ? $"{talk.Id} {at}" : Talk);
        Today.Add(talk.About);
        var cast = new Dictionary<char, Voice>();
        for (var i = 0; i < talk.Lines.Count; i++)
        {
            var who = talk.Who[i];
            if (!cast.TryGetValue(who, out var by))
            {
                var fitting = awake.Where(x => !cast.ContainsValue(x) && (talk.By[i] == "any" || book.HabitOf(x).Name == talk.By[i])).ToArray();
                if (fitting.Length == 0)
                    return;
                cast.Add(who, by = fitting[chance.Next(fitting.Length)]);
            }
            var floor = call.PlayerOf(cast['A'].Uid).Record.TowerFloor;
            var text = book.Write(new(talk.By[i], talk.Lines[i]), book.HabitOf(by).Name, new Dictionary<string, string> { ["floor"] = $"{floor}" });
            Speak(by, text, cluster, at, isLive, isLive ? $"{shard} {Talk}" : null, call);
            var pause = book.HabitOf(by).Habit.Seconds;
            at += Math.Clamp(chance.Next(pause[0], pause[1] + 1), 6, 90);
        }
    }

    /// <param name="cluster">Whose academies all hear it; nothing for what is said at home.</param>
    private static void Speak(Voice by, string text, string? cluster, long at, bool isLive, string? talk, Call call)
    {
        if (isLive)
            new Remark { By = by.Uid, Room = cluster is null ? ChatRoomType.Shard : ChatRoomType.Cluster, With = cluster, Text = text, Talk = talk }.Plan(at, call);
        else
            Messages.Say(new() { ChatBody = text, Utx = at }, ChatRoom.Public(cluster is null ? ChatConstants.ShardRoomKey(call.PlayerOf(by.Uid).Profile.Shard) : ChatConstants.ClusterRoomKey(cluster)), call.PlayerOf(by.Uid), call);
    }
}

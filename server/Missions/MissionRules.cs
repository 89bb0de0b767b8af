using Duskmere;

namespace Nightlore.Server;

/// <summary>All missions and their rewards, from "Server/Missions.json".</summary>
public sealed class MissionRules
{
    /// <summary>Missions named "ActivityPoint..." ask for points, which the others bring.</summary>
    public List<DailyMissionClient> Daily { get; set; } = [];

    /// <summary>Each is a chain of steps, of which one is shown at a time.</summary>
    public List<Family> Lifetime { get; set; } = [];

    public WeeklyPage Week { get; set; } = new();

    /// <summary>For stars of raids.</summary>
    public WeeklyPage Raids { get; set; } = new();

    public IReadOnlyList<WeeklyPage> Pages => field ??= [Week, Raids];

    internal DailyMissionTask[] DailyTasks => field ??= [.. Daily.Select(static x => x.Task).Distinct()];
    internal LifetimeMissionTask[] LifetimeTasks => field ??= [.. Lifetime.Select(static x => x.Task).Distinct()];

    /// <summary>Packages for every hundred points of a week.</summary>
    public List<string> HighActivity { get; set; } = [];

    public List<LifetimeMissionClient> Steps => field ??= [.. Lifetime.SelectMany((x, order) => x.Open(order + 1))];

    public sealed class Family
    {
        public LifetimeMissionTask Task { get; set; }
        public string? Popup { get; set; }

        /// <summary>If it isn't 0, the mission's first step is shown on the home screen, in this order.</summary>
        public int Guide { get; set; }

        /// <summary>Package by goal.</summary>
        public Dictionary<int, string> Steps { get; set; } = [];

        internal IEnumerable<LifetimeMissionClient> Open(int order) => Steps.OrderBy(x => x.Key).Select((x, i) => new LifetimeMissionClient
        {
            Name = $"{Task}{x.Key}",
            Family = $"{Task}",
            Forder = order,
            OrderInFamily = i,
            Description = $"Mission{Task}",
            Task = Task,
            Goal = x.Key,
            Reward = x.Value,
            Popup = Popup,
            HomeMenuGuideNumber = i == 0 ? Guide : 0,
        });
    }

    public sealed class WeeklyPage
    {
        public string Name { get; set; } = "";

        /// <summary>Where its missions are done.</summary>
        public string? Popup { get; set; }
        public Dictionary<string, LimitedMissionClient> Missions { get; set; } = [];

        internal LimitedMissionTask[] Tasks => field ??= [.. Missions.Values.Select(static x => x.Task).Distinct()];
    }
}

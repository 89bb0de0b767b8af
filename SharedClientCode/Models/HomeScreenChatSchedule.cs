namespace Brindle.Battle;

public sealed class HomeScreenChatSchedule
{
    /// <summary>The dialogue node that plays.</summary>
    public string Title { get; set; } = null!;

    public HomeScreenChatType Type { get; set; }

    /// <summary>0 for no bound, like the upper one.</summary>
    public int AffinityMin { get; set; }

    public int AffinityMax { get; set; }
    public bool OncePerDay { get; set; }

    /// <summary>Times of day as "hours:minutes".</summary>
    public string? Start { get; set; }

    public string? End { get; set; }
    public string? Start2 { get; set; }
    public string? End2 { get; set; }

    /// <summary>Another character's own hours, in place of the four above.</summary>
    public string? StartLinden { get; set; }

    public string? EndLinden { get; set; }
    public string? StartLinden2 { get; set; }
    public string? EndLinden2 { get; set; }

    /// <summary>Months 1 to 12, both included; they count when both are set.</summary>
    public int SeasonStart { get; set; }

    public int SeasonEnd { get; set; }
    public int Priority { get; set; }

    /// <summary>Name of a special schedule.</summary>
    public string? SpecialSched { get; set; }
}

namespace Duskmere;

public sealed class DailyMissionClient
{
    public string Name { get; set; } = null!;
    public string Description { get; set; } = null!;
    public DailyMissionTask Task { get; set; }
    public int Goal { get; set; }
    public string Reward { get; set; } = null!;
    public string Family { get; set; } = null!;

    /// <summary>Activity points for claiming the mission.</summary>
    public int Points { get; set; }

    /// <summary>Route of the button that leads there.</summary>
    public string? Popup { get; set; }
}

namespace Duskmere;

public sealed class LifetimeMissionClient
{
    public string Name { get; set; } = null!;

    /// <summary>Missions of a family are shown one after the other.</summary>
    public string Family { get; set; } = null!;

    /// <summary>Place of the family among the families.</summary>
    public int Forder { get; set; }

    public int OrderInFamily { get; set; }
    public string Description { get; set; } = null!;
    public LifetimeMissionTask Task { get; set; }
    public int Goal { get; set; }
    public string Reward { get; set; } = null!;
    public int HighActivityIndex { get; set; }
    public string? Popup { get; set; }

    /// <summary>Not 0: part of the guide on the home screen, in this order.</summary>
    public int HomeMenuGuideNumber { get; set; }
}

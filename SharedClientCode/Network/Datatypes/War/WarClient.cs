namespace Duskmere;

/// <summary>The whole live state of one war.</summary>
public sealed class WarClient
{
    public List<WarCastleInstanceClient>? Castles { get; set; }
    public WarPhase State { get; set; }

    /// <summary>By guild id.</summary>
    public Dictionary<string, int>? AttacksRemainingByGuild { get; set; }

    /// <summary>By platoon key: user id, "-", number.</summary>
    public Dictionary<string, WarPlatoonInstance>? PlatoonInstances { get; set; }

    /// <summary>Ticks, unlike all other times, which are Unix seconds.</summary>
    public long UtcTimeOfNextPhase { get; set; }

    /// <summary>Grows by 1 with every published change.</summary>
    public int Version { get; set; }

    public int WarmapIndex { get; set; }
    public int Day { get; set; }
}

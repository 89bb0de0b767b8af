namespace Duskmere;

public abstract class CampusBuilding
{
    public string Name { get; set; } = "";
    public string BuildCost { get; set; } = "0";

    /// <summary>Of the first levels. Later ones grow from the last of these.</summary>
    public List<string> StaticLevelCosts { get; set; } = [];

    /// <summary>A building that must be built first.</summary>
    public string? Prereq { get; set; }

    public float CostMultiplier { get; set; }

    /// <summary>From this level on, a level costs the most there is. -1 for never.</summary>
    public int LevelForMaxCost { get; set; } = -1;

    /// <summary>Added to the level that is shown, and taken off the highest level that the tower allows.</summary>
    public int LevelOffset { get; set; }

    public string ThumbnailAddress => "TN_" + Name;

    /// <summary>Text that says what the building is good for.</summary>
    public abstract string PerkKey { get; }
}

public sealed class CampusClassroom : CampusBuilding
{
    public int MaxCharacters { get; set; }
    public string BaseCapitalProduction { get; set; } = "0";
    public string BaseCapitalIncrease { get; set; } = "0";
    public float RankExpBase { get; set; }
    public float RankExpMax { get; set; }
    public float RankExpMid { get; set; }
    public bool RankExpLinearToMid { get; set; }
    public override string PerkKey => "CampusBuildingPerk1";
}

/// <summary>Brings inspiration.</summary>
public sealed class CampusPlayroom : CampusBuilding
{
    public string BaseInspirationProduction { get; set; } = "0";
    public string BaseInspirationIncrease { get; set; } = "0";
    public override string PerkKey => "CampusBuildingPerk2";
}

/// <summary>Raises what classrooms bring, or makes every character stronger.</summary>
public sealed class CampusObject : CampusBuilding
{
    public float ReportBoostIncrease { get; set; }
    public float StatBoostIncrease { get; set; }
    public override string PerkKey => ReportBoostIncrease > 0 ? "CampusBuildingPerk3" : "CampusBuildingPerk4";
}

public enum CampusBuildingType
{
    Classroom,
    Facility,
    Object,
}

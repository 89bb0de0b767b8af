using System.Globalization;
using Duskmere;

namespace Nightlore;

/// <param name="Earnings">Earnings of an hour.</param>
/// <param name="NextEarnings">Earnings of an hour at the next level.</param>
public sealed record CampusPlayroomModel(CampusPlayroom Playroom, CampusBuildingData Data, string Earnings, string NextEarnings = "")
{
    public int DisplayLevel => Data.Level + Playroom.LevelOffset;
    public bool HasNextLevel => DisplayLevel < CampusUtils.BUILDING_MAX_LEVEL;
    public string NameKey => Playroom.Name;
    public string AboutKey => $"{Playroom.Name}About";
    public string Picture => Playroom.ThumbnailAddress;
    public string PerkKey => Playroom.PerkKey;
}

public sealed record CampusObjectModel(CampusObject Object, CampusBuildingData Data)
{
    public int DisplayLevel => Data.Level + Object.LevelOffset;
    public bool HasNextLevel => DisplayLevel < CampusUtils.BUILDING_MAX_LEVEL;
    public string NameKey => Object.Name;
    public string AboutKey => $"{Object.Name}About";
    public string Picture => Object.ThumbnailAddress;
    public string PerkKey => Object.PerkKey;

    public float Bonus => BonusAt(Object, Data.Level);
    public float NextBonus => BonusAt(Object, Data.Level + 1);

    /// <summary>The object's bonus at this level, in percent.</summary>
    public static float BonusAt(CampusObject thing, int level) =>
        MathF.Round(thing.ReportBoostIncrease > 0 ? thing.ReportBoostIncrease * (level + thing.LevelOffset) * 10 : thing.StatBoostIncrease * level * 100, 3);
}

/// <summary>An item or model that a student has found.</summary>
public sealed record CampusLootViewModel(string Character, string? ItemName, Brindle.Battle.Model? ItemModel, int Level)
{
    public string CharacterIcon => $"HSSFace_{Character}";
    public string CharacterKey => $"Char{Character}Name";
    public string NameKey => ItemModel?.NameKey ?? $"{ItemName}Name";

    /// <summary>Only jewellery has one; -1 for everything else.</summary>
    public int LevelOfJewel => ItemModel is null ? -1 : Level;
}

/// <param name="Levels">How many levels one press buys: 1, 10 or 100.</param>
/// <param name="Cost">The cost of all these levels.</param>
/// <param name="Locked">The player could pay, but needs a higher floor of the tower first.</param>
/// <param name="Gain">The building's earnings before and after.</param>
/// <param name="XpGain">How much more experience the campus brings in an hour of today.</param>
public sealed record CampusRecommendedUpgradeViewModel(
    CampusBuilding Building, int Levels, string Cost, bool Locked, bool IsTooDear, int DisplayLevel, (string Now, string Then) Gain, long XpGain)
{
    public string GainNow => Gain.Now;
    public string GainThen => Gain.Then;
    public bool HasNextLevel => DisplayLevel < CampusUtils.BUILDING_MAX_LEVEL;
    public string LevelKey => HasNextLevel ? "CampusNextLevel" : "CampusLevel";
    public string LockedKey => HasNextLevel ? "CampusClimbFloor" : "CampusLastLevel";

    /// <summary>The first floor of the tower that allows a higher level than the one shown.</summary>
    public int FloorNeeded => Array.FindIndex(CampusUtils.BuildingLevelCap, x => x > DisplayLevel);
    public bool HasXpGain => XpGain > 0 && HasNextLevel;
    public string XpGainText => XpGain.ToString("+#,0", CultureInfo.InvariantCulture);
    public string PerkKey => Building.PerkKey;
    public bool IsByHour => Building is not CampusObject;
    public int NextLevel => DisplayLevel + Levels;
    public string NameKey => Building.Name;
    public string Picture => Building.ThumbnailAddress;
}

/// <summary>A note about levels that were bought.</summary>
public sealed record CampusBuildingUpgradeNotificationViewModel(string Name, int StartLevel, int EndLevel)
{
    public bool TenLevel => EndLevel - StartLevel == 10;
    public bool HundredLevel => EndLevel - StartLevel == 100;
}

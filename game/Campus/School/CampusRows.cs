using System.Globalization;
using Duskmere;

namespace Nightlore;

/// <param name="Earnings">What an hour brings.</param>
/// <param name="NextEarnings">At the next level.</param>
public sealed record CampusPlayroomModel(CampusPlayroom Playroom, CampusBuildingData Data, string Earnings, string NextEarnings = "")
{
    public int DisplayLevel => Data.Level + Playroom.LevelOffset;
    public string NameKey => Playroom.Name;
    public string AboutKey => $"{Playroom.Name}About";
    public string Picture => Playroom.ThumbnailAddress;
    public string PerkKey => Playroom.PerkKey;
}

public sealed record CampusObjectModel(CampusObject Object, CampusBuildingData Data)
{
    public int DisplayLevel => Data.Level + Object.LevelOffset;
    public string NameKey => Object.Name;
    public string AboutKey => $"{Object.Name}About";
    public string Picture => Object.ThumbnailAddress;
    public string PerkKey => Object.PerkKey;

    public float Bonus => BonusAt(Object, Data.Level);
    public float NextBonus => BonusAt(Object, Data.Level + 1);

    /// <summary>In percent.</summary>
    public static float BonusAt(CampusObject thing, int level) =>
        MathF.Round(thing.ReportBoostIncrease > 0 ? thing.ReportBoostIncrease * (level + thing.LevelOffset) * 10 : thing.StatBoostIncrease * level * 100, 3);
}

/// <summary>Something that a student has found.</summary>
public sealed record CampusLootViewModel(string Character, string? ItemName, Brindle.Battle.Model? ItemModel, int Level)
{
    public string CharacterIcon => $"HSSFace_{Character}";
    public string CharacterKey => $"Char{Character}Name";
    public string NameKey => ItemModel?.NameKey ?? $"{ItemName}Name";
}

/// <param name="Levels">One press buys 1, 10 or 100.</param>
/// <param name="Cost">Of all these levels.</param>
/// <param name="Locked">It could be paid, but the tower doesn't allow it yet.</param>
/// <param name="Gain">What the building brings now, and then.</param>
/// <param name="XpGain">More experience for the rank, in an hour of today.</param>
public sealed record CampusRecommendedUpgradeViewModel(CampusBuilding Building, int Levels, string Cost, bool Locked, bool IsTooDear, int DisplayLevel, (string Now, string Then) Gain, long XpGain)
{
    public string GainNow => Gain.Now;
    public string GainThen => Gain.Then;
    public bool HasXpGain => XpGain > 0;
    public string XpGainText => XpGain.ToString("+#,0", CultureInfo.InvariantCulture);
    public string PerkKey => Building.PerkKey;
    public bool IsByHour => Building is not CampusObject;
    public int NextLevel => DisplayLevel + Levels;
    public string NameKey => Building.Name;
    public string Picture => Building.ThumbnailAddress;
}

/// <summary>Shown levels.</summary>
public sealed record CampusBuildingUpgradeNotificationViewModel(string Name, int StartLevel, int EndLevel)
{
    public bool TenLevel => EndLevel - StartLevel == 10;
    public bool HundredLevel => EndLevel - StartLevel == 100;
}

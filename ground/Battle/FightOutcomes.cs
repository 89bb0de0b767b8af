using System.Globalization;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Everybody of one kind who stands on a floor.</summary>
public sealed record TowerGuest(Monster Monster, int Count)
{
    public bool IsCrowd => Count > 1;
}

/// <summary>A climb from one floor of the tower to the next.</summary>
/// <param name="Losses">On this floor, before this fight.</param>
/// <param name="NextFloor">The one above.</param>
/// <param name="NextAboutKey">Who stands there.</param>
public sealed record TowerStep(int Losses, long NextFloor, string NextAboutKey)
{
    /// <summary>Something else may wait before the next floor.</summary>
    public bool IsNextOpen { get; init; } = true;
}

/// <summary>How a fight moved the player on a ladder.</summary>
/// <param name="Points">Won, or lost if negative.</param>
/// <param name="Place">The new one, from 1.</param>
public sealed record LadderMove(long Points, int Place)
{
    public string PointsText => Points.ToString("+#,0;−#,0;0", CultureInfo.InvariantCulture);
}

/// <summary>How a fight between worlds moved a score.</summary>
public sealed class ClusterArenaProgressViewModel(int oldScore, int newScore) : ObservableObject
{
    public int OldScore => oldScore;
    public int NewScore => newScore;
    public int ScoreGain => newScore - oldScore;
    public int OldTier => Tables.ClusterArenaTier(oldScore);
    public int NewTier => Tables.ClusterArenaTier(newScore);
    public string OldTierBadgeAddress => $"ArenaBadge{OldTier}";
    public string NewTierBadgeAddress => $"ArenaBadge{NewTier}";
}

using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>All guests of one kind on a floor.</summary>
public sealed record TowerGuest(Monster Monster, int Count)
{
    public bool IsCrowd => Count > 1;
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

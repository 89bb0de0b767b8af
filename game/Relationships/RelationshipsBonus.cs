/*
 * Works out what relationship buffs add to each stat and keeps that current on screen.
 * RelationshipsBonus combines the buffs with a rank and lists the stats that gain something;
 * RelationshipsBonusViewModel builds a new one at the start and whenever the provider reports
 * changed buffs.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>What relationships add to one stat.</summary>
public sealed record RelationshipsBonusLine(BattleStats Stat, float Flat, float Percent)
{
    public string NameKey => Stat + "Short";
    public string Icon => Stat.ToString();
    /// <summary>
    /// The cast cuts off the fraction: 12.9 becomes 12.
    /// </summary>
    public long FlatAmount => (long)Flat;
    /// <summary>
    /// Percent is a fraction, so 0.15 is shown as 15.
    /// </summary>
    public float PercentDisplay => Percent * 100;
    public bool HasFlat => Flat > 0;
    public bool HasPercent => Percent > 0;
}

/// <summary>What all completed relationships add to the stats at a certain rank.</summary>
public sealed class RelationshipsBonus(RelationshipBuffs? buffs = null, int rank = 0)
{
    /// <summary>
    /// Missing buffs become empty tables, so each stat then gets 0.
    /// </summary>
    public RelationshipBuffs CurrentBuffs { get; } = buffs ?? new([], [], []);
    public int Rank => rank;

    /// <summary>
    /// Built anew at each read, in the order of the enum's values, without stats that gain nothing.
    /// </summary>
    public List<RelationshipsBonusLine> Lines => [.. Enum.GetValues<BattleStats>()
        .Select(x => new RelationshipsBonusLine(x, GetFixedAndRankScaledBonsus(x), GetPercentBonus(x))).Where(static x => x.HasFlat || x.HasPercent)];

    /// <summary>
    /// The scaled part is multiplied by the rank: fixed 10 and scaled 2 at rank 5 give 20. A
    /// missing table or stat counts as 0.
    /// </summary>
    public float GetFixedAndRankScaledBonsus(BattleStats stat) =>
        (CurrentBuffs.FixedBonuses?.GetValueOrDefault(stat) ?? 0) + (float)(CurrentBuffs.RankScaleBonuses?.GetValueOrDefault(stat) ?? 0) * rank;

    public float GetPercentBonus(BattleStats stat) => CurrentBuffs.PercentBonuses?.GetValueOrDefault(stat) ?? 0;
}

[DefaultListElement(typeof(RelationshipsBonusLineElement))]
public sealed class RelationshipsBonusLineList : ListModelContentProvider<RelationshipsBonusLine>;

public sealed class RelationshipsBonusLineElement : ListElementT<RelationshipsBonusLine>;

public sealed partial class RelationshipsBonusViewModel(RelationshipBuffsProvider provider, PlayerProfile player) : VisualViewModelBase
{
    [CommunityToolkit.Mvvm.ComponentModel.ObservableProperty] private RelationshipsBonus bonus = new();

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        // The event reports only later changes, so the present buffs are read once here.
        Update();
        provider.OnBuffsChanged += Update;
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        // While subscribed, the provider's event would keep this view model alive and go on
        // updating it.
        provider.OnBuffsChanged -= Update;
    }

    /// <summary>
    /// Assigns a new object, which makes the property report a change; the rank is the one at the
    /// time of the call.
    /// </summary>
    private void Update() => Bonus = new(provider.Buffs, player.Rank);
}

/// <summary>Shows what all of the player's relationships add.</summary>
public sealed class RelationshipsBonusView : UICanvasComponentView<RelationshipsBonusViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

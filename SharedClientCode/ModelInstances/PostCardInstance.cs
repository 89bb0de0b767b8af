/*
 * Turns a player's postcard into battle numbers and carries out its upgrades. Stats start from the
 * preset that GetStatPreset returns and gain a bonus when the holder is the monster the card is
 * linked to; awakening strengthens that bonus. The content record in PostCard is left out of the
 * JSON, so a CacheSingleton method has to fill it after loading, before links or prices are worked
 * out. ApplyChange tests the limits before it raises awakening and track index.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

/// <summary>A player has at most one postcard of a kind, so <see cref="CommonEquipable.ModelType"/> names it.</summary>
public sealed partial class PostCardInstance
    : CommonEquipable, IModelInstance<PostCard>, IContentEquality<PostCardInstance>, IShallowClonable<PostCardInstance>
{
    public int Awakening { get; set; }

    [JsonIgnore]
    public PostCard? PostCard { get; set; }

    [JsonIgnore]
    public PostCard? ModelSingleton { get => PostCard; set => PostCard = value; }

    [JsonIgnore]
    public override BattleStats ArcaneBattleStat => BattleStats.Atk;

    [JsonIgnore]
    public override BattleStats HistoryBattleStat => BattleStats.Atk;

    [JsonIgnore]
    public override IEquipableModel? EquipableModel => PostCard;

    public float CalculateBaseStat(IBattleStatPresetProvider provider, MonsterInstance? holder, BattleStats stat, int playerRank)
    {
        var preset = GetStatPreset(provider);
        var value = preset.BaseStat;
        // The link share grows with player rank and by 10 % compounded per awakening: LinkBaseStat
        // 2, rank 10 and awakening 2 add about 2 * 10 * 1.21 = 24.2. Gems come last, so WithGems
        // receives the sum.
        if (IsLinkedTo(holder)) value += preset.LinkBaseStat * playerRank * (float)Math.Pow(1.1f, Awakening);
        return WithGems(provider, stat, value);
    }

    public float CalculateDerivedStatScalar(IBattleStatPresetProvider provider, MonsterInstance? holder, BattleStats stat)
    {
        var preset = GetStatPreset(provider);
        var link = IsLinkedTo(holder) ? LinkBonusScalar(preset) : 0f;
        return stat switch
        {
            BattleStats.HP => link + preset.ExtraBoost,
            BattleStats.Atk => preset.ExtraBoost + (link + ArcaneScalar + HistoryScalar),
            _ => link,
        };
    }

    /// <summary>
    /// The + 1 makes the link count before the first awakening: a LinkBoost of 0.05 gives 0.05 at
    /// awakening 0 and 0.2 at awakening 3.
    /// </summary>
    public float LinkBonusScalar(EquipablePreset preset) => preset.LinkBoost * (Awakening + 1);

    public float LinkBonusScalar(IBattleStatPresetProvider provider) => LinkBonusScalar(GetStatPreset(provider));

    public void ResetHeldItems(bool resetLevel)
    {
        ResetHeldItems();
        if (resetLevel) BattleStatTrackIndex = 0;
    }

    public void CacheSingleton(IModelContainerProvider<PostCard> provider) => PostCard = provider.Get(ModelType);

    public void CacheSingleton(PostCard? model) => PostCard = model;

    public override void CacheSingletonIfNeeded(IModelMultiContainerProvider catalogues)
    {
        // Compares names rather than testing for null, so a record left from another ModelType is
        // replaced too.
        if (!string.IsNullOrEmpty(ModelType) && PostCard?.Name != ModelType) CacheSingleton(catalogues.GetProvider<PostCard>());
    }

    public override void CopyTo(CommonEquipable target)
    {
        base.CopyTo(target);
        // A target of another kind keeps just what the base class copied.
        if (target is not PostCardInstance postCard) return;

        postCard.Awakening = Awakening;
        postCard.PostCard = PostCard;
    }

    public PostCardInstance Copy()
    {
        var copy = new PostCardInstance();
        CopyTo(copy);
        return copy;
    }

    public PostCardInstance ShallowClone() => (PostCardInstance)MemberwiseClone();

    public bool ContentsAreEqual(PostCardInstance? other) =>
        other != null && Awakening == other.Awakening && TrackAndGemsAreEqual(other);

    public CollectionSnapshotPostCard GenSnapshot(string type) => new() { Type = type, Awk = Awakening };

    /// <summary>
    /// False without a holder or while the holder's Monster record isn't loaded.
    /// </summary>
    public bool IsLinkedTo(MonsterInstance? holder) => holder?.Monster is { } monster && monster.Name == PostCard?.LinkTarget;
}

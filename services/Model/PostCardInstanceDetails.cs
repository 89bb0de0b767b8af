/*
 * Wraps one postcard instance, the player's rank and an optional wearer, and derives from them the
 * figures, costs and checks that screens show. Catalogue facts come through PostCard, scaling
 * numbers from EquipablePreset, and final stats from the instance's own calculations. The getters
 * declared here hold no cache, so each read works the answer out again. The methods that create
 * costs end in Price, and the awakening check builds on such a cost. Copy and UntrainedCopy work
 * on a duplicated instance, whereas Refresh makes a new wrapper around the same one.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A postcard as screens show it. One character may get more out of it than others: the one it is linked to.</summary>
public sealed class PostCardInstanceDetails : EquipmentInstanceDetails
{
    /// <summary>
    /// Filled only by the constructor that takes details. Null does not mean that nobody wears the
    /// card, because the wearer may have been given as a plain MonsterInstance. Copy and Refresh
    /// test it to pick the matching constructor.
    /// </summary>
    private readonly MonsterInstanceDetails? monsterInstanceDetails;

    public PostCardInstanceDetails(int playerRank, MonsterInstanceDetails? holder, PostCardInstance instance, IModelMultiContainerProvider modelProvider)
        : this(playerRank, holder?.Instance, instance, modelProvider) => monsterInstanceDetails = holder;

    /// <summary>
    /// The cast selects the overload: a bare null would fit both constructors with four parameters
    /// and not compile.
    /// </summary>
    public PostCardInstanceDetails(int playerRank, PostCardInstance instance, IModelMultiContainerProvider modelProvider)
        : this(playerRank, (MonsterInstance?)null, instance, modelProvider)
    {
    }

    public PostCardInstanceDetails(int playerRank, MonsterInstance? holder, PostCardInstance instance, IModelMultiContainerProvider modelProvider)
        : base(playerRank, holder, modelProvider) => Instance = instance;

    public PostCardInstance Instance { get; set; }
    public override CommonEquipable InstanceEquippable => Instance;
    public override Model? Model => PostCard;

    public PostCard PostCard => Known(Instance).PostCard!;

    public string ModelType => Instance.ModelType;
    public string NameKey => PostCard.NameKey;
    public MonsterRarity Rarity => PostCard.Rarity;
    public string RarityText => Rarity.ToString();
    public Element Element => PostCard.Element;
    public string ElementKey => Element.ToString();
    public string FrameAddress => Rarity switch
    {
        MonsterRarity.R => "Frame_R",
        MonsterRarity.SR => "Frame_SR",
        _ => "",
    };
    public string ImageAddress => PostCard.SpriteFullSizeAddress();
    public string WideIcon => PostCard.WideIcon;
    public string FullSizeWideImage => PostCard.FullSizeWideImage;

    /// <summary>What a screen opened from this card is given.</summary>
    public object[] UserObject => [this];

    public override int PeculiarityRank
    {
        get => base.PeculiarityRank;
        set
        {
            if (!Write(PeculiarityRank, value, static (x, rank) => x.PeculiarityRank = rank))
                return;
            // Reached only if Write returned true; otherwise the setter ends without announcing
            // the two properties that follow.
            OnPropertyChanged(nameof(CanTransferPeculiarityInto));
            OnPropertyChanged(nameof(PeculiarityRankDisplay));
        }
    }

    public int Awakening
    {
        get => Instance.Awakening;
        // The cap applies at the moment of storing, so Write itself receives the uncapped value:
        // for MAX_AWAKENING + 2, the instance ends up with MAX_AWAKENING.
        set => Write(Awakening, value, static (x, awakening) => ((PostCardInstance)x).Awakening = Math.Min(awakening, Tables.MAX_AWAKENING));
    }

    public bool IsFullyAwake => Awakening >= Tables.MAX_AWAKENING;
    /// <summary>
    /// The negated pattern makes the answer true when there is no character to compare with;
    /// otherwise the two elements must be equal.
    /// </summary>
    public override bool CanEquipElement => Mi?.Monster is not { } character || character.Element == Element;
    public bool HasLinkTarget => !string.IsNullOrEmpty(PostCard.LinkTarget);
    /// <summary>
    /// Looks the character up at each read, and only for a card that names one, so the catalogue is
    /// not asked for an empty name.
    /// </summary>
    public Monster? MonsterTarget => HasLinkTarget ? ModelProvider!.Get<Monster>(PostCard.LinkTarget!) : null;
    /// <summary>
    /// HasLinkTarget has to be tested as well: with no character and a null LinkTarget, both sides
    /// of the comparison would be null and the bonus would count as active.
    /// </summary>
    public bool LinkBonusActive => HasLinkTarget && Mi?.Monster?.Name == PostCard.LinkTarget;
    public bool LinkActive => LinkBonusActive;

    /// <summary>Pieces of the card's set that the character would wear with it.</summary>
    public int SetCount => Mi is { } holder ? new MonsterInstanceDetails(PlayerRank, holder, ModelProvider!).SetCountPreview(Instance) : 1;

    public float VitalityBase => EquipablePreset.BaseStat;
    public float WillPowerBase => EquipablePreset.BaseStat;
    public float StrengthBase => EquipablePreset.BaseStat;
    public float IntelligenceBase => EquipablePreset.BaseStat;
    public float AtkBase => EquipablePreset.StatOne;
    public float HpBase => EquipablePreset.StatTwo;
    public float HPFinal => CalculateFinalBattleStats(BattleStats.HP);
    public float AtkFinal => CalculateFinalBattleStats(BattleStats.Atk);
    public float PAtkFinal => CalculateFinalBattleStats(BattleStats.PAtk);
    public float MAtkFinal => CalculateFinalBattleStats(BattleStats.MAtk);
    public float PDefFinal => CalculateFinalBattleStats(BattleStats.PDef);
    public float MDefFinal => CalculateFinalBattleStats(BattleStats.MDef);

    public float LinkBoost => EquipablePreset.LinkBoost;
    public float LinkBonusScalar => Instance.LinkBonusScalar(EquipablePreset);
    public float LinkBoostFinal => LinkBonusScalar;
    public float LinkBoostFinalPercent => LinkBonusScalarPercent;
    public float LinkBonusScalarPercent => Maths.Percent(LinkBonusScalar);
    /// <summary>
    /// Rounds down, so 12.9 is shown as 12.
    /// </summary>
    public int LinkBonusScalarPercentFloor => (int)MathF.Floor(LinkBonusScalarPercent);
    /// <summary>
    /// Zero unless the linked character wears the card, while LinkBonusScalarPercent gives the
    /// figure whoever wears it.
    /// </summary>
    public float CurrentLinkBonusScalarPercent => LinkBonusActive ? LinkBonusScalarPercent : 0;
    /// <summary>
    /// Only the part that grows with rank is multiplied by 1.1 per awakening; BaseStat is added
    /// unscaled. With BaseStat 10, LinkBaseStat 2, rank 50 and awakening 2 this is 10 + 2 * 50 *
    /// 1.21 = 131.
    /// </summary>
    public float LinkedBattleStatFinal => EquipablePreset.BaseStat + EquipablePreset.LinkBaseStat * PlayerRank * (float)Math.Pow(1.1f, Awakening);
    public float AttackLinkBoost => LinkBonusScalar + EquipablePreset.ExtraBoost;
    public float HPLinkBoost => AttackLinkBoost;
    /// <summary>
    /// Comes from the scalar that CalculateFinalBattleStats also applies, which takes the wearer
    /// into account, and not from AttackLinkBoost.
    /// </summary>
    public float AttackLinkBoostPerCent => Maths.Percent(DerivedScalar(BattleStats.Atk));
    public float HPLinkBoostPerCent => Maths.Percent(DerivedScalar(BattleStats.HP));
    /// <summary>
    /// The fraction is cut off after adding: four stats of 10.4 give 41.6 and so 41, not 40.
    /// </summary>
    public long Power => (long)(VitalityFinal + WillPowerFinal + StrengthFinal + IntelligenceFinal);

    public float MaestroBrush => EquipablePreset.MaestroBrush;
    public float Gold => EquipablePreset.Gold;
    public float RarePeculiarDust => EquipablePreset.RarePeculiarDust;
    public float DragonEvoOrb => EquipablePreset.DragonEvoOrb;
    public float DivineEvoOrb => EquipablePreset.DivineEvoOrb;

    protected override string PresetTrack => PostCard.PresetTrack;
    protected override string TooGrandKey => "UI/LevelTooLowToEquipPostCardMessage";
    protected override string WrongKindKey => "UI/PostCardUnfitMessage";

    public static PostCardInstanceDetails? Get(string? name, IModelMultiContainerProvider modelProvider, int playerRank) =>
        string.IsNullOrEmpty(name) ? null : Get(modelProvider.Get<PostCard>(name), modelProvider, playerRank);

    /// <summary>Returns a card without an owner, as banners and books show it.</summary>
    public static PostCardInstanceDetails? Get(PostCard? postCard, IModelMultiContainerProvider modelProvider, int playerRank) =>
        postCard is null ? null : new(playerRank, new PostCardInstance { ModelType = postCard.Name, PostCard = postCard }, modelProvider);

    /// <summary>
    /// Answers without building details. Both PostCard and Monster must already be set on the
    /// arguments, as they are read without a null check; the level test runs first and can spare
    /// the element test.
    /// </summary>
    public static bool CanEquipDefault(MonsterInstance character, PostCardInstance postCard, int playerRank, IBattleStatPresetProvider presets) =>
        CanWear(playerRank, postCard.GetStatPreset(presets).Level) && postCard.PostCard!.Element == character.Monster!.Element;

    public string GetSetName(IBattleStatPresetProvider presets) => Known(Instance).GetSetName(presets);

    public override float CalculateFinal(BattleStats stat) => Known(Instance).CalculateBaseStat(BattleStatsProvider, Mi, stat, PlayerRank);

    /// <summary>
    /// The scalar is a bonus on top of the whole, hence the + 1: an addition of 200 with a scalar
    /// of 0.25 gives 250, and a scalar of 0 leaves 200.
    /// </summary>
    public float CalculateFinalBattleStats(BattleStats stat) =>
        Known(Instance).CalculateDerivedStatAddition(BattleStatsProvider, stat) * (DerivedScalar(stat) + 1);

    /// <summary>
    /// Null and other kinds of equipment fail the type test, so the base rules are consulted only
    /// between two postcards.
    /// </summary>
    public override bool CanTransferFromThisTo(EquipmentInstanceDetails? other) => other is PostCardInstanceDetails && base.CanTransferFromThisTo(other);

    /// <summary>
    /// Prices one step even for a card that is fully awake; CanImproveAwakening adds that check.
    /// </summary>
    public PostCardInstanceCosts CreateAwakeningCosts(INLInventoryProvider inventory) => Price(inventory, new() { AwkToAdd = 1 }, "AwkCosts");

    public override PostCardInstanceCosts CreateTrackCosts(INLInventoryProvider inventory) =>
        Price(inventory, new() { BattleStatTrackIndexToAdd = 1 }, "TrackCosts");

    public PostCardInstanceCosts CreatePeculiarityCosts(INLInventoryProvider inventory) =>
        Price(inventory, new() { PeculiarityRanksToAdd = 1 }, "PeculiarityRankCosts");

    public override PostCardInstanceCosts CreatePeculiarityRankCosts(INLInventoryProvider inventory) => CreatePeculiarityCosts(inventory);

    /// <summary>
    /// Prices one level on both research tracks together, leaving out a track at its maximum. With
    /// history maxed and arcane not, the request asks for 0 and 1.
    /// </summary>
    public override PostCardInstanceCosts CreateResearchCosts(INLInventoryProvider inventory) =>
        Price(inventory, new() { HistoryLevelsToAdd = IsHistoryMaxed ? 0 : 1, ArcaneLevelsToAdd = IsArcaneMaxed ? 0 : 1 }, "ResearchCosts");

    /// <summary>
    /// Hands over four separate disposable cost objects, which the caller must dispose of.
    /// </summary>
    public (PostCardInstanceCosts Awakening, PostCardInstanceCosts Track, PostCardInstanceCosts Peculiarity, PostCardInstanceCosts Research)
        CreateLevelingCosts(INLInventoryProvider inventory) =>
        (CreateAwakeningCosts(inventory), CreateTrackCosts(inventory), CreatePeculiarityCosts(inventory), CreateResearchCosts(inventory));

    public bool CanImproveAwakening(INLInventoryProvider inventory)
    {
        // The costs serve this check alone, so they are disposed of on leaving, after CanSpend has
        // answered.
        using var costs = CreateAwakeningCosts(inventory);
        return !IsFullyAwake && costs.CanSpend();
    }

    public override bool HasNotificationBubble_Training(INLInventoryProvider inventory) =>
        CanImproveAwakening(inventory) || CanImprovePeculiarityRank(inventory) || CanLevelUp(inventory) || CanImproveResearch(inventory);

    /// <summary>Who wears the card wears the copy in the copy.</summary>
    public PostCardInstanceDetails Copy()
    {
        PostCardInstanceDetails copy = monsterInstanceDetails is { } holder
            ? new(PlayerRank, holder.Copy(), Instance.Copy(), ModelProvider!)
            : new(PlayerRank, Mi?.Copy(), Instance.Copy(), ModelProvider!);
        // Wearer and card are duplicated by separate calls, so the copied wearer must be pointed
        // at the copied card; otherwise changes to that card would not reach the wearer.
        copy.UpdateMonsterInstanceFromDetails();
        return copy;
    }

    /// <summary>Puts this card where the character wears the one of the same name.</summary>
    public void UpdateMonsterInstanceFromDetails()
    {
        // Compares by ModelType, not by reference, since after copying the worn card may be a
        // different object. A wearer with another card or none is left as it is.
        if (Mi is { PostCard: { } worn } holder && worn.ModelType == ModelType)
            holder.PostCard = Instance;
    }

    public PostCardInstanceDetails UntrainedCopy()
    {
        // Untraining changes the instance, so it runs on a copy and this card keeps its progress.
        var copy = Copy();
        copy.Untrain(untrainTrack: false);
        return copy;
    }

    /// <summary>
    /// Shares the instance and wearer with the old wrapper, so a change made through either is seen
    /// by both. Listeners stay subscribed to the old object.
    /// </summary>
    public PostCardInstanceDetails Refresh() => monsterInstanceDetails is { } holder
        ? new(PlayerRank, holder, Instance, ModelProvider!)
        : new(PlayerRank, Mi, Instance, ModelProvider!);

    /// <summary>
    /// Each caller passes a request holding only the step it wants priced. The result is disposable
    /// and belongs to the caller.
    /// </summary>
    private PostCardInstanceCosts Price(INLInventoryProvider inventory, ImprovePostCardRequest step, string purpose)
    {
        var costs = new PostCardInstanceCosts(Known(Instance), BattleStatsProvider, inventory, step);
        costs.SetTransactionDescription($"{ModelType} {purpose} update costs");
        return costs;
    }

    private float DerivedScalar(BattleStats stat) => Known(Instance).CalculateDerivedStatScalar(BattleStatsProvider, Mi, stat);
}

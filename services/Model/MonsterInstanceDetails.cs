/*
 * Wraps one MonsterInstance for screens. Reads come from the instance and its Monster record;
 * setters go through Write, which raises the change events and drops the cached power. Formulas
 * use Known, which loads the records first. Details of worn equipment and spirits are kept by slot
 * and made anew once the slot holds something else. Copy, Raise and DeepClone work on another
 * instance, while Refresh wraps the same one with empty caches.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A character as screens show it, at one player rank. It watches nothing: after a change its owner takes the result of Refresh.
/// Writing to it changes the character itself, so a preview is made on a DeepClone.
/// </summary>
public sealed partial class MonsterInstanceDetails(
    int rank, MonsterInstance instance, IModelMultiContainerProvider cacheProvider, RelationshipBuffs? buffs = null, long? overridePower = null)
        : ObservableObject, ISelectable
{
    /// <summary>
    /// Indexed like the slots of the character. An entry is checked against the piece in its slot
    /// at each read, so changing equipment needs no clearing here.
    /// </summary>
    private readonly SubAccessoryInstanceDetails?[] subAccessoryDetails = new SubAccessoryInstanceDetails?[MonsterInstance.MAX_SUB_ACCESSORIES];
    private readonly SpiritInstanceDetails?[] spiritDetails = new SpiritInstanceDetails?[MonsterInstance.MAX_SPIRITS];
    private PostCardInstanceDetails? postCardDetails;
    private MainAccessoryInstanceDetails? mainAccessoryDetails;
    /// <summary>
    /// Kept once found; while there is none, each read searches all postcards again.
    /// </summary>
    private PostCardInstanceDetails? postCardLinkTarget;
    private MonsterInstanceDetails[]? summonMonstersDetails;
    /// <summary>
    /// Null until first reckoned, and unused while OverridePower is set. Write clears it, but a
    /// change of the provider's buffs or campus bonus does not, so take a Refresh after one.
    /// </summary>
    private long? cachedPower;

    /// <summary>
    /// Assigning another instance raises no event and leaves the cached power as it was; call
    /// InvalidateStatPowerCache afterwards.
    /// </summary>
    public MonsterInstance Instance { get; set; } = instance;
    public int Rank => rank;
    public int RankIndex => rank - 1;
    public IModelMultiContainerProvider CacheProvider => cacheProvider;
    public IBattleStatPresetProvider BattleStatPreset => cacheProvider.BattleStatsProvider;

    /// <summary>Only the stats named "with buff" look at these.</summary>
    public RelationshipBuffs? RelationshipBuffs { get; set; } = buffs;

    /// <summary>A power sent by the server, which replaces the game's own calculation.</summary>
    public long? OverridePower { get; set; } = overridePower;

    /// <summary>Why the character can't be chosen in a list, as the key of a text; none when it can.</summary>
    public string? SelectionError { get; set; }
    public List<object>? SelectionErrorArgs { get; set; }

    /// <summary>The player may choose it all the same, after a question.</summary>
    public bool AllowErrorBypass { get; set; }
    public bool HasError => SelectionError is not null;

    public Monster Monster
    {
        get
        {
            // Loads the character's own record on first need, which is enough for names and
            // pictures. Formulas need the records of the equipment too and so use Known.
            if (Instance.Monster is null)
                Instance.CacheSingleton(cacheProvider.GetProvider<Monster>());
            return Instance.Monster ?? throw new InvalidOperationException($"There is no character \"{ModelType}\".");
        }
    }

    public Model Model => Monster;
    public string ModelType => Instance.ModelType;
    public string Name => Monster.Name;
    public string? CharacterName => Monster.CharacterName;

    /// <summary>No member of the school. People are seen to the waist, creatures whole.</summary>
    public bool IsCreature => string.IsNullOrEmpty(CharacterName);
    public MonsterRarity Rarity => Monster.Rarity;
    public string RarityName => Rarity.ToString();
    public Element Element => Monster.Element;
    public string ElementKey => Element.ToString();
    public bool Visible => Monster.Visible;
    public float Speed => Monster.Speed;
    public string? LayeredModel => Monster.LayeredModel;
    public string? SystemVoiceName => Monster.SystemVoiceName;
    public string NameKey => Monster.NameKey;
    public string TitleKey => Monster.TitleKey;
    public string DescriptionKey => Name + "Description";
    public string GachaGetVoiceAddress => Monster.GachaGetVoiceAddress;
    public string GachaGetKey => Monster.GachaGetKey;
    public string GachaIntroKey => Monster.GachaIntroKey;
    public string VoiceActorNameKey => Monster.VoiceActorNameKey;
    public string FrameAddress => Monster.FrameAddress;
    public string MainTypeName => Monster.MainTypeName;
    public string PerfumeTypeName => Monster.PerfumeTypeName;
    public string BrocTypeName => Monster.BrocTypeName;

    /// <summary>The sign of the jewellery that the character wears.</summary>
    public string MainTypeSign => MainTypeName.ToLowerInvariant();
    public string EmptyMainAccessoryThumbnailAddress => Monster.EmptyMainAccessoryThumbnailAddress;
    public string ImageThumbnailAddress => Monster.SpriteThumbnailAddress();
    public string ImageAddress => Monster.SpriteFullSizeAddress();

    /// <summary>What a screen opened from this character is given.</summary>
    public object[] UserObject => [this];

    public long Xp { get => Instance.Xp; set => Write(Instance.Xp, value, static (x, xp) => x.Xp = xp); }

    /// <summary>More than the rarity allows is stored as what it allows.</summary>
    public int LimitBreak
    {
        get => Instance.LimitBreak;
        set
        {
            // With a maximum of 4, writing 6 stores 4. The events come even if 4 was stored
            // before, since Write compares the value asked for.
            var most = MaxLimitBreak;
            Write(Instance.LimitBreak, value, (x, breaks) => x.LimitBreak = Math.Min(breaks, most));
        }
    }

    public long Potential { get => Instance.Potential; set => Write(Instance.Potential, value, static (x, potential) => x.Potential = potential); }
    public int Awakening { get => Instance.Awakening; set => Write(Instance.Awakening, value, static (x, awakening) => x.Awakening = awakening); }
    public int AffinityLevel { get => Instance.AffinityLevel; set => Write(Instance.AffinityLevel, value, static (x, level) => x.AffinityLevel = level); }
    public AccessoryInstance? MainAccessory
    {
        get => Instance.MainAccessory; set =>
        Write(Instance.MainAccessory, value, static (x, worn) => x.MainAccessory = worn);
    }
    /// <summary>
    /// The character's own array, with no setter here. Putting a piece straight into it goes past
    /// Write, so InvalidateStatPowerCache must follow.
    /// </summary>
    public SubAccessoryInstance?[]? SubAccessories => Instance.SubAccessories;
    public SpiritInstance?[]? Spirit => Instance.Spirit;

    /// <summary>
    /// Comes from experience alone; the cap set by limit breaks is applied by the properties that
    /// follow.
    /// </summary>
    public int Level => Tables.CharLevel(Xp);
    public int LevelCap => Tables.LEVEL_CAP;
    public int CurrentMaxLevel => Tables.MaxCharacterLevel(LimitBreak);
    /// <summary>
    /// Equals CurrentMaxLevel once no limit break is left.
    /// </summary>
    public int NextMaxLevel => Tables.MaxCharacterLevel(Math.Min(MaxLimitBreak, LimitBreak + 1));
    /// <summary>
    /// The true end: at the cap, with no limit left to lift. AtLimitBreak is also true at a cap
    /// that can still be raised.
    /// </summary>
    public bool IsAtMaxLevel => !CanLimitBreak && Level == CurrentMaxLevel;
    /// <summary>
    /// Where the next level begins. At the cap it is the start of the present level, the same as
    /// CurrentMinXp.
    /// </summary>
    public long CurrentMaxXp => Tables.CharXpAtLevel(Math.Min(Level + 1, CurrentMaxLevel));
    public long CurrentMinXp => Tables.CharXpAtLevel(Math.Min(Level, CurrentMaxLevel));
    /// <summary>
    /// Not held at 0: experience beyond the start of the cap level makes it negative.
    /// </summary>
    public long XpNext => CurrentMaxXp - Xp;
    /// <summary>
    /// With a level from 1000 to 1500 and 1200 experience this is 200 / 500 = 0.4. At the cap both
    /// ends are equal, and the check for less than 1 avoids dividing by zero.
    /// </summary>
    public float XpProgress => CurrentMaxXp - CurrentMinXp < 1 ? 0 : (float)(Xp - CurrentMinXp) / (CurrentMaxXp - CurrentMinXp);

    /// <summary>Of the way to the present limit.</summary>
    public float LevelProgress => (float)Level / CurrentMaxLevel;
    public int MaxLimitBreak => Tables.MaxLimitBreaks(Rarity);
    public bool CanLimitBreak => LimitBreak < MaxLimitBreak;
    /// <summary>
    /// The second test divides whole numbers: the full multiples of LEVEL_CAP within the level must
    /// be at least the breaks already made.
    /// </summary>
    public bool AtLimitBreak => Level >= CurrentMaxLevel && Level / Tables.LEVEL_CAP >= LimitBreak;
    public bool IsFullyAwake => Awakening >= Tables.MAX_AWAKENING;
    public bool CanAwake => !IsFullyAwake;
    public float AwakeningScalar => Known.AwakeningScalar();
    public float AwakeningScalarPercent => Maths.Percent(AwakeningScalar);
    /// <summary>
    /// Depends on the player rank as well, so the same potential can be full at one rank and not at
    /// the next.
    /// </summary>
    public long CurrentMaxPotential => Known.CurrentMaxPotential(rank);
    public bool IsAtCurrentMaxPotential => Potential >= CurrentMaxPotential;
    /// <summary>
    /// Cut down to one decimal, not rounded, so 2999 of 3000 shows 99.9 and 100 appears only when
    /// full. Potential above the maximum counts as full.
    /// </summary>
    public float PotentialPercent => Maths.FloorDecimalPlace(Maths.Percent(Math.Clamp((float)Potential / CurrentMaxPotential, 0, 1)), 1);

    public bool HoldsEquipments => Instance.HoldsEquipments;
    public bool HoldsSpirits => Instance.HoldsSpirits;
    public bool HoldsThings => Instance.HoldsThings;

    /// <summary>Sorting asks for it again and again, so it is kept until something changes through this object.</summary>
    public long Power => OverridePower ?? (cachedPower ??= Known.Power(rank, BattleStatPreset, cacheProvider.Buffs, 0, cacheProvider.CampusStatBonus));

    /// <summary>
    /// Gives the same object as long as the same card is held. These details get this object, not
    /// only the instance as the accessories do.
    /// </summary>
    public PostCardInstanceDetails? PostCardDetails => Instance.PostCard is { } held
        ? postCardDetails?.Instance == held ? postCardDetails : postCardDetails = new(rank, this, held, cacheProvider)
        : null;

    public MainAccessoryInstanceDetails? MainAccessoryDetails => Instance.MainAccessory is { } held
        ? mainAccessoryDetails?.Instance == held ? mainAccessoryDetails : mainAccessoryDetails = new(rank, Instance, held, cacheProvider)
        : null;

    /// <summary>
    /// Slot 0 is the perfume and slot 1 the broche. SetCountPreview and HolderWhenWorn rely on the
    /// same order.
    /// </summary>
    public SubAccessoryInstanceDetails? SubAccessoryPerfumeDetails => GetSubAccessoryDetails(0);
    public SubAccessoryInstanceDetails? SubAccessoryBrocheDetails => GetSubAccessoryDetails(1);
    public SpiritInstanceDetails? SpiritADetails => GetSpiritDetails(0);
    public SpiritInstanceDetails? SpiritBDetails => GetSpiritDetails(1);
    public SpiritInstanceDetails? SpiritCDetails => GetSpiritDetails(2);

    /// <summary>
    /// The spirits have a rule of their own: the first must be there, and at least one of the rest.
    /// So first and third filled is enough, but the first alone is not. A missing or zero-length
    /// array of sub accessories or spirits counts as having no slots, not as empty ones.
    /// </summary>
    public bool HasEmptySlot => string.IsNullOrEmpty(Instance.MainAccessory?.ModelType) || string.IsNullOrEmpty(Instance.PostCard?.ModelType)
        || SubAccessories is { Length: > 0 } worn && worn.Any(static x => x is null)
        || Spirit is { Length: > 0 } carried && (carried[0] is null || carried.Skip(1).All(static x => x is null));

    /// <summary>The postcard that is worth most on this character, as if fully awakened.</summary>
    public PostCardInstanceDetails? PostCardLinkTarget => postCardLinkTarget ??= FindLinkedPostCard();
    public bool HasPostCardLinkTarget => PostCardLinkTarget is not null;
    /// <summary>
    /// 0 when no postcard is linked to the character.
    /// </summary>
    public float LinkBoostFinalPercent => PostCardLinkTarget?.LinkBonusScalarPercent ?? 0;

    public List<string> SummonMonsters => Monster.SummonMonsters ?? [];
    public int SummonMonstersCount => SummonMonsters.Count;
    public bool HasSummonMonsters => SummonMonstersCount > 0;
    /// <summary>
    /// Built at the first read and then kept; those that take after the summoner show its state at
    /// that moment.
    /// </summary>
    public MonsterInstanceDetails[] SummonMonstersDetails => summonMonstersDetails ??= [.. SummonMonsters.Select(CreateSummoned)];
    /// <summary>
    /// Has exactly one entry, which is null when nothing is summoned.
    /// </summary>
    public object?[] SummonMonsterDetails_UserObject => [SummonMonstersDetails.FirstOrDefault()];

    /// <summary>The character with all records loaded, which formulas read.</summary>
    private MonsterInstance Known
    {
        get
        {
            // Asked at every read, so that a piece put on since the last one gets its record as
            // well.
            CacheAllSingletonsIfNeeded();
            return Instance;
        }
    }

    /// <summary>Returns a character as it is before a player owns it; null for an unknown name.</summary>
    public static MonsterInstanceDetails? Get(string? name, IModelMultiContainerProvider cacheProvider, int rank) =>
        string.IsNullOrEmpty(name) ? null : Get(cacheProvider.Get<Monster>(name), cacheProvider, rank);

    /// <summary>
    /// The new instance gets the record along with its model type, so Monster needs no lookup.
    /// </summary>
    [return: NotNullIfNotNull(nameof(monster))]
    public static MonsterInstanceDetails? Get(
        Monster? monster, IModelMultiContainerProvider cacheProvider, int rank, RelationshipBuffs? buff = null, long? overridePower = null) =>
        monster is null ? null : new(rank, new MonsterInstance { ModelType = monster.Name, Monster = monster }, cacheProvider, buff, overridePower);

    /// <summary>
    /// Wraps the given instance without copying it, so setters change the caller's character.
    /// </summary>
    public static MonsterInstanceDetails Get(
        MonsterInstance monsterInstance, IModelMultiContainerProvider cacheProvider, int rank, RelationshipBuffs? buff = null, long? overridePower = null) =>
        new(rank, monsterInstance, cacheProvider, buff, overridePower);

    public void CacheAllSingletonsIfNeeded() => Instance.CacheAllSingletonsIfNeeded(cacheProvider);

    /// <summary>To be called after the character was changed behind this object's back.</summary>
    public void InvalidateStatPowerCache() => cachedPower = null;

    /// <summary>
    /// True only for the very same object. For equal values in different objects use
    /// ContentsAreEqual.
    /// </summary>
    public bool InstanceIsEqual(MonsterInstance? other) => ReferenceEquals(Instance, other);

    public bool ContentsAreEqual(MonsterInstanceDetails? other) => Instance.ContentsAreEqual(other?.Instance);

    /// <summary>
    /// Null for an empty slot, a missing array or an index beyond its end.
    /// </summary>
    public SubAccessoryInstanceDetails? GetSubAccessoryDetails(int index) => SubAccessories?.ElementAtOrDefault(index) is { } held
        ? subAccessoryDetails[index]?.Instance == held ? subAccessoryDetails[index] : subAccessoryDetails[index] = new(rank, Instance, held, cacheProvider)
        : null;

    public SpiritInstanceDetails? GetSpiritDetails(int index)
    {
        if (Spirit?.ElementAtOrDefault(index) is not { } held)
            return null;
        // The spirit's details receive only the presets and no provider to load records with, so
        // the records must be there before.
        CacheAllSingletonsIfNeeded();
        return spiritDetails[index]?.Instance == held ? spiritDetails[index] : spiritDetails[index] = new(Instance, held, BattleStatPreset);
    }

    /// <summary>How many pieces of the same set the character would wear with this one.</summary>
    public int SetCountPreview(AccessoryInstance accessory) =>
        1 + CountOf(SetOf(accessory), Instance.PostCard, SubAccessories?.ElementAtOrDefault(0), SubAccessories?.ElementAtOrDefault(1));

    /// <summary>
    /// The postcard now worn is left out, because this one would replace it. If the main accessory
    /// and one sub accessory are of its set, the result is 3.
    /// </summary>
    public int SetCountPreview(PostCardInstance postCard) =>
        1 + CountOf(SetOf(postCard), Instance.MainAccessory, SubAccessories?.ElementAtOrDefault(0), SubAccessories?.ElementAtOrDefault(1));

    /// <param name="type">Tells which of the two worn pieces would be taken off.</param>
    public int SetCountPreview(SubAccessoryInstance sub, SubAccessoryType type) =>
        1 + CountOf(SetOf(sub), Instance.PostCard, Instance.MainAccessory, SubAccessories?.ElementAtOrDefault(type == SubAccessoryType.Perf ? 1 : 0));

    /// <summary>The first piece worn, with its slot, one of those in <see cref="EquipRules"/>.</summary>
    public (CommonEquipable? Item, int Slot) FindFirstAvailableAccessory()
    {
        if (MainAccessory is { } main)
            return (main, EquipRules.Main);
        // Gives -1 when nothing is worn, also for a missing array.
        var slot = Array.FindIndex(SubAccessories ?? [], static x => x is not null);
        // Nothing worn gives slot 0, which is also the first sub accessory's slot, so callers must
        // test the item and not the slot.
        return slot >= 0 ? (SubAccessories![slot], slot) : (null, 0);
    }

    /// <summary>The last slot is never the first one to show.</summary>
    public (SpiritInstance? Item, int Slot) FindFirstAvailableSpirit() => Spirit switch
    {
        [{ } first, ..] => (first, 0),
        [_, { } second, ..] => (second, 1),
        _ => (null, 0),
    };

    /// <summary>
    /// Without a track the level is 0 and the presets are not asked.
    /// </summary>
    public int EquippableLevel(string? presetTrack, int index) =>
        string.IsNullOrEmpty(presetTrack) ? 0 : BattleStatPreset.GetEquipablePreset(presetTrack, index).Level;

    /// <summary>Shares the equipment, but not the slots that hold it.</summary>
    public MonsterInstanceDetails Copy() => new(rank, Instance.Copy(), cacheProvider, RelationshipBuffs, OverridePower);

    /// <summary>A copy as it will be one level later; at a limit, with that limit lifted.</summary>
    public MonsterInstanceDetails Raise()
    {
        // The setters below write to the copy's instance, so this character keeps its values.
        var raised = Copy();
        // At a limit only the limit rises and experience stays. Otherwise level 29 under a cap of
        // 30 gets the experience at which 30 begins. At the very end the target is the start of
        // the cap level, and Math.Max keeps experience beyond it from being lost.
        if (AtLimitBreak && CanLimitBreak)
            raised.LimitBreak++;
        else
            raised.Xp = Math.Max(Xp, Tables.CharXpAtLevel(Math.Min(Level + 1, CurrentMaxLevel)));
        return raised;
    }

    /// <summary>
    /// For previews that change a piece of equipment itself, which a Copy would share with this
    /// character.
    /// </summary>
    public MonsterInstanceDetails DeepClone() => new(rank, Instance.DeepClone(), cacheProvider, RelationshipBuffs, OverridePower);

    /// <param name="newRank">The player's, when it may have risen meanwhile.</param>
    public MonsterInstanceDetails Refresh(int? newRank = null) => new(newRank ?? rank, Instance, cacheProvider, RelationshipBuffs, OverridePower);

    /// <summary>
    /// The event carries the name of the calling setter, so call this from a setter or pass the
    /// name. An equal value raises nothing and keeps the cached power. Properties derived from the
    /// value, such as Level from Xp, are not announced.
    /// </summary>
    private void Write<T>(T current, T value, Action<MonsterInstance, T> store, [CallerMemberName] string property = "")
    {
        if (EqualityComparer<T>.Default.Equals(current, value))
            return;
        OnPropertyChanging(property);
        store(Instance, value);
        OnPropertyChanged(property);
        InvalidateStatPowerCache();
    }

    private PostCardInstanceDetails? FindLinkedPostCard()
    {
        foreach (var postCard in cacheProvider.GetAll<PostCard>())
        {
            // The first match in the provider's order wins. The instance is made up for show, with
            // the highest awakening, and isn't put on the character.
            if (postCard.LinkTarget == Name)
                return new(rank, this,
                    new PostCardInstance { ModelType = postCard.Name, PostCard = postCard, Awakening = Tables.MAX_AWAKENING }, cacheProvider);
        }
        return null;
    }

    private MonsterInstanceDetails CreateSummoned(string name, int index)
    {
        // This list runs parallel to SummonMonsters by index; a missing list or entry means the
        // creature does not take after its summoner.
        var takesAfterSummoner = Monster.SummonMonstersMatchSource?.ElementAtOrDefault(index) ?? false;
        // A copy brings along the summoner's experience, awakening and the like, where a new
        // instance starts from its defaults.
        var summoned = takesAfterSummoner ? Instance.Copy() : new MonsterInstance();
        summoned.ModelType = name;
        // A copy may still hold the summoner's record, and Monster loads one only when there is
        // none. Without this call the creature would appear as its summoner.
        summoned.CacheSingleton(cacheProvider.GetProvider<Monster>());
        return new(rank, summoned, cacheProvider);
    }

    private string SetOf(CommonEquipable item)
    {
        // The set name is read with the help of the record, which a piece not shown before may
        // lack.
        item.CacheSingletonIfNeeded(cacheProvider);
        return item.GetSetName(BattleStatPreset);
    }

    /// <summary>
    /// Empty slots add nothing. The piece being previewed is not among those passed in, which is
    /// why callers add 1.
    /// </summary>
    private int CountOf(string set, params ReadOnlySpan<CommonEquipable?> worn)
    {
        var count = 0;
        foreach (var item in worn)
            count += item is not null && SetOf(item) == set ? 1 : 0;
        return count;
    }
}

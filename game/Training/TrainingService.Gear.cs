using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Whether the player has better equipment for a character. Pieces are compared as they are before any training, a rarer accessory is always better,
/// and a postcard that is linked to the character is the best of all. What others wear is not looked at: it can't be put on.
/// </summary>
public sealed partial class TrainingService : ITrainingNotices
{
    private const double SecondsBeforeRecheck = 0.3;

    private readonly TaskCompletionSource started = new();
    private readonly LatestTask cts = new();
    private FreeGear? free;

    /// <summary>Kept until anything changes: every red dot of a list asks for it.</summary>
    private sealed record FreeGear(
        PostCardInstance[] PostCards, AccessoryInstance[] Accessories, SubAccessoryInstance[] SubAccessories, SpiritInstance[] Spirits);

    private FreeGear Free => free ??= new(
        [.. inventory.GetPostCards(includeEquipped: false)], [.. inventory.GetAccessories()], [.. inventory.GetSubAccessories()], [.. inventory.GetSpirits()]);

    private IBattleStatPresetProvider Presets => ModelProvider.BattleStatsProvider;

    /// <summary>The higher value wins, then the higher tie; a full tie leaves the highest.</summary>
    public static (T? Item, float Value, float Tie) Best<T>(
        T? current, float currentValue, float currentTie, T? highest, float highestValue, float highestTie) =>
        (currentValue, currentTie).CompareTo((highestValue, highestTie)) > 0 ? (current, currentValue, currentTie) : (highest, highestValue, highestTie);

    public static (float Value, float Tie) BestAccessoryHeuristic(Accessory accessory, IBattleStatPresetProvider presets) =>
        Worth(accessory, presets, accessory.Rarity);

    public static (float Value, float Tie) BestAccessoryHeuristic(SubAccessory accessory, IBattleStatPresetProvider presets) =>
        Worth(accessory, presets, accessory.Rarity);

    public PostCardInstanceDetails? FindBetterPostcard(MonsterInstanceDetails details) =>
        BetterPostcard(Known(details.Instance)) is { } card ? new(player.Rank, details, card, ModelProvider) : null;

    public MainAccessoryInstanceDetails? FindBetterMainAccessory(MonsterInstanceDetails details) =>
        BetterMainAccessory(Known(details.Instance)) is { } piece ? new(player.Rank, details.Instance, piece, ModelProvider) : null;

    public SubAccessoryInstanceDetails? FindBetterSubAccessory(MonsterInstanceDetails details, SubAccessoryType type, int index) =>
        BetterSubAccessory(Known(details.Instance), type, index) is { } piece ? new(player.Rank, details.Instance, piece, ModelProvider) : null;

    public bool HasBetterPostcardFast(MonsterInstance? instance) => instance is not null && BetterPostcard(Known(instance)) is not null;

    public bool HasBetterMainAccessoryFast(MonsterInstance? instance) => instance is not null && BetterMainAccessory(Known(instance)) is not null;

    /// <param name="type">Both unless given.</param>
    public bool HasBetterSubAccessoryFast(MonsterInstance? instance, SubAccessoryType? type = null) => instance is not null
        && ((type is not SubAccessoryType.Broc && BetterSubAccessory(Known(instance), SubAccessoryType.Perf, EquipRules.Perfume) is not null)
            || (type is not SubAccessoryType.Perf && BetterSubAccessory(Known(instance), SubAccessoryType.Broc, EquipRules.Brooch) is not null));

    /// <summary>Rarer ones first, then those that would make the bare character stronger. A free slot takes any.</summary>
    public bool FindBetterSpiritForNotification(MonsterInstance? instance)
    {
        if (instance is null || Free.Spirits.Length == 0)
            return false;
        SpiritInstance[] slots = [.. (instance.Spirit ?? []).OfType<SpiritInstance>()];
        // No character carries two spirits of the same stat, so no free spirit may fit into an empty slot.
        if (slots.Length < SpiritInstance.MAX_SPIRITS_SLOTS && Array.Exists(Free.Spirits, x => !Array.Exists(slots, y => y.Spirit!.Stat == x.Spirit!.Stat)))
            return true;

        var bare = new MonsterInstance(Known(instance))
        {
            PostCard = null, MainAccessory = null, SubAccessories = null,
            Spirit = new SpiritInstance?[SpiritInstance.MAX_SPIRITS_SLOTS]
        };
        var worn = slots.Select(x => (Spirit: x, Worth: WorthOfSpirit(x))).ToArray();
        var weakest = worn.MinBy(static x => x.Worth);
        return Array.Exists(Free.Spirits, x =>
        {
            // One takes the place of its like.
            var rival = weakest.Spirit.Spirit!.Stat == x.Spirit!.Stat ? weakest : worn.FirstOrDefault(y => y.Spirit.Spirit!.Stat == x.Spirit.Stat, weakest);
            return WorthOfSpirit(x).CompareTo(rival.Worth) > 0;
        });

        (SpiritRarity Rarity, long Power) WorthOfSpirit(SpiritInstance spirit)
        {
            bare.Spirit![0] = spirit;
            return (spirit.Spirit!.Rarity, bare.Power(player.Rank, ModelProvider.BattleStatsProvider, null, 0, 0));
        }
    }

    public bool HasNotificationBubble_EquipAll(MonsterInstanceDetails details) =>
        HasBetterPostcardFast(details.Instance) || HasBetterMainAccessoryFast(details.Instance) || HasBetterSubAccessoryFast(details.Instance);

    public bool HasNotificationBubble_Spirit(MonsterInstanceDetails details) => FindBetterSpiritForNotification(details.Instance);

    public bool HasNotificationBubble_PostCardSwap(PostCardInstanceDetails postCard) => HasBetterPostcardFast(postCard.Mi);

    public bool HasNotificationBubble_AccessorySwap(MainAccessoryInstanceDetails accessory) => HasBetterMainAccessoryFast(accessory.Mi);

    public bool HasNotificationBubble_SubAccessoryPerfumeSwap(SubAccessoryInstanceDetails accessory) =>
        HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Perf);

    public bool HasNotificationBubble_SubAccessoryBroochSwap(SubAccessoryInstanceDetails accessory) =>
        HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Broc);

    /// <summary>Whether there is something to do for the character: to awaken, or to dress better.</summary>
    public bool NotificationBubble(MonsterInstanceDetails? character) =>
        character is not null && (IsReadyToAwaken(character) || HasNotificationBubble_EquipAll(character));

    public bool CheckAnyNotificationBubbles() => ownedThings.Monsters.Values.Any(x => NotificationBubble(new(player.Rank, x, ModelProvider)));

    /// <summary>Many answers in a row cost one look.</summary>
    public void KickOffelayedNotificationBubbleUpdate() => RecheckAsync(cts.Begin(default)).Forget();

    private void ReceiveIncidentals(GameResponse response)
    {
        if (response.Incidentals is not ({ Mobs: not null } or { Accessories: not null } or { CommonEQ: not null } or { PostCards: not null }
            or { SubAccessories: not null } or { Spirits: not null }
            or { AwkTokens: not null } or { DeletedThings: not null }))
        {
            return;
        }
        free = null;
        KickOffelayedNotificationBubbleUpdate();
    }

    private async Task RecheckAsync(CancellationToken cancel)
    {
        await Wait.Seconds(SecondsBeforeRecheck, cancel);
        // The login may be over long before the catalogues are read.
        await started.Task;
        cancel.ThrowIfCancellationRequested();
        messenger.ShowDot(NotificationFlags.Training, CheckAnyNotificationBubbles());
    }

    private void ForgetFreeGear() => free = null;

    /// <summary>It takes nothing but tokens, which are good for nothing else.</summary>
    private bool IsReadyToAwaken(MonsterInstanceDetails character) =>
        character.CanAwake && inventory.GetAmount(InventoryKeys.AwkTokens(character.ModelType)) > 0;

    private MonsterInstance Known(MonsterInstance character)
    {
        character.CacheAllSingletonsIfNeeded(ModelProvider);
        return character;
    }

    private bool CanWear(MonsterInstance character, PostCardInstance card) => PostCardInstanceDetails.CanEquipDefault(character, card, player.Rank, Presets);

    private bool CanWear(MonsterInstance character, AccessoryInstance accessory) =>
        AccessoryInstanceDetails.CanEquipDefault(character, accessory, player.Rank, Presets);

    private bool CanWear(SubAccessoryInstance accessory) => EquipRules.CanWearLevel(player.Rank, accessory.GetStatPreset(Presets).Level);

    private static bool IsLinked(MonsterInstance character, PostCardInstance? card) =>
        card?.PostCard?.LinkTarget is { Length: > 0 } target && target == character.Monster!.Name;

    private PostCardInstance? BetterPostcard(MonsterInstance character)
    {
        if (IsLinked(character, character.PostCard))
            return null;
        var wearable = Free.PostCards.Where(x => CanWear(character, x));
        return wearable.FirstOrDefault(x => IsLinked(character, x)) ?? Better(character.PostCard, wearable, x => Worth(x.PostCard!, Presets));
    }

    private AccessoryInstance? BetterMainAccessory(MonsterInstance character) =>
        Better(character.MainAccessory, Free.Accessories.Where(x => CanWear(character, x)), x => BestAccessoryHeuristic(x.Accessory!, Presets));

    private SubAccessoryInstance? BetterSubAccessory(MonsterInstance character, SubAccessoryType type, int slot) => Better(
        character.SubAccessories?.ElementAtOrDefault(slot), Free.SubAccessories.Where(x => x.SubAccessory!.Type == type && CanWear(x)),
        x => BestAccessoryHeuristic(x.SubAccessory!, Presets));

    private static T? Better<T>(T? worn, IEnumerable<T> wearable, Func<T, (float Value, float Tie)> worthOf) where T : class
    {
        var (value, tie) = worn is null ? (-1, -1) : worthOf(worn);
        var best = (Item: worn, Value: value, Tie: tie);
        foreach (var piece in wearable)
        {
            (value, tie) = worthOf(piece);
            best = Best(piece, value, tie, best.Item, best.Value, best.Tie);
        }
        return best.Item == worn ? null : best.Item;
    }

    private static (float Value, float Tie) Worth(IEquipableModel piece, IBattleStatPresetProvider presets, AccessoryRarity rarity = default)
    {
        var untrained = piece.GetStatPreset(presets, 0);
        var factor = rarity switch
        {
            AccessoryRarity.R => 10_000,
            AccessoryRarity.SR => 100_000,
            AccessoryRarity.SSR => 1_000_000,
            _ => 1,
        };
        return (untrained.StatOne * factor, untrained.BaseStat);
    }
}

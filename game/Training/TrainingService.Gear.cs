using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Whether the player has better equipment for a character. A piece counts for what its kind is worth at its first step, not for the training
/// it has had. What others wear is not looked at: it can't be put on.
/// </summary>
public sealed partial class TrainingService : ITrainingNotices
{
    private const double SecondsBeforeRecheck = 0.3;
    private static readonly (float, float) nothing = (-1, -1);

    private readonly TaskCompletionSource started = new();
    private FreeGear? free;
    private CancellationTokenSource? cts;

    /// <summary>Kept until anything changes: every red dot of a list asks for it.</summary>
    private sealed record FreeGear(PostCardInstance[] PostCards, AccessoryInstance[] Accessories, SubAccessoryInstance[] SubAccessories, SpiritInstance[] Spirits);

    private FreeGear Free => free ??= new(
        [.. inventory.GetPostCards(includeEquipped: false)], [.. inventory.GetAccessories()], [.. inventory.GetSubAccessories()], [.. inventory.GetSpirits()]);

    private IBattleStatPresetProvider Presets => ModelProvider.BattleStatsProvider;

    public static (float Value, float TieValue) BestAccessoryHeuristic(Accessory accessory, IBattleStatPresetProvider presets) => WorthOf(accessory, accessory.Rarity, presets);

    public static (float Value, float TieValue) BestAccessoryHeuristic(SubAccessory accessory, IBattleStatPresetProvider presets) => WorthOf(accessory, accessory.Rarity, presets);

    /// <summary>A postcard that is linked to the character beats all others.</summary>
    public PostCardInstanceDetails? FindBetterPostcard(MonsterInstanceDetails details)
    {
        var character = Known(details.Instance);
        if (IsLinked(character, character.PostCard))
            return null;
        var wearable = Free.PostCards.Where(x => CanWear(character, x)).ToArray();
        var best = Array.Find(wearable, x => IsLinked(character, x)) ?? FindBetter(character.PostCard, wearable, WorthOf);
        return best is null ? null : new(playerData.Rank, details, best, ModelProvider);
    }

    public MainAccessoryInstanceDetails? FindBetterMainAccessory(MonsterInstanceDetails details)
    {
        var character = Known(details.Instance);
        var best = FindBetter(character.MainAccessory, Free.Accessories.Where(x => CanWear(character, x)), WorthOf);
        return best is null ? null : new(playerData.Rank, character, best, ModelProvider);
    }

    public SubAccessoryInstanceDetails? FindBetterSubAccessory(MonsterInstanceDetails details, SubAccessoryType type, int index)
    {
        var character = Known(details.Instance);
        var best = FindBetter(character.SubAccessories?.ElementAtOrDefault(index), Free.SubAccessories.Where(x => x.SubAccessory!.Type == type && CanWear(x)), WorthOf);
        return best is null ? null : new(playerData.Rank, character, best, ModelProvider);
    }

    public bool HasBetterPostcardFast(MonsterInstance? instance)
    {
        if (instance is null || IsLinked(Known(instance), instance.PostCard))
            return false;
        var worn = instance.PostCard is { } card ? WorthOf(card) : nothing;
        return Array.Exists(Free.PostCards, x => CanWear(instance, x) && (IsLinked(instance, x) || WorthOf(x).CompareTo(worn) > 0));
    }

    public bool HasBetterMainAccessoryFast(MonsterInstance? instance)
    {
        if (instance is null)
            return false;
        var worn = Known(instance).MainAccessory is { } accessory ? WorthOf(accessory) : nothing;
        return Array.Exists(Free.Accessories, x => CanWear(instance, x) && WorthOf(x).CompareTo(worn) > 0);
    }

    /// <param name="type">Both unless given.</param>
    public bool HasBetterSubAccessoryFast(MonsterInstance? instance, SubAccessoryType? type = null)
    {
        if (instance is null)
            return false;
        Known(instance);
        var hasFreeSlot = InSlotFor(SubAccessoryType.Perf) is null || InSlotFor(SubAccessoryType.Broc) is null;
        return Array.Exists(Free.SubAccessories, x =>
        {
            var kind = x.SubAccessory!.Type;
            if ((type ?? kind) != kind || !CanWear(x))
                return false;
            // Asked for one type, any piece of it will do while a slot is free.
            return (hasFreeSlot && type is not null) || WorthOf(x).CompareTo(InSlotFor(kind) is { } worn ? WorthOf(worn) : nothing) > 0;
        });

        SubAccessoryInstance? InSlotFor(SubAccessoryType kind) => instance.SubAccessories?.ElementAtOrDefault(kind == SubAccessoryType.Perf ? 0 : 1);
    }

    /// <summary>Rarer ones first, then those that would make the bare character stronger. A free slot takes any.</summary>
    public bool FindBetterSpiritForNotification(MonsterInstance? instance)
    {
        if (instance is null || Free.Spirits.Length == 0)
            return false;
        SpiritInstance[] slots = [.. (instance.Spirit ?? []).OfType<SpiritInstance>()];
        // No character carries two spirits of the same stat: a free place may have nobody to take it.
        if (slots.Length < SpiritInstance.MAX_SPIRITS_SLOTS && Array.Exists(Free.Spirits, x => !Array.Exists(slots, y => y.Spirit!.Stat == x.Spirit!.Stat)))
            return true;

        var bare = new MonsterInstance(Known(instance)) { PostCard = null, MainAccessory = null, SubAccessories = null, Spirit = new SpiritInstance?[SpiritInstance.MAX_SPIRITS_SLOTS] };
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
            return (spirit.Spirit!.Rarity, bare.Power(playerData.Rank, playerData.BattleStats, null, 0, 0));
        }
    }

    public bool HasNotificationBubble_EquipAll(MonsterInstanceDetails details) =>
        HasBetterPostcardFast(details.Instance) || HasBetterMainAccessoryFast(details.Instance) || HasBetterSubAccessoryFast(details.Instance);

    public bool HasNotificationBubble_Spirit(MonsterInstanceDetails details) => FindBetterSpiritForNotification(details.Instance);

    public bool HasNotificationBubble_PostCardSwap(PostCardInstanceDetails postCard) => HasBetterPostcardFast(postCard.Mi);

    public bool HasNotificationBubble_AccessorySwap(MainAccessoryInstanceDetails accessory) => HasBetterMainAccessoryFast(accessory.Mi);

    public bool HasNotificationBubble_SubAccessoryPerfumeSwap(SubAccessoryInstanceDetails accessory) => HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Perf);

    public bool HasNotificationBubble_SubAccessoryBroochSwap(SubAccessoryInstanceDetails accessory) => HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Broc);

    /// <summary>Whether there is something to do for the character.</summary>
    public bool NotificationBubble(MonsterInstanceDetails? character) =>
        character is not null && ((character.CanAwake && inventory.GetAmount(InventoryKeys.AwkTokens(character.ModelType)) > 0) || HasNotificationBubble_EquipAll(character));

    public bool CheckAnyNotificationBubbles() => playerData.MonsterData.Values.Any(x => NotificationBubble(new(playerData.Rank, x, ModelProvider)));

    /// <summary>Many answers in a row cost one look.</summary>
    public void KickOffelayedNotificationBubbleUpdate()
    {
        Restart(ref cts);
        RecheckAsync(cts!.Token).Forget();
    }

    private void ReceiveIncidentals(GameResponse response)
    {
        if (response.Incidentals is not ({ Mobs: not null } or { Accessories: not null } or { CommonEQ: not null } or { PostCards: not null } or { SubAccessories: not null } or { Spirits: not null }
            or { DeletedThings: not null }))
            return;
        free = null;
        KickOffelayedNotificationBubbleUpdate();
    }

    private async Task RecheckAsync(CancellationToken cancel)
    {
        await Wait.Seconds(SecondsBeforeRecheck, cancel);
        // The login may be over long before the catalogues are read.
        await started.Task;
        cancel.ThrowIfCancellationRequested();
        if (CheckAnyNotificationBubbles())
            messenger.Send(new NotificationBubbleMessage(NotificationFlags.Training));
        else
            messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.Training));
    }

    private void ForgetFreeGear() => free = null;

    private MonsterInstance Known(MonsterInstance character)
    {
        character.CacheAllSingletonsIfNeeded(ModelProvider);
        return character;
    }

    private bool CanWear(MonsterInstance character, PostCardInstance card) => PostCardInstanceDetails.CanEquipDefault(character, card, playerData.Rank, Presets);

    private bool CanWear(MonsterInstance character, AccessoryInstance accessory) => AccessoryInstanceDetails.CanEquipDefault(character, accessory, playerData.Rank, Presets);

    private bool CanWear(SubAccessoryInstance accessory) => EquipRules.CanWearLevel(playerData.Rank, accessory.GetStatPreset(Presets).Level);

    private static bool IsLinked(MonsterInstance character, PostCardInstance? card) => card?.PostCard?.LinkTarget is { Length: > 0 } target && target == character.Monster!.Name;

    private static T? FindBetter<T>(T? worn, IEnumerable<T> wearable, Func<T, (float, float)> worthOf) where T : class
    {
        var (value, tieValue) = worn is null ? nothing : worthOf(worn);
        var best = (Item: worn, Value: value, TieValue: tieValue);
        foreach (var piece in wearable)
        {
            var (pieceValue, pieceTieValue) = worthOf(piece);
            best = Best(piece, pieceValue, pieceTieValue, best.Item, best.Value, best.TieValue);
        }
        return best.Item == worn ? null : best.Item;
    }

    private (float, float) WorthOf(PostCardInstance card)
    {
        var preset = Presets.GetEquipablePreset(card.PostCard!.PresetTrack, 0);
        return (preset.StatOne, preset.BaseStat);
    }

    private (float, float) WorthOf(AccessoryInstance accessory) => BestAccessoryHeuristic(accessory.Accessory!, Presets);

    private (float, float) WorthOf(SubAccessoryInstance accessory) => BestAccessoryHeuristic(accessory.SubAccessory!, Presets);

    private static (float, float) WorthOf(IEquipableModel model, AccessoryRarity rarity, IBattleStatPresetProvider presets)
    {
        var preset = presets.GetEquipablePreset(model.PresetTrack, 0);
        var factor = rarity switch
        {
            AccessoryRarity.SSR => 1000000,
            AccessoryRarity.SR => 100000,
            AccessoryRarity.R => 10000,
            _ => 1,
        };
        return (preset.StatOne * factor, preset.BaseStat);
    }
}

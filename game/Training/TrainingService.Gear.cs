using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Whether the player has better equipment for a character: better is what makes this character stronger, as the piece is now. What others wear
/// is not looked at: it can't be put on.
/// </summary>
public sealed partial class TrainingService : ITrainingNotices
{
    private const double SecondsBeforeRecheck = 0.3;
    private const int MostFittings = 4;

    private readonly TaskCompletionSource started = new();
    private FreeGear? free;
    private CancellationTokenSource? cts;

    /// <summary>Kept until anything changes: every red dot of a list asks for it.</summary>
    private sealed record FreeGear(PostCardInstance[] PostCards, AccessoryInstance[] Accessories, SubAccessoryInstance[] SubAccessories, SpiritInstance[] Spirits);

    private FreeGear Free => free ??= new(
        [.. inventory.GetPostCards(includeEquipped: false)], [.. inventory.GetAccessories()], [.. inventory.GetSubAccessories()], [.. inventory.GetSpirits()]);

    private IBattleStatPresetProvider Presets => ModelProvider.BattleStatsProvider;

    /// <summary>What to put on, each piece beside the ones before it: together they may break a set that each alone would not.</summary>
    public (PostCardInstanceDetails? PostCard, MainAccessoryInstanceDetails? Main, SubAccessoryInstanceDetails? Perfume, SubAccessoryInstanceDetails? Broche) FindBetterGear(
        MonsterInstanceDetails details)
    {
        var character = Known(details.Instance);
        var dressed = Dress(character);
        return (
            dressed.PostCard == character.PostCard ? null : new(player.Rank, details, dressed.PostCard!, ModelProvider),
            dressed.MainAccessory == character.MainAccessory ? null : new(player.Rank, character, dressed.MainAccessory!, ModelProvider),
            NewSubAccessory(0), NewSubAccessory(1));

        SubAccessoryInstanceDetails? NewSubAccessory(int slot) =>
            dressed.SubAccessories?[slot] is { } piece && piece != character.SubAccessories?.ElementAtOrDefault(slot) ? new(player.Rank, character, piece, ModelProvider) : null;
    }

    /// <summary>A copy in the best that nobody wears.</summary>
    private MonsterInstance Dress(MonsterInstance character)
    {
        var dressed = new MonsterInstance(character);
        // What comes later may make something else the best of the pieces before it.
        for (var (round, isBest) = (0, false); round < MostFittings && !isBest; round++)
        {
            isBest = true;
            if (BetterPostcard(dressed) is { } card)
                (dressed.PostCard, isBest) = (card, false);
            if (BetterMainAccessory(dressed) is { } main)
                (dressed.MainAccessory, isBest) = (main, false);
            foreach (var (type, slot) in new[] { (SubAccessoryType.Perf, 0), (SubAccessoryType.Broc, 1) })
            {
                if (BetterSubAccessory(dressed, type, slot) is not { } piece)
                    continue;
                PutOn(dressed, piece, slot);
                isBest = false;
            }
        }
        return dressed;
    }

    public bool HasBetterPostcardFast(MonsterInstance? instance) => instance is not null && BetterPostcard(instance) is not null;

    public bool HasBetterMainAccessoryFast(MonsterInstance? instance) => instance is not null && BetterMainAccessory(instance) is not null;

    /// <param name="type">Both unless given.</param>
    public bool HasBetterSubAccessoryFast(MonsterInstance? instance, SubAccessoryType? type = null) => instance is not null
        && ((type is not SubAccessoryType.Broc && BetterSubAccessory(instance, SubAccessoryType.Perf, 0) is not null)
            || (type is not SubAccessoryType.Perf && BetterSubAccessory(instance, SubAccessoryType.Broc, 1) is not null));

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
            return (spirit.Spirit!.Rarity, bare.Power(player.Rank, ModelProvider.BattleStatsProvider, null, 0, 0));
        }
    }

    public bool HasNotificationBubble_EquipAll(MonsterInstanceDetails details) =>
        HasBetterPostcardFast(details.Instance) || HasBetterMainAccessoryFast(details.Instance) || HasBetterSubAccessoryFast(details.Instance);

    public bool HasNotificationBubble_Spirit(MonsterInstanceDetails details) => FindBetterSpiritForNotification(details.Instance);

    public bool HasNotificationBubble_PostCardSwap(PostCardInstanceDetails postCard) => HasBetterPostcardFast(postCard.Mi);

    public bool HasNotificationBubble_AccessorySwap(MainAccessoryInstanceDetails accessory) => HasBetterMainAccessoryFast(accessory.Mi);

    public bool HasNotificationBubble_SubAccessoryPerfumeSwap(SubAccessoryInstanceDetails accessory) => HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Perf);

    public bool HasNotificationBubble_SubAccessoryBroochSwap(SubAccessoryInstanceDetails accessory) => HasBetterSubAccessoryFast(accessory.Mi, SubAccessoryType.Broc);

    /// <summary>Whether there is something to do for the character: to awaken, or to dress better.</summary>
    public bool NotificationBubble(MonsterInstanceDetails? character) => character is not null && (IsReadyToAwaken(character) || HasNotificationBubble_EquipAll(character));

    public bool CheckAnyNotificationBubbles() => ownedThings.Monsters.Values.Any(x => NotificationBubble(new(player.Rank, x, ModelProvider)));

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
        messenger.ShowDot(NotificationFlags.Training, CheckAnyNotificationBubbles());
    }

    private void ForgetFreeGear() => free = null;

    /// <summary>It takes nothing but tokens, which are good for nothing else.</summary>
    private bool IsReadyToAwaken(MonsterInstanceDetails character) => character.CanAwake && inventory.GetAmount(InventoryKeys.AwkTokens(character.ModelType)) > 0;

    private MonsterInstance Known(MonsterInstance character)
    {
        character.CacheAllSingletonsIfNeeded(ModelProvider);
        return character;
    }

    private bool CanWear(MonsterInstance character, PostCardInstance card) => PostCardInstanceDetails.CanEquipDefault(character, card, player.Rank, Presets);

    private bool CanWear(MonsterInstance character, AccessoryInstance accessory) => AccessoryInstanceDetails.CanEquipDefault(character, accessory, player.Rank, Presets);

    private bool CanWear(SubAccessoryInstance accessory) => EquipRules.CanWearLevel(player.Rank, accessory.GetStatPreset(Presets).Level);

    private static bool IsLinked(MonsterInstance character, PostCardInstance? card) => card?.PostCard?.LinkTarget is { Length: > 0 } target && target == character.Monster!.Name;

    /// <summary>Whoever wears a postcard that is linked to them keeps it.</summary>
    public PostCardInstance? BetterPostcard(MonsterInstance character) => IsLinked(Known(character), character.PostCard)
        ? null
        : FindStronger(character, Free.PostCards.Where(x => CanWear(character, x)), x => IsLinked(character, x) ? float.MaxValue : WorthOf(x), static (x, piece) => x.PostCard = piece);

    public AccessoryInstance? BetterMainAccessory(MonsterInstance character) =>
        FindStronger(Known(character), Free.Accessories.Where(x => CanWear(character, x)), WorthOf, static (x, piece) => x.MainAccessory = piece);

    public SubAccessoryInstance? BetterSubAccessory(MonsterInstance character, SubAccessoryType type, int slot) =>
        FindStronger(Known(character), Free.SubAccessories.Where(x => x.SubAccessory!.Type == type && CanWear(x)), WorthOf, (x, piece) => PutOn(x, piece, slot));

    private static void PutOn(MonsterInstance character, SubAccessoryInstance piece, int slot)
    {
        character.SubAccessories ??= new SubAccessoryInstance?[MonsterInstance.MAX_SUB_ACCESSORIES];
        character.SubAccessories[slot] = piece;
    }

    /// <summary>To reckon a character's power takes its time, so only the most promising pieces are tried on.</summary>
    private T? FindStronger<T>(MonsterInstance character, IEnumerable<T> wearable, Func<T, float> worthOf, Action<MonsterInstance, T> putOn) where T : class
    {
        const int MostTried = 4;
        var promising = wearable.OrderByDescending(worthOf).Take(MostTried).ToArray();
        if (promising.Length == 0)
            return null;
        var (best, power) = ((T?)null, GetTrainingPower(character));
        foreach (var piece in promising)
        {
            var dressed = new MonsterInstance(character);
            putOn(dressed, piece);
            if (GetTrainingPower(dressed) is var gained && gained > power)
                (best, power) = (piece, gained);
        }
        return best;
    }

    private float WorthOf(CommonEquipable piece) => piece.GetStatPreset(Presets).StatOne;
}

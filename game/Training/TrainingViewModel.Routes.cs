using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>The user objects for screens that open above this one, however they are opened.</summary>
public sealed partial class TrainingViewModel
{
    /// <summary>Tasks lead straight to what they ask for.</summary>
    private static readonly Dictionary<string, (string Piece, PieceStep Step)> tasks = new()
    {
        ["AccessoryPeculiarity"] = ("Accessory", PieceStep.Rank),
        ["AccessoryHistory"] = ("Accessory", PieceStep.History),
        ["AccessoryArcane"] = ("Accessory", PieceStep.Arcane),
        ["AccessoryGems"] = ("Accessory", PieceStep.Gems),
        ["PostCardPeculiarity"] = ("PostCard", PieceStep.Rank),
    };

    /// <summary>A route led to a spirit, but no character carries one.</summary>
    public event Action? SpiritMissed;

    /// <summary>A task asks for something that only another character has, who is shown now.</summary>
    public event Action? OtherShown;

    private void RegisterRoutes()
    {
        viewMessenger.Register<TrainingViewModel, CanIGoHere_NavigateRequestMessage>(this, static (x, request) =>
        {
            var route = request.DesiredNavigateTo;
            if (request.HasReceivedResponse || CanOpen(route, x.details) is not { } can)
                return;
            can = can || (route == "Spirit" || tasks.ContainsKey(route)) && x.ShowOtherFor(route);
            request.Reply(can);
            if (!can && route == "Spirit")
                x.SpiritMissed?.Invoke();
        });
        viewMessenger.ProvideUserObjects(this, static (x, route) => x.UserObjectsFor(route));
    }

    /// <summary>A task may lead to a piece that isn't worn.</summary>
    private static bool? CanOpen(string route, MonsterInstanceDetails? character) => route switch
    {
        "LevelUp" => character is not null,
        "Accessory" => FirstAccessoryOf(character).Details is { IsCommon: false },
        "PostCard" => character?.PostCardDetails is not null,
        "Spirit" => character is { HoldsSpirits: true },
        _ => tasks.TryGetValue(route, out var task) ? CanOpen(task.Piece, character) : null,
    };

    /// <summary>The strongest who has what the route is about.</summary>
    private bool ShowOtherFor(string route)
    {
        for (var i = 0; i < Mobs.Count; i++)
        {
            if (CanOpen(route, Mobs[i]) != true || !SelectModelType(i))
                continue;
            OtherShown?.Invoke();
            return true;
        }
        return false;
    }

    private object?[]? UserObjectsFor(string route) => route switch
    {
        "LevelUp" or "Awakening" or "Potential" or "CharacterDetails" =>
            IsViewOnly ? [details] : [player.Uid, details?.ModelType, (Action<MonsterInstanceDetails>)OnChangedMonster],
        "Accessory" => [FirstAccessoryOf(details).Details, FirstAccessoryOf(details).Slot, (Action<AccessoryInstanceDetails, int, bool>)OnChangedAccessory,
            (Action<TransferEquipmentMessage, int>)OnSwapAccessory],
        "PostCard" => [PostCardDetails, (Action<TransferEquipmentMessage>)OnSwapPostCard, (Action<PostCardInstanceDetails, bool>)OnChangedPostCard],
        "Spirit" => SpiritUserObjects(FirstSpiritSlot),
        "ImageFullScreen" => [details],
        "AccessoryViewOnly" when IsViewOnly => [FirstAccessoryOf(details).Details, FirstAccessoryOf(details).Slot, null, null],
        "PostCardReadOnly" when IsViewOnly => [PostCardDetails, null],
        "SpiritViewOnly" when IsViewOnly => [details?.GetSpiritDetails(FirstSpiritSlot), FirstSpiritSlot, null],
        _ => tasks.TryGetValue(route, out var task) ? [.. UserObjectsFor(task.Piece)!, task.Step] : null,
    };

    /// <summary>Of the three places, the first that is taken.</summary>
    private int FirstSpiritSlot => Math.Max(0, Array.FindIndex(details?.Spirit ?? [], static x => x is not null));

    /// <summary>Common ones can't be improved, so any other comes before them.</summary>
    private static (AccessoryInstanceDetails? Details, int Slot) FirstAccessoryOf(MonsterInstanceDetails? character)
    {
        var first = character?.FindFirstAvailableAccessory().Slot ?? 0;
        var slot = new[] { first, EquipRules.Perfume, EquipRules.Brooch }.FirstOrDefault(x => AccessoryIn(x, character) is { IsCommon: false }, first);
        return (AccessoryIn(slot, character), slot);
    }

    private object?[] SpiritUserObjects(int slot) =>
        [details?.GetSpiritDetails(slot), slot, (Action<SpiritInstanceDetails, int, bool>)OnChangedSpirit,
            (Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>)OnSwapSpirit];

    private static AccessoryInstanceDetails? AccessoryIn(int slot, MonsterInstanceDetails? character) => slot switch
    {
        EquipRules.Main => character?.MainAccessoryDetails,
        EquipRules.Perfume => character?.SubAccessoryPerfumeDetails,
        EquipRules.Brooch => character?.SubAccessoryBrocheDetails,
        _ => null,
    };
}

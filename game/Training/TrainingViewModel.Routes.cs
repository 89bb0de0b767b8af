using Brindle;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>What the screens that open above this one are given, whoever opens them.</summary>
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

    /// <summary>Somebody was led to a spirit, and the character carries none.</summary>
    public event Action? SpiritMissed;

    private void RegisterRoutes()
    {
        viewMessenger.Register<TrainingViewModel, CanIGoHere_NavigateRequestMessage>(this, static (x, request) =>
        {
            if (request.HasReceivedResponse || x.CanOpen(request.DesiredNavigateTo) is not { } can)
                return;
            request.Reply(can);
            if (!can && request.DesiredNavigateTo == "Spirit")
                x.SpiritMissed?.Invoke();
        });
        viewMessenger.Register<TrainingViewModel, PleaseProvideDefaultUserObjects_NavigateRequestMessage>(this, static (x, request) =>
        {
            if (!request.HasReceivedResponse && x.UserObjectsFor(request.DesiredNavigateTo) is { } objects)
                request.Reply(objects!);
        });
    }

    /// <summary>A task may lead to a piece that isn't worn.</summary>
    private bool? CanOpen(string route) => route switch
    {
        "LevelUp" => details is not null,
        "Accessory" => FirstAccessory.Details is { IsCommon: false },
        "PostCard" => PostCardDetails is not null,
        "Spirit" => details is { HoldsSpirits: true },
        _ => tasks.TryGetValue(route, out var task) ? CanOpen(task.Piece) : null,
    };

    private object?[]? UserObjectsFor(string route) => route switch
    {
        "LevelUp" or "Awakening" or "Potential" or "CharacterDetails" => IsViewOnly ? [details] : [playerData.Uid, details?.ModelType, (Action<MonsterInstanceDetails>)OnChangedMonster],
        "Accessory" => [FirstAccessory.Details, FirstAccessory.Slot, (Action<AccessoryInstanceDetails, int, bool>)OnChangedAccessory, (Action<TransferEquipmentMessage, int>)OnSwapAccessory],
        "PostCard" => [PostCardDetails, (Action<TransferEquipmentMessage>)OnSwapPostCard, (Action<PostCardInstanceDetails, bool>)OnChangedPostCard],
        "Spirit" => SpiritUserObjects(details?.FindFirstAvailableSpirit().Slot ?? 0),
        "ImageFullScreen" => [details],
        "AccessoryViewOnly" when IsViewOnly => [FirstAccessory.Details, FirstAccessory.Slot, null, null],
        "PostCardReadOnly" when IsViewOnly => [PostCardDetails, null],
        "SpiritViewOnly" when IsViewOnly => [details?.GetSpiritDetails(details.FindFirstAvailableSpirit().Slot), details?.FindFirstAvailableSpirit().Slot ?? 0, null],
        _ => tasks.TryGetValue(route, out var task) ? [.. UserObjectsFor(task.Piece)!, task.Step] : null,
    };

    /// <summary>Common ones can't be improved, so any other comes before them.</summary>
    private (AccessoryInstanceDetails? Details, int Slot) FirstAccessory
    {
        get
        {
            var first = details?.FindFirstAvailableAccessory().Slot ?? 0;
            var slot = new[] { first, 0, 1 }.FirstOrDefault(x => AccessoryIn(x) is { IsCommon: false }, first);
            return (AccessoryIn(slot), slot);
        }
    }

    private object?[] SpiritUserObjects(int slot) =>
        [details?.GetSpiritDetails(slot), slot, (Action<SpiritInstanceDetails, int, bool>)OnChangedSpirit, (Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>)OnSwapSpirit];

    private AccessoryInstanceDetails? AccessoryIn(int slot) => slot switch
    {
        -1 => MainAccessoryDetails,
        0 => SubAccessoryPerfumeDetails,
        1 => SubAccessoryBrocheDetails,
        _ => null,
    };
}

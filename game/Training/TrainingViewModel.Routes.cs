using Brindle;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>What the screens that open above this one are given, whoever opens them.</summary>
public sealed partial class TrainingViewModel
{
    private void RegisterRoutes()
    {
        viewMessenger.Register<TrainingViewModel, CanIGoHere_NavigateRequestMessage>(this, static (x, request) =>
        {
            if (request is { HasReceivedResponse: false, DesiredNavigateTo: "LevelUp" })
                request.Reply(x.details is not null);
        });
        viewMessenger.Register<TrainingViewModel, PleaseProvideDefaultUserObjects_NavigateRequestMessage>(this, static (x, request) =>
        {
            if (!request.HasReceivedResponse && x.UserObjectsFor(request.DesiredNavigateTo) is { } objects)
                request.Reply(objects!);
        });
    }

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
        _ => null,
    };

    private (AccessoryInstanceDetails? Details, int Slot) FirstAccessory => details?.FindFirstAvailableAccessory().Slot is { } slot ? (AccessoryIn(slot), slot) : (null, 0);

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

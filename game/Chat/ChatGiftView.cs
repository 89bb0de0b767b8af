using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A gift of sunstones to all players in the room.</summary>
public sealed class ChatGiftViewModel(ChatService chatService, OwnedThings owned, IPopupFactory popupFactory) : VisualViewModelBase
{
    private ChatRoomType activeChatType;
    private string? activePrivateChatId;

    /// <summary>The possible amounts, in the order of the buttons.</summary>
    public int[] Gifts { get; } = [125, 450, 1025];
    public bool[] Affordable => Array.ConvertAll(Gifts, CanAfford);
    public long PaidStones => owned.PaidStones;

    public void Initialize(ChatRoomType roomType, string? privateKey) => (activeChatType, activePrivateChatId) = (roomType, privateKey);

    public bool CanAfford(int cost) => PaidStones >= cost;

    /// <returns>Whether it was given.</returns>
    public async Task<bool> SendGift(int cost)
    {
        if (!CanAfford(cost))
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("ChatGiftNotEnoughStones");
            return false;
        }
        if (!await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("SendGiftConfirm", "SendGiftConfirm", args: [cost], kind: QuestionKind.Payment))
            return false;
        await chatService.SendGiftPackage(cost, activeChatType, activePrivateChatId);
        return true;
    }
}

/// <remarks>User objects: the room's kind, and the group or person of a private talk.</remarks>
public sealed class ChatGiftView : UICanvasComponentView<ChatGiftViewModel>
{
    [Inject] private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoSendGift(int place)
    {
        if (await ViewModel.SendGift(ViewModel.Gifts[place]))
            await popupFactory.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<ChatRoomType>(userObjects, 0), GetUserObjectOrDefault<string>(userObjects, 1));
}

/*
 * Shows one person, chosen by the id in the first user object, and offers the actions the player
 * can take. The view keeps that id and passes it to each service call or popup, while the view
 * model holds what the bindings read. Opening loads the details and then the relationship flags; a
 * successful change refreshes the flags alone.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Somebody else: who it is, and what the player can do with them.</summary>
public sealed partial class PersonViewModel(FriendsService friendsService) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Character)), NotifyPropertyChangedFor(nameof(HasMotto))] private FriendDetails? person;
    [ObservableProperty] private bool canAsk;
    [ObservableProperty] private bool isFriend;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanBlock))] private bool isBlocked;

    public string? Character => Person?.FavoriteMob?.CharacterName;
    /// <summary>
    /// Without a person the length is null, and null &gt; 0 is false, so a missing person counts as
    /// having no motto.
    /// </summary>
    public bool HasMotto => Person?.Message.Length > 0;
    public bool CanBlock => !IsBlocked;

    public async Task LoadAsync(string uid)
    {
        // An empty answer leaves Person null, which makes Character null as well; the flags are
        // still refreshed from the id.
        Person = (await friendsService.DoCreateDetailsListAsync([uid], FriendActionType.None)).FirstOrDefault();
        await RefreshAsync(uid);
    }

    public async Task RefreshAsync(string uid)
    {
        IsBlocked = await friendsService.IsBlockedAsync(uid);
        IsFriend = friendsService.IsFriend(uid);
        // Comes last because it reads the two flags set just above. A stranger who is not blocked
        // but has already been asked gives true && true && false, so the player can't ask twice.
        CanAsk = !IsFriend && !IsBlocked && !friendsService.IsAsking(uid);
    }
}

/// <remarks>User object: the player's id.</remarks>
public sealed class PersonView : UICanvasComponentView<PersonViewModel>
{
    private const string Team = "OtherPlayerPlatoons";

    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private FriendsService friendsService = null!;
    private string uid = "";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoWrite()
    {
        // This popup must close first, so that GetCurrentPopup sees what lies beneath it. A chat
        // found there is reused instead of stacking a second one.
        await popupFactory.CloseThisPopupAsync(this);
        if (popupFactory.GetCurrentPopup() is ChatView chat)
            chat.DoOpenDirectChat(uid);
        else
            await popupFactory.ShowPopupOnTopAsync<ChatView>(uid);
    }

    [Wired]
    public async Task DoShowTeam() => await popupFactory.ShowPopupOnTopByAddressAsync(Team, uid);

    [Wired]
    public Task DoAsk() => ChangeAsync(friendsService.AskFriendAsync(uid));

    [Wired]
    public Task DoRemove() => ChangeAsync(friendsService.RemoveFriendAsync(uid));

    [Wired]
    public Task DoUnblock() => ChangeAsync(friendsService.UnblockUserAsync(uid));

    /// <summary>Nobody is blocked unasked.</summary>
    [Wired]
    public async Task DoBlock()
    {
        // A popup that doesn't come up, or a declined question, ends here without a call to the
        // service.
        if (await popupFactory.ShowPopupOnTopAsync<BlockOrReportUserConfirmationPopupView>(uid) is { } question && await question.WaitForUserInputAsync())
            await ChangeAsync(friendsService.BlockUserAsync(uid));
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        uid = GetUserObjectOrDefault<string>(userObjects, 0) ?? "";
        ViewModel.LoadAsync(uid).Forget();
    }

    /// <summary>
    /// Takes a request the caller has already started. The flags are read again when it reports
    /// success, and not if the view was destroyed during the wait.
    /// </summary>
    private async Task ChangeAsync(Task<bool> change)
    {
        if (await change && !IsDestroyed)
            await ViewModel.RefreshAsync(uid);
    }
}

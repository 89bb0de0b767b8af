using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Founds a group chat with chosen friends.</summary>
public sealed partial class ChatCreateGroupViewModel(ChatService chatService, FriendsService friendsService, IPopupFactory popups) : VisualViewModelBase
{
    private readonly TaskCompletionSource<string?> created = new();

    [ObservableProperty] private Task<ListModel<FriendDetails>>? usersTask;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNobody))] private ListModel<FriendDetails>? users;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(UsersSelected))] private IReadOnlyList<FriendDetails> selectedUsers = [];

    public bool UsersSelected => SelectedUsers.Count > 0;
    public bool HasNobody => Users is { Count: 0 };

    /// <returns>The new group's key; nothing if there is none.</returns>
    public Task<string?> WaitForGroupCreationAsync() => created.Task;

    public void CancelGroupCreation() => created.TrySetResult(null);

    public async Task<ListModel<FriendDetails>> InitializeAsync()
    {
        await friendsService.FetchListAsync();
        // After a failure nobody is listed, which doesn't mean that there is nobody.
        if (await friendsService.DoCreateDetailsListAsync([.. friendsService.Friends.Select(static x => x.Uid)], FriendActionType.None) is not { } friends)
            return [];
        return Users = new(friends);
    }

    /// <returns>Whether the group was founded. After a refusal the friends stay chosen.</returns>
    public async Task<bool> CreateGroupChatAsync()
    {
        if (!UsersSelected || await chatService.CreateGroupChatAsync([.. SelectedUsers.Select(static x => x.Uid)]) is not { } group)
            return false;
        created.TrySetResult(group);
        return true;
    }

    [RelayCommand]
    private void SelectUser(FriendDetails user)
    {
        // One seat is the player's own.
        if (SelectedUsers.Count >= ChatConstants.MAX_GROUP_SIZE - 1 && !SelectedUsers.Contains(user))
        {
            popups.ShowWarningResponseErrorKeyAsync(new() { ExpectedErrorKey = APIExceptionConstants.CHAT_GROUP_WOULD_BE_TO_BIG }).Forget();
            return;
        }
        SelectedUsers = SelectedUsers.Contains(user) ? [.. SelectedUsers.Where(x => x != user)] : [.. SelectedUsers, user];
        Users!.UpdateIndex(Users.IndexOf(user));
    }
}

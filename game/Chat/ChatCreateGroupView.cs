/*
 * Lets the player choose friends and create a group chat with them. The view starts
 * InitializeAsync without waiting for it and hands the task to UsersTask; each row passes its
 * friend to a bound command and sets its toggle from the view model's SelectedUsers.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ChatCreateGroupView : UICanvasComponentView<ChatCreateGroupViewModel>
{
    [Inject] private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoGroupCreate()
    {
        // A creation that returns false leaves the popup open, with the choice still in it.
        if (await ViewModel.CreateGroupChatAsync())
            await popupFactory.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.UsersTask = ViewModel.InitializeAsync();

    protected override void OnDestroyed()
    {
        ViewModel.CancelGroupCreation();
        base.OnDestroyed();
    }
}

/// <summary>A friend who can be chosen.</summary>
public sealed class GroupChatUserListElement : ListElementT<FriendDetails>
{
    [Authored] private PropertyBindingReference<IRelayCommand<FriendDetails>> m_SelectCommand = new("");
    [Authored] private SceneObject selectToggle = null!;

    [Wired]
    public void SelectCommand()
    {
        if (Item is { } user)
            m_SelectCommand.GetValueNoBinding(this)?.Execute(user);
    }

    protected override void HandleAfterItemChanged(FriendDetails? old, FriendDetails? value)
    {
        base.HandleAfterItemChanged(old, value);
        // Worked out anew for each item the row gets, so a reused row doesn't keep the mark of its
        // former friend. An empty row has none.
        selectToggle.SetActive(value is not null && ContentProvider is GroupChatUserDataContentProvider { RootCanvasView: ChatCreateGroupView view }
            && view.ViewModel.SelectedUsers.Contains(value));
    }
}

[DefaultListElement(typeof(GroupChatUserListElement))]
public sealed class GroupChatUserDataContentProvider : ListContentProviderAsync<FriendDetails>;

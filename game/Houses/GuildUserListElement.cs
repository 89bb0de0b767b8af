using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class GuildUserListElement : CommandListElement<HouseMemberViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<HouseMemberViewModel>> m_KickCommand = new("");
    [Inject] private PlayerProfile player = null!;
    [Inject] private PopupFactory popups = null!;
    [Inject] private FriendsService friends = null!;

    /// <summary>Outside their own house, players write to the head or to the minister.</summary>
    public bool CanWrite =>
        Item is { Role: GuildRole.GrandMaster or GuildRole.Minister } && Item.UserData.Uid != player.Uid && !friends.IsBlocked(Item.UserData.Uid!);

    public bool IsOwn => Item?.UserData.Uid == player.Uid;

    [Wired]
    public void ShowPlayer() => NavigateUserProfile.NavigateAsync(Item!.UserData.Uid, player, popups).Forget();

    [Wired]
    public void Write() => ChatView.ShowAsync(popups, Item!.UserData.Uid!, asking: null).Forget();

    [Wired]
    public void DoKick() => Run(m_KickCommand, Item!);

    protected override void OnAwake()
    {
        base.OnAwake();
        friends.OnBlockedChanged += FollowBlocks;
    }

    protected override void OnBindingDestroyed()
    {
        friends.OnBlockedChanged -= FollowBlocks;
        base.OnBindingDestroyed();
    }

    private void FollowBlocks() => OnPropertyChanged(nameof(CanWrite));

    protected override void HandleAfterItemChanged(HouseMemberViewModel? old, HouseMemberViewModel? value)
    {
        OnPropertyChanged(nameof(CanWrite));
        OnPropertyChanged(nameof(IsOwn));
    }
}

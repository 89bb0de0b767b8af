using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class GuildListElement : CommandListElement<GuildIncidental>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_JoinCommand = new("JoinGuildCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_ApplyCommand = new("ApplyToGuildCommand, Source: Parents");
    [Inject] private IPopupFactory popups = null!;
    [Inject] private HouseMembership house = null!;
    [Inject] private HouseService houses = null!;

    public bool IsOpen => Item?.GuildType == GuildType.Open;
    public bool IsClosed => Item?.GuildType == GuildType.Closed && !HasKnocked;
    public bool HasKnocked => Item?.Gid is { } id && houses.Knocked.Contains(id);
    public bool HasIntro => IntroLine.Length > 0;

    /// <summary>What the house says of itself, on one line.</summary>
    public string IntroLine => Item?.Intro?.ReplaceLineEndings(" ") ?? "";
    public int Level => Tables.GuildLevel(Item?.Xp ?? 0);

    [Wired]
    public void DoJoin() => Run(m_JoinCommand, Item!.Gid!);

    [Wired]
    public void DoApply() => Run(m_ApplyCommand, Item!.Gid!);

    [Wired]
    public void ShowDetails() => NavigateHouseDetails.Navigate(Item?.Gid, house, popups);

    protected override void HandleAfterItemChanged(GuildIncidental? old, GuildIncidental? value)
    {
        OnPropertyChanged(nameof(IsOpen));
        OnPropertyChanged(nameof(IsClosed));
        OnPropertyChanged(nameof(HasKnocked));
        OnPropertyChanged(nameof(HasIntro));
        OnPropertyChanged(nameof(IntroLine));
        OnPropertyChanged(nameof(Level));
    }
}

[DefaultListElement(typeof(GuildListElement))]
public sealed class GuildContentProvider : ListContentProviderAsync<GuildIncidental>;

public sealed class GuildUserListElement : CommandListElement<HouseMemberViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<HouseMemberViewModel>> m_KickCommand = new("");
    [Inject] private PlayerProfile player = null!;
    [Inject] private PopupFactory popups = null!;
    [Inject] private FriendsService friends = null!;

    /// <summary>Outside their own house, players write to the head or to the minister.</summary>
    public bool CanWrite => Item is { Role: GuildRole.GrandMaster or GuildRole.Minister } && Item.UserData.Uid != player.Uid && !friends.IsBlocked(Item.UserData.Uid!);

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

[DefaultListElement(typeof(GuildUserListElement))]
public sealed class GuildMemberContentProvider : ListModelContentProvider<HouseMemberViewModel>;

public sealed class GuildApplicantListElement : CommandListElement<GuildApplicantViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<GuildApplicantViewModel>> m_ApproveCommand = new("ApproveApplicationCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<GuildApplicantViewModel>> m_RejectCommand = new("RejectApplicationCommand, Source: Parents");

    [Authored] private PropertyBindingReference<IRelayCommand<GuildApplicantViewModel>> m_ShowApplicantCommand = new("ShowApplicantCommand, Source: Parents");

    [Wired]
    public void DoShowApplicant() => Run(m_ShowApplicantCommand, Item!);

    [Wired]
    public void DoApprove() => Run(m_ApproveCommand, Item!);

    [Wired]
    public void DoReject() => Run(m_RejectCommand, Item!);
}

[DefaultListElement(typeof(GuildApplicantListElement))]
public sealed class GuildApplicantContentProvider : ListModelContentProvider<GuildApplicantViewModel>;

public sealed class GuildIconListElement : ListElementT<HouseIconViewModel>;

[DefaultListElement(typeof(GuildIconListElement))]
public sealed class GuildIconContentProvider : ListModelContentProvider<HouseIconViewModel>;

public sealed class HouseRoleListElement : CommandListElement<HouseRoleViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<HouseRoleViewModel>> m_AddCommand = new("AddUserCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<HouseRoleViewModel>> m_RemoveCommand = new("RemoveUserCommand, Source: Parents");

    [Wired]
    public void DoAdd() => Run(m_AddCommand, Item!);

    [Wired]
    public void DoRemove() => Run(m_RemoveCommand, Item!);
}

[DefaultListElement(typeof(HouseRoleListElement))]
public sealed class HouseRoleContentProvider : ListModelContentProvider<HouseRoleViewModel>;

/// <summary>Assigns the role with one press and takes it back with the next.</summary>
public sealed class HouseRoleManagementListElement : CommandListElement<HouseRoleManagementMemberViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<HouseRoleManagementMemberViewModel>> m_SelectCommand = new("UserSelectedCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<HouseRoleManagementMemberViewModel>> m_RemoveCommand = new("UserRemovedCommand, Source: Parents");

    [Wired]
    public void Toggle() => Run(Item!.IsEditingRole ? m_RemoveCommand : m_SelectCommand, Item);
}

[DefaultListElement(typeof(HouseRoleManagementListElement))]
public sealed class HouseRoleManagementContentProvider : ListModelContentProvider<HouseRoleManagementMemberViewModel>;

public sealed class FishListElement : ListElementT<GuildFishClientViewModel>;

[DefaultListElement(typeof(FishListElement))]
public sealed class FishDataContentProvider : ListModelContentProvider<GuildFishClientViewModel>;

public sealed class CatListElement : ListElementT<IndexHouseCat>;

[DefaultListElement(typeof(CatListElement))]
public sealed class CatDataContentProvider : ListModelContentProvider<IndexHouseCat>;

public sealed class CatGiftListElement : ListElementT<CatGiftClientViewModel>;

[DefaultListElement(typeof(CatGiftListElement))]
public sealed class CatGiftDataContentProvider : ListModelContentProvider<CatGiftClientViewModel>;

public sealed class CatMilestoneListElement : ListElementT<CatMilestone>;

[DefaultListElement(typeof(CatMilestoneListElement))]
public sealed class CatMilestoneContentProvider : ListModelContentProvider<CatMilestone>;

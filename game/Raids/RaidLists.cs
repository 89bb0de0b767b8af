using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public sealed class RaidCategoryListElement : ListElementT<RaidCategoryViewModel>;

[DefaultListElement(typeof(RaidCategoryListElement))]
public sealed class RaidCategoryContentProvider : ListContentProviderAsync<RaidCategoryViewModel>;

public sealed class RaidListElement : CommandListElement<RaidClientViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<RaidClientViewModel>> m_JoinRaidBinding = new("JoinRaidCommand, Source: Parents");

    [Wired]
    public void DoJoinRaid() => Run(m_JoinRaidBinding, Item!);
}

[DefaultListElement(typeof(RaidListElement))]
public sealed class RaidContentProvider : ListContentProviderAsync<RaidClientViewModel>;

public sealed class FriendsRaidListElement : CommandListElement<HouseMemberViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<HouseMemberViewModel>> m_InviteCommand = new("InviteFriendCommand, Source: Parents");

    [Inject] private RaidService raids = null!;

    /// <summary>False for players who have no raid wins left today.</summary>
    public bool CanInvite => Item is { UserData.Uid: { } uid } && !raids.IsFriendRaidDone(uid);

    [Wired]
    public void DoInvite() => Run(m_InviteCommand, Item!);

    protected override void HandleAfterItemChanged(HouseMemberViewModel? old, HouseMemberViewModel? value) => OnPropertyChanged(nameof(CanInvite));
}

[DefaultListElement(typeof(FriendsRaidListElement))]
public sealed class FriendsRaidContentProvider : ListModelContentProvider<HouseMemberViewModel>;

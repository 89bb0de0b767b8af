using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(GuildListElement))]
public sealed class GuildContentProvider : ListContentProviderAsync<GuildIncidental>;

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
    [Authored]
    private PropertyBindingReference<IRelayCommand<HouseRoleManagementMemberViewModel>> m_SelectCommand = new("UserSelectedCommand, Source: Parents");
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

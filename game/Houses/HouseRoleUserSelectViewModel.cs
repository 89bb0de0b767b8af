using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <summary>The choice of members for one role. Each press changes the pending roles, which the screen below saves.</summary>
public sealed partial class HouseRoleUserSelectViewModel : VisualViewModelBase
{
    private Dictionary<string, GuildRole> tempRoles = [];
    private Dictionary<string, GuildRole> originalRoles = [];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(RoleKey), nameof(RoleMax), nameof(RoleHasMax), nameof(RoleHasNoMax))] private GuildRole role;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RoleCurrent))] private List<HouseRoleManagementMemberViewModel> selectableUsers = [];

    public string RoleKey => HouseMemberViewModel.RoleKeyOf(Role);
    public int RoleMax => Role.MaxOfRole();
    public bool RoleHasMax => RoleMax >= 0;
    public bool RoleHasNoMax => !RoleHasMax;

    /// <summary>Counts members who hold the role, ticked or not: it is what the house may have only so many of.</summary>
    public int RoleCurrent => SelectableUsers.Count(x => x.TemporaryRole == Role);

    /// <param name="pending">The pending roles by user id, changed in place.</param>
    public void Initialize(GuildRole dealt, Dictionary<string, GuildRole> pending, List<HouseMemberViewModel> members)
    {
        (Role, tempRoles, originalRoles) = (dealt, pending, new(pending));
        SelectableUsers = [.. members.Select(x => Describe(x, pending.GetValueOrDefault(x.UserData.Uid!, GuildRole.Knight)))];
    }

    [RelayCommand]
    private void UserSelected(HouseRoleManagementMemberViewModel row)
    {
        if (!RoleHasMax || RoleCurrent < RoleMax || row.TemporaryRole == Role)
            Deal(row, Role, isSelected: true);
    }

    /// <summary>Gives the member back the role from before this screen opened.</summary>
    [RelayCommand]
    private void UserRemoved(HouseRoleManagementMemberViewModel row) =>
        Deal(row, originalRoles.GetValueOrDefault(row.Member.UserData.Uid!, GuildRole.Knight), isSelected: false);

    private void Deal(HouseRoleManagementMemberViewModel row, GuildRole dealt, bool isSelected)
    {
        tempRoles[row.Member.UserData.Uid!] = dealt;
        SelectableUsers = [.. SelectableUsers.Select(x => x == row ? new(row.Member, dealt, isSelected) : x)];
    }

    private HouseRoleManagementMemberViewModel Describe(HouseMemberViewModel member, GuildRole held) => new(member, held, held == Role);
}

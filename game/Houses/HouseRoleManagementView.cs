using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One place in a house's order: somebody holds it, or it is free.</summary>
public sealed record HouseRoleViewModel(GuildRole GuildRole, HouseMemberViewModel? Member, bool CanEdit)
{
    public string RoleKey => HouseMemberViewModel.RoleKeyOf(GuildRole);
    public string AboutKey => RoleKey + "Text";
    public string Name => Member?.Name ?? "";
    public string IconAddress => Member?.IconAddress ?? "";
    public long TotalPower => Member?.TotalPower ?? 0;
    public bool IsTaken => Member is not null;
    public bool CanRemove => CanEdit && IsTaken;
    public bool CanAdd => CanEdit && !IsTaken;
}

/// <summary>Who does what in the house. Nothing counts before it is saved.</summary>
public sealed partial class HouseRoleManagementViewModel(
    NetworkService network, PlayerProfile player, HouseMembership membership, IPopupFactory popups, HouseService houses)
    : VisualViewModelBase
{
    private readonly Dictionary<string, GuildRole> tempRoles = [];
    private List<HouseMemberViewModel>? allUsers;

    /// <summary>The places with a limit, and a free one for those without.</summary>
    [ObservableProperty] private List<HouseRoleViewModel> places = [];
    [ObservableProperty] private bool canSave;

    public bool CanEdit => membership.Role?.CanUpdateChainOfCommand() == true;
    private bool HasChanged => membership.Guild?.Members?.Any(x => tempRoles.TryGetValue(x.Key, out var role) && role != x.Value.Role) == true;

    public async Task InitRolesAsync()
    {
        if (membership.Guild is not { Members: { } members } house)
            return;
        foreach (var (uid, member) in members)
            tempRoles[uid] = member.Role;
        var reply = await network.Do(new UserDataRequest { IDs = [.. members.Keys], IncludeTotalPowers = true }).FetchAsync<UserDataResponse>();
        if (reply is not { IsErroredOrMaintenance: false })
            return;
        allUsers = HouseMemberViewModel.ListOf(reply, house, houses.Now);
        Draw();
    }

    /// <returns>Whether nothing is lost, or the player wants it so.</returns>
    public Task<bool> MayDiscardAsync() => HasChanged ? popups.ShowConfirmationPopupOnTopForKeyAsync("HouseRolesDiscard", "HouseRolesDiscardConfirm", "HouseRolesDiscardCancel") : Task.FromResult(true);

    public GuildRole RoleForUser(string uid) => tempRoles.GetValueOrDefault(uid, GuildRole.Knight);

    /// <summary>Whoever is chosen leaves the old place; in a place for one, so does whoever had it.</summary>
    [RelayCommand]
    private void AddUser(HouseRoleViewModel place)
    {
        if (allUsers is null || !place.CanAdd)
            return;
        List<HouseMemberViewModel> candidates = [.. allUsers.Select(x => x.With(RoleForUser(x.UserData.Uid!))).Where(x => x.Role != place.GuildRole)];
        popups.ShowPopupOnTopAsync<HouseRoleUserSelectView>(place.GuildRole, candidates, (Action<HouseMemberViewModel>)(x => Assign(x, place.GuildRole))).Forget();
    }

    [RelayCommand]
    private void RemoveUser(HouseRoleViewModel place)
    {
        if (place is { CanRemove: true, Member: { } member })
            Assign(member, GuildRole.Knight);
    }

    public void Assign(HouseMemberViewModel member, GuildRole role)
    {
        tempRoles[member.UserData.Uid!] = role;
        Draw();
    }

    /// <returns>Whether the screen may close. What was refused can be dealt anew.</returns>
    public async Task<bool> SaveRolesAsync()
    {
        if (!CanEdit)
            return true;
        if (!CanSave || player.Uid is not { } uid)
            return false;
        if (RoleForUser(uid) != GuildRole.GrandMaster && !await popups.ShowConfirmationPopupOnTopForKeyAsync("GuildRemoveSelfLeader", "GuildRemoveSelfLeaderConfirm"))
            return false;
        return await houses.CommandAsync(new() { GuildUpdateSettings = new() { ChainOfCommand = tempRoles } }) is not null;
    }

    private void Draw()
    {
        var holders = allUsers!.ToLookup(x => RoleForUser(x.UserData.Uid!));
        var all = new List<HouseRoleViewModel>();
        foreach (var role in Enum.GetValues<GuildRole>().Where(static x => x < GuildRole.Knight))
        {
            var taken = holders[role].ToArray();
            all.AddRange(taken.Select(x => new HouseRoleViewModel(role, x, CanEdit)));
            if (taken.Length < role.MaxOfRole() || role.MaxOfRole() < 0 && CanEdit)
                all.Add(new(role, null, CanEdit));
        }
        Places = all;
        CanSave = holders[GuildRole.GrandMaster].Count() == 1 && holders.All(static x => x.Key.MaxOfRole() < 0 || x.Count() <= x.Key.MaxOfRole());
    }
}

public sealed class HouseRoleManagementView : UICanvasComponentView<HouseRoleManagementViewModel>, IHouseRoom, IVisualCanvasBackButtonOverride
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitRolesAsync().Forget();

    [Wired]
    public async Task DoSave()
    {
        if (await ViewModel.SaveRolesAsync())
            await popups.CloseThisPopupAsync(this);
    }

    public void GoBack() => LeaveAsync().Forget();

    private async Task LeaveAsync()
    {
        if (await ViewModel.MayDiscardAsync())
            await popups.CloseThisPopupAsync(this);
    }
}

/// <summary>Who takes the place.</summary>
public sealed partial class HouseRoleUserSelectViewModel : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RoleKey))] private GuildRole role;
    [ObservableProperty] private List<HouseMemberViewModel> selectableUsers = [];

    public string RoleKey => HouseMemberViewModel.RoleKeyOf(Role);
    public Action<HouseMemberViewModel>? Selected { get; set; }
}

/// <remarks>User objects: the role, those who may take it, what to do with whoever is chosen.</remarks>
public sealed class HouseRoleUserSelectView : UICanvasComponentView<HouseRoleUserSelectViewModel>, IHouseRoom
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Role = GetUserObjectOrDefault<GuildRole>(userObjects, 0);
        ViewModel.SelectableUsers = GetUserObjectOrDefault<List<HouseMemberViewModel>>(userObjects, 1) ?? [];
        ViewModel.Selected = GetUserObjectOrDefault<Action<HouseMemberViewModel>>(userObjects, 2);
    }

    [Wired]
    public async Task Choose(int index)
    {
        ViewModel.Selected?.Invoke(ViewModel.SelectableUsers[index]);
        await popups.CloseThisPopupAsync(this);
    }
}

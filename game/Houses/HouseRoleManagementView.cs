using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A role's place, held by a member or free.</summary>
public sealed record HouseRoleViewModel(GuildRole GuildRole, HouseMemberViewModel? Member, bool CanEdit)
{
    public string RoleKey => HouseMemberViewModel.RoleKeyOf(GuildRole);
    public string AboutKey => RoleKey + "Text";
    public string Name => Member?.Name ?? "";
    public string IconAddress => Member?.IconAddress ?? "";
    public long TotalPower => Member?.TotalPower ?? 0;
    public bool IsTaken => Member is not null;
    public bool CanRemove => CanEdit && IsTaken && GuildRole != GuildRole.Knight;
    public bool CanAdd => CanEdit && !IsTaken;
}

public sealed class HouseRoleManagementView : UICanvasComponentView<HouseRoleManagementViewModel>, IHouseRoom, IVisualCanvasBackButtonOverride
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Changes are saved, or left by the screen's own button.</summary>
    public override bool PreventGlobalBackInput() => ViewModel.CanEdit;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitRolesAsync().Forget();

    protected override void OnViewReturn() => ViewModel.Draw();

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

/// <param name="IsEditingRole">Whether the member holds the role that is being assigned.</param>
public sealed record HouseRoleManagementMemberViewModel(HouseMemberViewModel Member, GuildRole TemporaryRole, bool IsEditingRole)
{
    public string Name => Member.Name;
    public string IconAddress => Member.IconAddress;
    public long TotalPower => Member.TotalPower;
    public string RoleKey => HouseMemberViewModel.RoleKeyOf(TemporaryRole);
}

/// <remarks>User objects: the role, the pending roles by user id, the members.</remarks>
public sealed class HouseRoleUserSelectView : UICanvasComponentView<HouseRoleUserSelectViewModel>, IHouseRoom
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<GuildRole>(userObjects, 0), GetUserObjectOrDefault<Dictionary<string, GuildRole>>(userObjects, 1) ?? [],
        GetUserObjectOrDefault<List<HouseMemberViewModel>>(userObjects, 2) ?? []);
}

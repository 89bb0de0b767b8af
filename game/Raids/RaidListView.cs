using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A raid room in the list.</summary>
/// <param name="users">The members.</param>
/// <param name="powers">Their total powers, in the same order.</param>
public sealed class RaidClientViewModel(RaidClient room, List<UserDataIncidental> users, List<long> powers, bool mayRaid)
{
    public RaidClient RaidClient { get; } = room;
    public List<UserDataIncidental> RaidUsers { get; } = users;
    public List<long> RaidPowers { get; } = powers;
    public string CreatorName => RaidUsers.Find(x => x.Uid == RaidClient.Creator)?.CustomName ?? "";
    public bool RaidFull => RaidClient.UserMobs?.Count >= Constants.RAID_SEATS;
    public bool RaidOpen => mayRaid && !RaidFull;
    public long RaidTotalPower => RaidPowers.Sum();
    public int MemberCount => RaidClient.UserMobs?.Count ?? 0;
    public bool HasPassword => RaidClient.HasPassword;
    public string Icon0 => IconOf(0);
    public string Icon1 => IconOf(1);
    public string Icon2 => IconOf(2);
    public long Power0 => RaidPowers.ElementAtOrDefault(0);
    public long Power1 => RaidPowers.ElementAtOrDefault(1);
    public long Power2 => RaidPowers.ElementAtOrDefault(2);
    public bool Has1 => RaidUsers.Count > 1;
    public bool Has2 => RaidUsers.Count > 2;

    private string IconOf(int index) => RaidUsers.ElementAtOrDefault(index) is { } user ? user.IconAddress : "";
}

/// <remarks>User objects: the rooms, their raid category, the end of the hour, when the rooms were fetched.</remarks>
public sealed class RaidListView : UICanvasComponentView<RaidListViewModel>
{
    [Authored] private TextField minPower = null!;
    [Authored] private TextField passwordCreate = null!;
    [Authored] private TextField passwordJoin = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.PropertyChanged += (_, e) =>
        {
            if (e.PropertyName == nameof(ViewModel.AsksPassword) && ViewModel.AsksPassword)
                passwordJoin.Focus();
        };
        CloseUnlessAsync(ViewModel.InitializeAsync(
            GetUserObjectOrDefault<List<RaidClient>>(userObjects, 0), GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 1)!,
            GetUserObjectOrDefault<long>(userObjects, 2), GetUserObjectOrDefault<long>(userObjects, 3))).Forget();
    }

    protected override void OnViewReturn() => DoRefresh();

    [Wired]
    public void DoRefresh() => CloseUnlessAsync(ViewModel.RefreshAsync()).Forget();

    [Wired]
    public async Task OnRaidTimeEnded()
    {
        if (await ViewModel.EndAsync())
            await popups.CloseThisPopupAsync(this);
    }

    [Wired]
    public async Task DoCreateRaid() => await ViewModel.CreateRaidAsync(TextValidation.ReadCode(minPower.Text), TextValidation.ReadCode(passwordCreate.Text));

    [Wired]
    public async Task DoPasswordInput()
    {
        await ViewModel.EnterPasswordAsync(TextValidation.ReadCode(passwordJoin.Text));
        passwordJoin.Text = "";
    }

    [Wired]
    public void DoCancelPassword() => ViewModel.ForgetLocked();

    private async Task CloseUnlessAsync(Task<bool> hasRooms)
    {
        if (!await hasRooms)
            await popups.CloseThisPopupAsync(this);
    }
}

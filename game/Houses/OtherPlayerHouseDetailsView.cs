using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house seen from outside.</summary>
public sealed partial class OtherPlayerHouseDetailsViewModel(
    NetworkService network, PlayerProfile player, HouseMembership house, IPopupFactory popups, HouseService houses, ChatService chat)
    : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(Name), nameof(CurrentIntro), nameof(GuildMaxMembers),
        nameof(MemberCount), nameof(CrestAddress), nameof(Crest), nameof(GuildLevel))]
    [NotifyPropertyChangedFor(nameof(CurrentMinPower), nameof(HasMinPower), nameof(CanApply), nameof(CanJoin))]
    private GuildIncidental? guild;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanApply), nameof(CanJoin))] private List<HouseMemberViewModel> members = [];

    public string Name => Guild?.Name ?? "";
    public string CrestAddress => Guild?.IconAddress ?? "";
    public string Crest => Guild?.GetIcon() ?? "";
    public string CurrentIntro => Guild?.Intro ?? "";
    public int MemberCount => Guild?.MemberCount ?? 0;
    public int GuildMaxMembers => Guild?.GuildMaxMembers ?? 0;
    public int GuildLevel => Tables.GuildLevel(Guild?.Xp ?? 0);
    public long CurrentMinPower => Guild?.TotalPowerMin ?? 0;
    public bool HasMinPower => CurrentMinPower > 0;
    public bool CanApply => IsOpenToMe && Guild!.GuildType == GuildType.Closed && !houses.Knocked.Contains(Guild.Gid!);
    public bool CanJoin => IsOpenToMe && Guild!.GuildType == GuildType.Open;

    /// <summary>For players of this shard who live nowhere.</summary>
    private bool IsOpenToMe => Guild is not null && house.Guild is null && Members.FirstOrDefault()?.UserData.Shard == player.Shard;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        // Whoever is let in somewhere meanwhile can't move in here.
        viewMessenger.Register<OtherPlayerHouseDetailsViewModel, HouseChangedMessage>(this, static (x, _) =>
        {
            x.OnPropertyChanged(nameof(CanApply));
            x.OnPropertyChanged(nameof(CanJoin));
        });
        viewMessenger.Register<OtherPlayerHouseDetailsViewModel, KnocksChangedMessage>(this, static (x, _) => x.OnPropertyChanged(nameof(CanApply)));
    }

    public async Task InitializeAsync(string id)
    {
        var reply = await network.Do(new GuildDataRequest { IDs = [id], IncludeXp = true }).FetchAsync<GuildDataResponse>();
        Guild = reply is { IsErroredOrMaintenance: false } ? reply.Incidentals.Guilds?.Find(x => x.Gid == id) : null;
        if (Guild?.Members is not { } uids)
            return;
        var people = await network.Do(new UserDataRequest { IDs = [.. uids.Keys], IncludeTotalPowers = true }).FetchAsync<UserDataResponse>();
        if (people is { IsErroredOrMaintenance: false })
            Members = [.. HouseMemberViewModel.ListOf(people, Guild, houses.Now).OrderBy(static x => x.Role == GuildRole.GrandMaster ? 0 : 1)];
    }

    [RelayCommand]
    private async Task Apply()
    {
        if (!await houses.KnockAsync(Guild?.Gid))
            return;
        OnPropertyChanged(nameof(CanApply));
        await popups.ShowWarningPopupOnTopForKeyAsync("GuildApplySuccess");
    }

    [RelayCommand]
    private async Task Join()
    {
        if (await houses.CommandAsync(new() { GuildJoin = Guild?.Gid }) is null)
            return;
        chat.NotifyGuildJoined(tokenRefresh: false).Forget();
        await popups.ChangeToPopupAsync<HouseView>();
    }
}

/// <remarks>User object: the house's id.</remarks>
public sealed class OtherPlayerHouseDetailsView : UICanvasComponentView<OtherPlayerHouseDetailsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeAsync(GetUserObjectOrDefault<string>(userObjects, 0) ?? "").Forget();
}

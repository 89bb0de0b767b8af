using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One house of a group in the war between servers.</summary>
/// <param name="Rank">Among all houses of the cluster when the groups were drawn.</param>
public sealed record WarBanner(string Name, string Server, string Icon, int Place, int Rank, string Points, bool IsOwn)
{
    /// <summary>A place for which there was no house.</summary>
    public static WarBanner Free(int place) => new("", "", "", place, 0, "", IsOwn: false);

    public string? IconAddress => Icon.Length > 0 ? $"GuildIcon_{Icon}" : null;
}

/// <summary>Four houses of several servers, who share a map. Those in front come first.</summary>
/// <param name="IsHere">The player looks at this very war.</param>
public sealed record WarGroup(string Instance, List<WarBanner> Houses, long Ends, bool IsHere)
{
    public string LeagueKey => WarConstants.LeagueNameKeyFromInstance(Instance);
    public string Letter => WarConstants.LeagueGroupIDFromInstance(Instance);
    public string BadgeAddress => WarConstants.LeagueIndexFromInstance(Instance) switch { 1 => "ArenaBadge6", 2 => "ArenaBadge3", _ => "ArenaBadge2" };
    public string Leader => $"{Houses[0].Name} [{Houses[0].Server}]";
    public string Points => Houses[0].Points;
    public bool IsOwn => Houses.Exists(static x => x.IsOwn);
}

/// <summary>Screens that show all groups, and lead to the war of each.</summary>
public abstract partial class WarGroupsViewModel(
    WarService warService, PlayerProfile player, HouseMembership membership, ShardService shards, PopupNavigation navigation)
    : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasGroups), nameof(IsAsking))] private List<WarGroup> groups = [];

    /// <summary>There is no answer yet.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsAsking))] private bool isLoading = true;

    public bool HasGroups => Groups.Count > 0;
    public bool IsAsking => IsLoading && !HasGroups;

    protected WarService Wars => warService;
    protected PlayerProfile Player => player;
    protected HouseMembership House => membership;
    protected ShardService Shards => shards;
    protected PopupNavigation Navigation => navigation;

    /// <summary>Without those that wait for their war to begin.</summary>
    /// <param name="here">The war from which the player comes, if from one.</param>
    protected async Task FetchGroupsAsync(ClusterWarList list, string? here)
    {
        string[] places = [.. list.MemberData!.Keys.OrderBy(WarConstants.LeagueIndexFromInstance).ThenBy(WarConstants.LeagueNumberFromInstance)];
        // Each group stands there as soon as it answers.
        await Task.WhenAll(places.OrderByDescending(x => list.MemberData[x].Exists(house => house.Gid == membership.Gid)).Select(async place =>
        {
            if (await FetchGroupAsync(list, place, here) is { } group)
                Show([.. Groups.Where(x => x.Instance != place && places.Contains(x.Instance)).Append(group).OrderBy(x => Array.IndexOf(places, x.Instance))]);
        }));
    }

    public virtual void Show(List<WarGroup> all) => Groups = all;

    protected async Task<WarGroup?> FetchGroupAsync(ClusterWarList list, string instance, string? here)
    {
        if (await warService.GetWarCacheAsync(instance, ResponseHandling.None) is not var (cached, cosmetics) || list.MemberData![instance] is not { Count: > 0 } group)
            return null;
        var scores = cached.FinalStanding ?? cached.Scores ?? [];
        var members = group.Select(x => (Member: x, Score: scores.Find(score => score.Gid == x.Gid)?.Score ?? 0, House: cosmetics.Guilds?.GetValueOrDefault(x.Gid)));
        return new(instance, [.. members.OrderByDescending(static x => x.Score).ThenBy(static x => x.Member.Rank).Select((x, place) => new WarBanner(
            x.House?.Name ?? "", shards.ShardName(x.Member.Shard), x.House?.Icon ?? Constants.GUILD_DEFAULT_ICON, place + 1, x.Member.Rank,
            x.Score.ToString("N0", CultureInfo.InvariantCulture), x.Member.Gid == membership.Gid))], cached.WarEndUTC, instance == here);
    }

    /// <summary>Also from above another war, which closes.</summary>
    [RelayCommand]
    private async Task GotoWar(string instance)
    {
        if (navigation.TryPeekHistory(out var here) && here.Route.ViewType != typeof(WarEntryView))
            await navigation.NavigateAsync("WarEntry");
        await WarView.NavigateAsync(navigation, new(instance));
    }
}

/// <summary>The war between servers, group by group, and above them the own house.</summary>
public sealed partial class ClusterWarRankingsViewModel(WarService warService, PlayerProfile player, HouseMembership house, ShardService shards, PopupNavigation navigation)
    : WarGroupsViewModel(warService, player, house, shards, navigation)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDisplayMapEndUtx))] private long mapEndUtx;
    [ObservableProperty] private string playerGuildPowerRankText = "";

    /// <summary>That of the own house; nothing for one that was left out.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsInGroup))] private WarGroup? ownGroup;

    public bool CanDisplayMapEndUtx => MapEndUtx > 0;
    public bool IsInGroup => OwnGroup is not null;
    public bool IsEmpty => !IsLoading && !HasGroups;
    public long NextRefresh => Wars.ClusterNextRefreshUtx;
    public string GuildName => House.Guild?.Name ?? "";
    public string GuildIcon => $"GuildIcon_{House.Guild?.GetIcon() ?? Constants.GUILD_DEFAULT_ICON}";

    /// <param name="here">The war from which the player comes, if from one.</param>
    public async Task FetchAsync(string? here)
    {
        try
        {
            var list = (await Wars.GetClusterWarListAsync())?.ClusterWars;
            PlayerGuildPowerRankText = WarBracketViewModel.TextOfRank(WarService.ClusterRankOf(list, House.Gid));
            if (list is { MemberData: not null })
                await FetchGroupsAsync(list, here);
        }
        finally
        {
            IsLoading = false;
            Show(Groups);
        }
    }

    public override void Show(List<WarGroup> all)
    {
        Groups = all;
        OwnGroup = all.Find(static x => x.IsOwn);
        MapEndUtx = all.Select(static x => x.Ends).DefaultIfEmpty().Max();
        OnPropertyChanged(nameof(IsEmpty));
    }
}

/// <remarks>User objects: a <see cref="WarArgs"/> with the war that the player looks at, if there is one.</remarks>
public sealed class ClusterWarRankingsView : UICanvasComponentView<ClusterWarRankingsViewModel>
{
    [Authored] private ScrollViewBase groups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => StartAsync(GetUserObjectOrDefault<WarArgs>(userObjects, 0)?.Instance).Forget();

    /// <summary>Begins at the group from which one comes, or at the own.</summary>
    private async Task StartAsync(string? here)
    {
        await ViewModel.FetchAsync(here);
        await Wait.Frames(2);
        var all = ViewModel.Groups;
        var place = all.FindIndex(static x => x.IsHere) is >= 0 and var shown ? shown : all.FindIndex(static x => x.IsOwn);
        var hidden = IsDestroyed ? 0 : groups.ContentBounds.Height - groups.ViewBounds.Height;
        if (place > 0 && hidden > 0)
            groups.verticalNormalizedPosition = 1 - Math.Min(1, groups.ContentBounds.Height * place / all.Count / hidden);
    }
}

[DefaultListElement(typeof(WarGroupElement))]
public sealed class WarGroupContentProvider : ListModelContentProvider<WarGroup>;

public sealed class WarGroupElement : CommandListElement<WarGroup>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_WatchCommand = new("GotoWarCommand, Source: Parents");

    [Wired]
    public void Watch() => Run(m_WatchCommand, Item!.Instance);
}

[DefaultListElement(typeof(WarBannerElement))]
public sealed class WarBannerContentProvider : ListModelContentProvider<WarBanner>;

public sealed class WarBannerElement : ListElementT<WarBanner>
{
    /// <summary>Takes the house's colour.</summary>
    [Authored(Optional = true)] private Image? cloth;

    protected override void HandleAfterItemChanged(WarBanner? old, WarBanner? value)
    {
        if (cloth is not null && value is not null)
            cloth.Color = Host.Part<Theme>().ColorOf(value.Icon.Length > 0 ? "of" + value.Icon : "night500");
    }
}

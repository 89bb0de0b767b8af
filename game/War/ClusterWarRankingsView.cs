using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One house of a group in the war between servers.</summary>
/// <param name="Rank">Among all houses of the cluster when the groups were drawn.</param>
/// <param name="IsAwaited">Who it is is still being asked.</param>
public sealed record WarBanner(string Name, string Server, string Icon, int Place, int Rank, string Points, bool IsOwn, bool IsAwaited = false)
{
    public bool IsFree => Icon.Length == 0 && !IsAwaited;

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
    public bool IsOwn => Houses.Exists(static x => x.IsOwn);
}

/// <summary>Screens about the groups of the war between servers, which lead to the war of each.</summary>
public abstract partial class WarGroupsViewModel(
    WarService warService, PlayerProfile player, HouseMembership membership, ShardService shards, PopupNavigation navigation)
    : VisualViewModelBase
{
    /// <summary>There is no answer yet.</summary>
    [ObservableProperty] private bool isLoading = true;

    /// <summary>Shortly after the start of a world, houses elsewhere are still moving in, and nobody is drawn.</summary>
    public abstract bool HasGroups { get; }

    protected WarService Wars => warService;
    protected PlayerProfile Player => player;
    protected HouseMembership House => membership;
    protected ShardService Shards => shards;
    protected PopupNavigation Navigation => navigation;

    /// <returns>Nothing where a war has no answer yet.</returns>
    /// <param name="here">The war from which the player comes, if from one.</param>
    protected async Task<WarGroup?> FetchGroupAsync(ClusterWarList list, string instance, string? here)
    {
        var group = list.MemberData![instance];
        if (await warService.GetWarCacheAsync(instance, ResponseHandling.None) is not var (cached, cosmetics))
            return null;
        var scores = cached.FinalStanding ?? cached.Scores ?? [];
        var members = group.Select(x => (Member: x, Score: scores.Find(score => score.Gid == x.Gid)?.Score ?? 0, House: cosmetics.Guilds?.GetValueOrDefault(x.Gid)));
        var houses = members.OrderByDescending(static x => x.Score).ThenBy(static x => x.Member.Rank).Select((x, place) => new WarBanner(
            x.House?.Name ?? "", shards.ShardName(x.Member.Shard), x.House?.Icon ?? Constants.GUILD_DEFAULT_ICON, place + 1, x.Member.Rank,
            x.Score.ToString("N0", CultureInfo.InvariantCulture), x.Member.Gid == membership.Gid)).ToList();
        return new(instance, [.. houses, .. Enumerable.Range(houses.Count + 1, Math.Max(0, WarConstants.GUILDS_PER_CLUSTER_WAR - houses.Count)).Select(WarBanner.Free)], cached.WarEndUTC, instance == here);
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
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasGroups), nameof(OwnGroup), nameof(IsInGroup), nameof(IsEmpty))] private List<WarGroup> groups = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDisplayMapEndUtx))] private long mapEndUtx;
    [ObservableProperty] private string playerGuildPowerRankText = "";

    public override bool HasGroups => Groups.Count > 0;
    public bool CanDisplayMapEndUtx => MapEndUtx > 0;

    /// <summary>That of the own house; nothing for one that was left out.</summary>
    public WarGroup? OwnGroup => Groups.Find(static x => x.IsOwn);
    public bool IsInGroup => OwnGroup is not null;
    public bool IsEmpty => !IsLoading && !HasGroups;
    public long NextRefresh => Wars.ClusterNextRefreshUtx;
    public string GuildName => House.Guild?.Name ?? "";
    public string GuildIcon => $"GuildIcon_{House.Guild?.GetIcon() ?? Constants.GUILD_DEFAULT_ICON}";

    /// <summary>All groups stand there at once; who is in them comes as soon as each war answers, the own one first.</summary>
    /// <param name="here">The war from which the player comes, if from one.</param>
    public async Task FetchAsync(string? here)
    {
        var list = (await Wars.GetClusterWarListAsync())?.ClusterWars;
        PlayerGuildPowerRankText = WarBracketViewModel.TextOfRank(WarService.ClusterRankOf(list, House.Gid));
        if (list?.MemberData is { } members && members.Values.Any(static x => x.Count > 0))
        {
            Groups = [.. members.Keys.OrderBy(WarConstants.LeagueIndexFromInstance).ThenBy(WarConstants.LeagueNumberFromInstance).Select(x => new WarGroup(x, AwaitHouses(members[x]), 0, x == here))];
            Task.WhenAll(Groups.OrderByDescending(static x => x.IsOwn).Select(x => FillAsync(list, x.Instance, here))).Forget();
        }
        IsLoading = false;
        OnPropertyChanged(nameof(IsEmpty));
    }

    public void Show(List<WarGroup> all)
    {
        Groups = all;
        MapEndUtx = all.Select(static x => x.Ends).Where(x => x > Wars.Now).DefaultIfEmpty().Max();
    }

    private async Task FillAsync(ClusterWarList list, string instance, string? here)
    {
        if (await FetchGroupAsync(list, instance, here) is { } group)
            Show([.. Groups.Select(x => x.Instance == instance ? group : x)]);
    }

    private List<WarBanner> AwaitHouses(List<ClusterWarMemberData> members) =>
        [.. Enumerable.Range(1, WarConstants.GUILDS_PER_CLUSTER_WAR).Select(x => x > members.Count ? WarBanner.Free(x) : WarBanner.Free(x) with { IsAwaited = true, IsOwn = members[x - 1].Gid == House.Gid })];
}

/// <remarks>User objects: a <see cref="WarArgs"/> with the war that the player looks at, if there is one.</remarks>
public sealed class ClusterWarRankingsView : UICanvasComponentView<ClusterWarRankingsViewModel>
{
    [Authored] private ScrollViewBase groups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => StartAsync(GetUserObjectOrDefault<WarArgs>(userObjects, 0)?.Instance).Forget();

    /// <summary>Maps that are closed don't close any more.</summary>
    [Wired]
    public void HideEnd() => ViewModel.MapEndUtx = 0;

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

[DefaultListElement(typeof(ClusterWarRankingLeagueGroupElement))]
public sealed class ClusterWarRankingsContentProvider : ListModelContentProvider<WarGroup>;

public sealed class ClusterWarRankingLeagueGroupElement : CommandListElement<WarGroup>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_GotoWarCommand = new("GotoWarCommand, Source: Parents");

    [Wired]
    public void GotoMap() => Run(m_GotoWarCommand, Item!.Instance);
}

[DefaultListElement(typeof(WarBannerElement))]
public sealed class WarBannerContentProvider : ListModelContentProvider<WarBanner>;

public sealed class WarBannerElement : ListElementT<WarBanner>
{
    private const float SecondsOfFade = 0.25f;
    private const float PulsesPerSecond = 0.2f;
    private const float SecondsBetweenRows = 0.3f;

    /// <summary>Takes the house's colour.</summary>
    [Authored(Optional = true)] private Image? cloth;

    /// <summary>What is shown of a house, and what pulses until it is known.</summary>
    [Authored(Optional = true)] private CanvasGroup? content;
    [Authored(Optional = true)] private CanvasGroup? awaited;

    protected override void HandleAfterItemChanged(WarBanner? old, WarBanner? value)
    {
        if (value is null)
            return;
        if (cloth is not null)
            cloth.Color = Host.Part<Theme>().ColorOf(value.Icon.Length > 0 ? "of" + value.Icon : "night500");
    }

    protected override void OnUpdate()
    {
        if (Item is not { } house || content is null || awaited is null)
            return;
        var step = Host.Time.Delta / SecondsOfFade;
        if (house.IsAwaited)
            (content.Alpha, awaited.Alpha) = (0, Maths.Easing.PunchSine01((float)(PulsesPerSecond * (Host.Time.Seconds - SecondsBetweenRows * Index))));
        else if (awaited.Alpha > 0)
            awaited.Alpha = Math.Max(0, awaited.Alpha - step);
        else
            content.Alpha = Math.Min(1, content.Alpha + step);
    }
}

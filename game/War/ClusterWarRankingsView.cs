using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One house of a group in the war between servers.</summary>
public sealed record WarBanner(string Name, string Server, string Icon, int Place, string Points, bool IsOwn)
{
    public string IconAddress => $"GuildIcon_{Icon}";
}

/// <summary>Four houses of several servers, who share a map. Those in front come first.</summary>
public sealed record WarGroup(string Instance, List<WarBanner> Houses, long Ends)
{
    public string LeagueKey => WarConstants.LeagueNameKeyFromInstance(Instance);
    public string Letter => WarConstants.LeagueGroupIDFromInstance(Instance);
    public string Leader => Houses[0].Name;
    public string Points => Houses[0].Points;
    public bool IsOwn => Houses.Exists(static x => x.IsOwn);
}

/// <summary>Screens that show all groups, and lead to the war of each.</summary>
public abstract partial class WarGroupsViewModel(WarService warService, PlayerDataService playerData, ShardService shards, PopupNavigation navigation) : VisualViewModelBase
{
    [ObservableProperty] private List<WarGroup> groups = [];

    protected WarService Wars => warService;
    protected PlayerDataService Player => playerData;
    protected ShardService Shards => shards;
    protected PopupNavigation Navigation => navigation;

    /// <summary>Without those that wait for their war to begin.</summary>
    protected async Task FetchGroupsAsync(ClusterWarList list)
    {
        var all = await Task.WhenAll(list.MemberData!.Keys.OrderBy(WarConstants.LeagueIndexFromInstance).ThenBy(WarConstants.LeagueNumberFromInstance).Select(x => FetchGroupAsync(list, x)));
        Groups = [.. all.OfType<WarGroup>()];
    }

    private async Task<WarGroup?> FetchGroupAsync(ClusterWarList list, string instance)
    {
        if (await warService.GetWarCacheAsync(instance, ResponseHandling.None) is not var (cached, cosmetics))
            return null;
        var scores = cached.FinalStanding ?? cached.Scores ?? [];
        var members = list.MemberData![instance].Select(x => (Member: x, Score: scores.Find(score => score.Gid == x.Gid)?.Score ?? 0, House: cosmetics.Guilds?.GetValueOrDefault(x.Gid)));
        return new(instance, [.. members.OrderByDescending(static x => x.Score).ThenBy(static x => x.Member.Rank).Select((x, place) => new WarBanner(
            x.House?.Name ?? "", shards.ShardName(x.Member.Shard), x.House?.Icon ?? Constants.GUILD_DEFAULT_ICON, place + 1, x.Score.ToString("N0", CultureInfo.InvariantCulture), x.Member.Gid == playerData.Gid))], cached.WarEndUTC);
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

/// <summary>The war between servers, group by group.</summary>
public sealed partial class ClusterWarRankingsViewModel(WarService warService, PlayerDataService playerData, ShardService shards, PopupNavigation navigation)
    : WarGroupsViewModel(warService, playerData, shards, navigation)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDisplayMapEndUtx))] private long mapEndUtx;
    [ObservableProperty] private bool isEmpty;

    public bool CanDisplayMapEndUtx => MapEndUtx > 0;

    public async Task FetchAsync()
    {
        if ((await Wars.GetClusterWarListAsync())?.ClusterWars is { MemberData: not null } list)
            await FetchGroupsAsync(list);
        IsEmpty = Groups.Count == 0;
        MapEndUtx = Groups.Select(static x => x.Ends).DefaultIfEmpty().Max();
    }
}

public sealed class ClusterWarRankingsView : UICanvasComponentView<ClusterWarRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.FetchAsync().Forget();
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
            cloth.Color = Host.Part<Theme>().ColorOf("of" + value.Icon);
    }
}

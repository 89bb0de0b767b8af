using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house in a group of the war between servers.</summary>
/// <param name="Rank">The house's rank in the cluster when the groups were drawn.</param>
/// <param name="IsAwaited">The house's data is still being fetched.</param>
public sealed record WarBanner(string Name, string Server, string Icon, int Place, int Rank, string Points, bool IsOwn, bool IsAwaited = false)
{
    public bool IsFree => Icon.Length == 0 && !IsAwaited;

    /// <summary>An empty place in a group, or that of a house of which nothing is known.</summary>
    public static WarBanner Free(int place, int rank = int.MaxValue) => new("", "", "", place, rank, "", IsOwn: false);

    public string? IconAddress => Icon.Length > 0 ? ModelIconExtensions.GuildIconAddress(Icon) : null;
}

/// <summary>Up to four houses of several servers that fight on one map, the best first.</summary>
/// <param name="IsHere">The player came here from this group's war.</param>
public sealed record WarGroup(string Instance, List<WarBanner> Houses, long Ends, bool IsHere)
{
    public string LeagueKey => WarConstants.LeagueNameKeyFromInstance(Instance);
    public string Letter => WarConstants.LeagueGroupIDFromInstance(Instance);
    public string BadgeAddress => WarConstants.LeagueIndexFromInstance(Instance) switch { 1 => "ArenaBadge6", 2 => "ArenaBadge3", _ => "ArenaBadge2" };
    public bool IsOwn => Houses.Exists(static x => x.IsOwn);
}

/// <remarks>User objects: a <see cref="WarArgs"/> with the war that the player looks at, if there is one.</remarks>
public sealed class ClusterWarRankingsView : UICanvasComponentView<ClusterWarRankingsViewModel>
{
    [Authored] private ScrollViewBase groups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => StartAsync(GetUserObjectOrDefault<WarArgs>(userObjects, 0)?.Instance).Forget();

    /// <summary>Hides the countdown once the maps have closed.</summary>
    [Wired]
    public void HideEnd() => ViewModel.MapEndUtx = 0;

    /// <summary>Scrolls to the war from which the player came, or else to the player's own group.</summary>
    private async Task StartAsync(string? here)
    {
        await ViewModel.FetchAsync(here);
        ViewModel.FollowDrawsAsync(() => ViewModel.FetchAgainAsync(here), DestroyToken).Forget();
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

using Brindle;

namespace Nightlore;

/// <summary>Shows new banners, seasons and cluster wars, each once and one after the other, and remembers them in the save.</summary>
public sealed class ScheduleAdPopupsService(
    PlayerProfile player, PlayerSave playerSave, TimeService time, IPopupFactory popups, IInputService input, ClusterService clusters)
{
    public bool IsAnythingDue(IReadOnlyList<BannerDetails>? banners, IReadOnlyList<MainStoryEventFamilyDetails>? seasons) =>
        banners?.Any(IsDue) == true || seasons?.Any(IsDue) == true;

    public async Task StartShowCasePopupAsync(IReadOnlyList<BannerDetails>? banners)
    {
        foreach (var banner in banners ?? [])
        {
            if (!IsDue(banner))
                continue;
            await ShowAsync<ShowCaseView>(banner);
            await SaveAsync(save =>
            {
                var seen = save.SummonSeenStopUTX ??= [];
                foreach (var over in seen.Where(x => x.Value > 0 && x.Value < time.NowUTX).Select(static x => x.Key).ToArray())
                    seen.Remove(over);
                seen[banner.Name!] = banner.Stop;
            });
        }
    }

    public async Task StartStoryShowCasePopupAsync(IReadOnlyList<MainStoryEventFamilyDetails>? seasons)
    {
        foreach (var season in seasons ?? [])
        {
            if (IsDue(season))
            {
                await ShowAsync<StoryShowCaseView>(season);
                await SaveAsync(save => (save.StorySeenStopUTX ??= [])[season.Name] = time.NowUTX);
            }
            else if (string.IsNullOrEmpty(season.ShowcaseTemplate) && playerSave.Data?.StorySeenStopUTX?.ContainsKey(season.Name) == true)
            {
                await SaveAsync(save => save.StorySeenStopUTX!.Remove(season.Name));
            }
        }
    }

    /// <summary>Shows the invitation to a cluster war once for each war.</summary>
    public async Task StartClusterInvitationPopUpAsync()
    {
        if (DueClusterWar is not (> 0 and var war))
            return;
        await ShowAsync<ClusterInvitationView>();
        await SaveAsync(save => (save.ClusterInvitation ??= [])[player.Shard] = war);
    }

    /// <summary>Start of the war; 0 when there is none, or its invitation was shown.</summary>
    private long DueClusterWar
    {
        get
        {
            if (player.Cluster is not { Length: > 0 } cluster)
                return 0;
            var start = clusters.GetClusterConfig(cluster).ClusterWarStart;
            return playerSave.Data?.ClusterInvitation?.GetValueOrDefault(player.Shard) < start ? start : 0;
        }
    }

    private bool IsDue(BannerDetails banner) =>
        !string.IsNullOrEmpty(banner.ShowcaseTemplate) && banner.Name is { } name && playerSave.Data?.SummonSeenStopUTX?.ContainsKey(name) != true;

    private bool IsDue(MainStoryEventFamilyDetails season) =>
        !string.IsNullOrEmpty(season.ShowcaseTemplate) && !season.IsPreview && playerSave.Data?.StorySeenStopUTX?.ContainsKey(season.Name) != true;

    private async Task ShowAsync<T>(params object?[] userObjects)
        where T : class, IVisualComponentCanvasView
    {
        T? view;
        using (input.Block(typeof(T).Name))
            view = await popups.ShowPopupOnTopAsync<T>(userObjects);
        if (view is not null)
            await view.WaitForExitAsync();
    }

    private Task SaveAsync(Action<LocalSaveData> change)
    {
        if (playerSave.Data is not { } save)
            return Task.CompletedTask;
        change(save);
        return playerSave.WriteAsync();
    }
}

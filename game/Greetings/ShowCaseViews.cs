using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ShowCaseViewModel : VisualViewModelBase
{
    [ObservableProperty] private BannerDetails? details;
}

/// <summary>Presents a new invitation, by the template that it names, and leads to it.</summary>
/// <remarks>User objects: the banner.</remarks>
public sealed class ShowCaseView : UICanvasComponentView<ShowCaseViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task OpenSummon()
    {
        var summon = SummonView.ShowAsync(ViewModel.Details, popups);
        // A player who comes back from the invitation needs no second look at the showcase.
        if (RootCanvasGroup is { } content)
            _ = Tween.Alpha(content, 0, 0.5f);
        await summon;
        await popups.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Details = GetUserObjectOrDefault<BannerDetails>(userObjects, 0);
}

public sealed partial class StoryShowCaseViewModel : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ReadKey))] private MainStoryEventFamilyDetails? details;

    /// <summary>Text of the button: it names the first new episode, or the list where none can be read yet.</summary>
    public string ReadKey =>
        EventDetails.ToList(Details, Details?.StoriesWatched, Details?.StoriesUnlocked).Find(static x => x.New)?.ReadKey ?? "StoryShowCaseList";
}

/// <summary>Presents a new season.</summary>
/// <remarks>User objects: the season.</remarks>
public sealed class StoryShowCaseView : UICanvasComponentView<StoryShowCaseViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task Read()
    {
        if (ViewModel.Details is { } season && await popups.ShowPopupOnTopAsync<EpisodeSelectionView>(season) is { } episodes)
            await episodes.WaitForExitAsync();
        await popups.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Details = GetUserObjectOrDefault<MainStoryEventFamilyDetails>(userObjects, 0);
}

public sealed class ClusterInvitationViewModel(ClusterService clusters, PlayerProfile player) : VisualViewModelBase
{
    public ListModel<string> ShardsInCluster { get; } = player.Cluster is { Length: > 0 } cluster ? new(clusters.AllShardsInCluster(cluster)) : [];
}

/// <summary>Announces a cluster war: which schools play against each other.</summary>
public sealed class ClusterInvitationView : UICanvasComponentView<ClusterInvitationViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

public sealed class ShardNameCell : ListElementT<string>;

[DefaultListElement(typeof(ShardNameCell))]
public sealed class ShardNameList : ListModelContentProvider<string>;

internal sealed class GreetingsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Only<ScheduleAdPopupsService>();
}

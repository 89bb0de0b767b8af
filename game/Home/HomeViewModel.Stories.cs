using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>The button that leads to the stories, and when the next season begins.</summary>
public sealed partial class HomeViewModel
{
    /// <summary>The running event.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(StoryButtonNameKey), nameof(StoryButtonImageAddress), nameof(ShowNewEventTag), nameof(ShowNewMainStoryTag))]
    private EventFamilyDetails? details;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(StoryButtonNameKey), nameof(StoryButtonImageAddress), nameof(ShowNewEventTag), nameof(ShowNewMainStoryTag))]
    [NotifyPropertyChangedFor(nameof(NextStoryCountdown), nameof(NextStoryHeaderKey), nameof(HasNextStory))]
    private List<MainStoryEventFamilyDetails>? seasons;

    public string StoryButtonNameKey => Details?.NameKey ?? "";
    public string StoryButtonImageAddress => StoryViewModel.ButtonImageAddressOf(Seasons ?? [], Details);
    public bool ShowNewEventTag => Details is not null;
    public bool ShowNewMainStoryTag => Details is null && Seasons?.Exists(static x => x is { New: true, IsPreview: false }) == true;

    /// <summary>Start of the announced season in Unix seconds; 0 without one.</summary>
    public long NextStoryCountdown => NextSeason?.Start ?? 0;
    public string NextStoryHeaderKey => NextSeason?.HeaderCountdownKey ?? "";
    public bool HasNextStory => NextSeason is not null;

    private MainStoryEventFamilyDetails? NextSeason => Seasons?.FindLast(static x => x.IsPreview);

    public void OpenStoryView() => navigation.Navigate("Story");

    private void UpdateEvents(EventsServiceResponse state)
    {
        OnPropertyChanged(nameof(IsArenaOpen));
        (Details, Seasons) = (state.ActiveEventFamilyDetails, state.Seasons);
    }
}

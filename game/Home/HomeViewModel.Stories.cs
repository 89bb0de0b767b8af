using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>The button that leads on in the story, and when the next one begins.</summary>
public sealed partial class HomeViewModel
{
    private const string Tower = "Tower";

    /// <summary>Above this floor of the tower the next chapter waits; 0 while there is one to read, or none left.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(WaitsForFloor))]
    private long nextChapterFloor;

    private bool hasReadAll;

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

    /// <summary>When the season begins that is announced, in Unix seconds; 0 without one.</summary>
    public long NextStoryCountdown => NextSeason?.Start ?? 0;
    public string NextStoryHeaderKey => NextSeason?.HeaderCountdownKey ?? "";
    public bool HasNextStory => NextSeason is not null;

    public bool WaitsForFloor => NextChapterFloor > 0;

    /// <summary>To the next chapter, or to the floors before it. Who has read them all is led to what is new instead.</summary>
    public void ContinueStory() => navigation.Navigate(
        hasReadAll ? NewsAfterTheSeason(storyChat.GetAllUnlockedChats().Exists(x => storyChat.ChatHasWaitingMessage(x.Name)), Details is not null)
        : WaitsForFloor && popupFactory.TryGetPopupSettingByRoute(Tower, out _) ? Tower
        : "Story");

    /// <summary>Somebody who has written goes before an event, which begins anew every week.</summary>
    public static string NewsAfterTheSeason(bool hasMessage, bool hasEvent) => hasEvent && !hasMessage ? "Event" : "StoryChat";

    /// <summary>Which floor still has to be left behind for an episode; 0 if none.</summary>
    public static int FloorBefore(EventClient? episode, long floor) => episode?.RequiredConquestFloor is > 0 and var required && floor <= required ? required : 0;

    private MainStoryEventFamilyDetails? NextSeason => Seasons?.FindLast(static x => x.IsPreview);

    private void UpdateEvents(EventsServiceResponse state)
    {
        (Details, Seasons) = (state.ActiveEventFamilyDetails, state.Seasons);
        var next = Seasons?.Where(static x => !x.IsPreview)
            .SelectMany(x => x.Events.Where(episode => state.StoriesWatched.GetValueOrDefault(x.Name)?.Contains(episode.Name) != true)).FirstOrDefault();
        hasReadAll = Seasons is { Count: > 0 } && next is null;
        NextChapterFloor = FloorBefore(next, state.ConquestFloor);
    }
}

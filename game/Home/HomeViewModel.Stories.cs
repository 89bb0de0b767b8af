using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>The button that leads on in the story, and when the next one begins.</summary>
public sealed partial class HomeViewModel
{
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

    /// <summary>The button shows where it leads.</summary>
    public string StoryButtonImageAddress => StoryViewModel.ButtonImageAddressOf(Seasons ?? [], hasReadAll ? Details : null);
    public bool ShowNewEventTag => WayOn == "Event";
    public bool ShowNewMainStoryTag => WayOn == "Story" && Seasons is { Count: > 0 };

    /// <summary>When the season begins that is announced, in Unix seconds; 0 without one.</summary>
    public long NextStoryCountdown => NextSeason?.Start ?? 0;
    public string NextStoryHeaderKey => NextSeason?.HeaderCountdownKey ?? "";
    public bool HasNextStory => NextSeason is not null;

    public bool WaitsForFloor => NextChapterFloor > 0;

    private string WayOn => WhereToGoOn(hasReadAll, WaitsForFloor, storyChat.GetAllUnlockedChats().Exists(x => storyChat.ChatHasWaitingMessage(x.Name)), Details is not null);

    public void ContinueStory() => navigation.Navigate(WayOn);

    /// <summary>
    /// The route to the next chapter, or to the floors before it. Who has read them all is led to what is new instead; somebody who has
    /// written goes before an event, which begins anew every week.
    /// </summary>
    public static string WhereToGoOn(bool hasReadAll, bool waitsForFloor, bool hasMessage, bool hasEvent) =>
        !hasReadAll ? waitsForFloor ? "Conquest" : "Story"
        : hasEvent && !hasMessage ? "Event" : "StoryChat";

    /// <summary>Which floor still has to be left behind for an episode; 0 if none.</summary>
    public static int FloorBefore(EventClient? episode, long floor) => episode?.RequiredConquestFloor is > 0 and var required && floor <= required ? required : 0;

    private MainStoryEventFamilyDetails? NextSeason => Seasons?.FindLast(static x => x.IsPreview);

    private void UpdateEvents(EventsServiceResponse state)
    {
        var next = state.Seasons?.Where(static x => !x.IsPreview)
            .SelectMany(x => x.Events.Where(episode => state.StoriesWatched.GetValueOrDefault(x.Name)?.Contains(episode.Name) != true)).FirstOrDefault();
        hasReadAll = state.Seasons is { Count: > 0 } && next is null;
        NextChapterFloor = FloorBefore(next, state.ConquestFloor);
        (Details, Seasons) = (state.ActiveEventFamilyDetails, state.Seasons);
    }
}

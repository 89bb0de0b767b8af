using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The button that leads on in the story, and when the next one begins.</summary>
public sealed partial class HomeViewModel
{
    /// <summary>Above this floor of the tower the next chapter waits; 0 while there is one to read, or none left.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(WaitsForFloor))]
    private long nextChapterFloor;

    /// <summary>The next episode of the seasons, even if it isn't open yet.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(ContinueKey), nameof(ShowNewEventTag), nameof(ShowNewMainStoryTag))]
    private EventDetails? nextEpisode;

    private bool hasReadAll;

    /// <summary>The running event.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(StoryButtonNameKey), nameof(StoryButtonImageAddress), nameof(ShowNewEventTag), nameof(ShowNewMainStoryTag), nameof(ContinueKey))]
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

    /// <summary>What a press on the button leads to, by its name.</summary>
    public string ContinueKey => WayOn switch
    {
        "Story" => NextEpisode?.TitleKey ?? "Story",
        "Event" => Details?.TitleKey ?? "Event",
        var route => route,
    };

    public void ContinueStory()
    {
        if (WayOn == "Story" && NextEpisode is { IsOpen: true } episode)
            eventsService.DoVisualNovelViewAsync(episode).Forget();
        else
            navigation.Navigate(WayOn);
    }

    /// <summary>
    /// The route to the next chapter, or to the floors before it. Who has read them all is led to what is new instead; somebody who has
    /// written goes before an event, which begins anew every week.
    /// </summary>
    public static string WhereToGoOn(bool hasReadAll, bool waitsForFloor, bool hasMessage, bool hasEvent) =>
        !hasReadAll ? waitsForFloor ? "Conquest" : "Story"
        : hasEvent && !hasMessage ? "Event" : "StoryChat";

    private MainStoryEventFamilyDetails? NextSeason => Seasons?.FindLast(static x => x.IsPreview);

    private void UpdateEvents(EventsServiceResponse state)
    {
        OnPropertyChanged(nameof(IsArenaOpen));
        var next = eventsService.FindNextOfSeasons();
        hasReadAll = state.Seasons is { Count: > 0 } && next is null;
        NextChapterFloor = next is { NeedsFloor: true } ? next.RequiredConquestFloorPlusOne : 0;
        NextEpisode = next;
        (Details, Seasons) = (state.ActiveEventFamilyDetails, state.Seasons);
    }
}

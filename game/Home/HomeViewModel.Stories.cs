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
    private EventDetails? unreadOfEvent;
    private EventFamilyDetails? unreadOfPast;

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
    public string StoryButtonImageAddress => StoryViewModel.ButtonImageAddressOf(Seasons ?? [], WayOn == "Event" ? Details : null);
    public bool ShowNewEventTag => WayOn == "Event";
    public bool ShowNewMainStoryTag => WayOn == "Story" && !hasReadAll && Seasons is { Count: > 0 };

    /// <summary>When the season begins that is announced, in Unix seconds; 0 without one.</summary>
    public long NextStoryCountdown => NextSeason?.Start ?? 0;
    public string NextStoryHeaderKey => NextSeason?.HeaderCountdownKey ?? "";
    public bool HasNextStory => NextSeason is not null;

    public bool WaitsForFloor => NextChapterFloor > 0;

    /// <summary>The next chapter if it is open, else an episode of the running event that nobody has read yet.</summary>
    private EventDetails? Unread => NextEpisode is { IsOpen: true } chapter ? chapter : unreadOfEvent;

    private string WayOn => WhereToGoOn(!hasReadAll && !WaitsForFloor, storyChat.FindWaiting() is not null, unreadOfEvent is not null, campus.HasNewConversation, WaitsForFloor);

    /// <summary>What a press on the button leads to, by its name.</summary>
    public string ContinueKey => WayOn switch
    {
        "Story" when hasReadAll => unreadOfPast?.TitleKey ?? "HomeAllRead",
        "Story" or "Event" => Unread?.TitleKey ?? "Story",
        var route => route,
    };

    /// <summary>What a press does. Only the story that the player has begun is continued.</summary>
    public string ContinueWordKey => WayOn switch
    {
        "Story" when hasReadAll => unreadOfPast is null ? "Story" : "HomeSideStory",
        "Event" => "HomeSideStory",
        "StoryChat" => "HomeReadMessage",
        "Campus" => "HomeGoAndTalk",
        "Conquest" => "HomeClimb",
        _ => "HomeContinue",
    };

    public void ContinueStory()
    {
        if (WayOn is "Story" or "Event" && Unread is { } episode)
            eventsService.DoVisualNovelViewAsync(episode).Forget();
        else if (storyChat.FindWaiting() is { } chat && WayOn == "StoryChat")
            popupFactory.ShowPopupOnTopAsync<StoryChatView>(chat.Name).Forget();
        else if (hasReadAll && unreadOfPast is not null && WayOn == "Story")
            popupFactory.ShowPopupOnTopAsync<EventArchiveView>().Forget();
        else if (WayOn == "Campus")
            navigation.Navigate(WayOn, ["Talk"]);
        else
            navigation.Navigate(WayOn);
    }

    /// <summary>
    /// The route to what can be read now: a chapter, somebody's message, the event's story, a conversation on the campus. Without any of them it leads to the
    /// floors before the next chapter; then come past events, and whoever has read those, too, finds the list.
    /// </summary>
    public static string WhereToGoOn(bool hasChapter, bool hasMessage, bool hasEpisode, bool hasConversation, bool waitsForFloor) =>
        hasChapter ? "Story" : hasMessage ? "StoryChat" : hasEpisode ? "Event" : hasConversation ? "Campus" : waitsForFloor ? "Conquest" : "Story";

    private void TellWayOn()
    {
        OnPropertyChanged(nameof(ContinueKey));
        OnPropertyChanged(nameof(ContinueWordKey));
        OnPropertyChanged(nameof(ShowNewEventTag));
        OnPropertyChanged(nameof(ShowNewMainStoryTag));
    }

    private MainStoryEventFamilyDetails? NextSeason => Seasons?.FindLast(static x => x.IsPreview);

    private void UpdateEvents(EventsServiceResponse state)
    {
        OnPropertyChanged(nameof(IsArenaOpen));
        var next = eventsService.FindNextOfSeasons();
        hasReadAll = state.Seasons is { Count: > 0 } && next is null;
        NextChapterFloor = next is { NeedsFloor: true } ? next.RequiredConquestFloorPlusOne : 0;
        NextEpisode = next;
        unreadOfPast = state.Archive?.Find(static x => x.HasUnwatched());
        unreadOfEvent = EventDetails.ToList(state.ActiveEventFamilyDetails, state.StoriesWatched).Find(static x => x.New);
        (Details, Seasons) = (state.ActiveEventFamilyDetails, state.Seasons);
        TellWayOn();
    }
}

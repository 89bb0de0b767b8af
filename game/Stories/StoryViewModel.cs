using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The story menu: the current season with its next episode, the running event, and the past ones.</summary>
public sealed partial class StoryViewModel(
    IPopupFactory popupFactory, EventsService eventsService, ChibiService chibiService, StoryChatService storyChatService, Refills refills)
    : StaminaViewModelBase(refills)
{
    /// <summary>Portraits on the path; the chosen episode is in the middle.</summary>
    private const int PlacesOnPath = 5;

    private string? chosen;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEventAvailable), nameof(EventNameKey), nameof(EventTitleKey),
        nameof(EventButtonImageAddress), nameof(MainStoryButtonImageAddress))]
    private ActiveEventFamilyDetails? details;

    /// <summary>An episode of the event is open and unread.</summary>
    [ObservableProperty] private bool hasEventNews;

    /// <summary>Names of the small characters on this screen, by place. Some places stay empty.</summary>
    [ObservableProperty] private string?[] chibis = [];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(MainStoryButtonImageAddress), nameof(Season))]
    private List<MainStoryEventFamilyDetails> seasons = [];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsArchiveAvailable))]
    private List<EventFamilyDetails> archive = [];

    /// <summary>All episodes of <see cref="Season"/>.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Episode), nameof(Path), nameof(EpisodeCount), nameof(IsSeasonFinished))]
    private List<EventDetails> episodes = [];

    public bool IsEventAvailable => Details is not null;
    public string? EventNameKey => Details?.NameKey;
    public string? EventTitleKey => Details?.TitleKey;
    public string? EventButtonImageAddress => Details?.ButtonImageAddress;
    public bool IsArchiveAvailable => Archive.Count > 0;
    public bool IsIOS => false;

    /// <summary>The first season that isn't finished; once all are, the last one.</summary>
    public MainStoryEventFamilyDetails? Season => Seasons.Find(static x => x.NewOrAvailable) ?? Seasons.FindLast(static x => !x.IsPreview);

    /// <summary>The chosen episode, else the next unread one, even if it is locked, else the last.</summary>
    public EventDetails? Episode => Episodes.Find(x => x.Name == chosen) ?? Episodes.Find(static x => !x.IsWatched) ?? Episodes.LastOrDefault();
    public long EpisodeCount => Episodes.Count;
    public bool IsSeasonFinished => Episodes.Count > 0 && Episodes.TrueForAll(static x => x.IsWatched);

    /// <summary>The chosen episode and two on each side; none beyond the ends.</summary>
    public EventDetails?[] Path
    {
        get
        {
            var middle = Episode is { } episode ? Episodes.IndexOf(episode) : -PlacesOnPath;
            return [.. Enumerable.Range(middle - PlacesOnPath / 2, PlacesOnPath).Select(x => Episodes.ElementAtOrDefault(x < 0 ? Episodes.Count : x))];
        }
    }

    /// <summary>The picture of the season or event to read next.</summary>
    public string MainStoryButtonImageAddress => ButtonImageAddressOf(Seasons, Details);

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        eventsService.AddListener(UpdateEvents);
        Chibis = chibiService.GetChibisForScreen(ChibiAssignedScreen.Story);
        eventsService.InitializeActiveEventDetailsAsync(force: false).Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    internal static string ButtonImageAddressOf(List<MainStoryEventFamilyDetails> seasons, EventFamilyDetails? running)
    {
        if (seasons.Count == 0)
            return "";
        if (seasons[0].HasUnwatched())
            return seasons[0].ButtonImageAddress;
        return (running ?? seasons.Find(static x => x.New && !x.IsPreview) ?? seasons.FindLast(static x => !x.IsPreview))?.ButtonImageAddress ?? "";
    }

    public void DoSeasonStoryView() => popupFactory.ShowPopupOnTopAsync<SeasonStoryView>().Forget();

    public void DoEpisodeStoryView()
    {
        if (Season is not null)
            EpisodeSelectionView.Show(popupFactory, Season);
    }

    public void DoArchive() => popupFactory.ShowPopupOnTopAsync<EventArchiveView>().Forget();

    public void DoEventHome()
    {
        if (Details is not null)
            EventHomeView.Show(popupFactory);
    }

    public void DoStoryChat()
    {
        if (storyChatService.HasUnlockedAnyChat())
            popupFactory.ShowPopupOnTopAsync<StoryChatView>().Forget();
        else
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/NoStoryChatUnlocked").Forget();
    }

    /// <param name="place">The place on the path.</param>
    public void Choose(int place)
    {
        if (Path.ElementAtOrDefault(place) is not { } episode)
            return;
        chosen = episode.Name;
        OnPropertyChanged(nameof(Episode));
        OnPropertyChanged(nameof(Path));
    }

    public async Task ReadAsync()
    {
        if (Episode is not { IsLocked: false } episode)
            return;
        await eventsService.ChooseEpisodeAsync(episode);
        // Then the next episode is in the middle.
        chosen = null;
        UpdateEvents(eventsService.GetLatestResponse());
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        (Details, Seasons, Archive) = (state.ActiveEventFamilyDetails, [.. state.Seasons ?? []], state.Archive ?? []);
        HasEventNews = state.HasEventNews;
        Episodes = EventDetails.ToList(Season, state.StoriesWatched, state.StoriesUnlocked);
    }
}

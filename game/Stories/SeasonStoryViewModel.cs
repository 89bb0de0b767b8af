/*
 * Decides which seasons are listed, scrolls to the last of them and shows a comment as a preview.
 * EventsService calls UpdateEvents on registration and after changes, and OnReturned calls it
 * again. The preview is loaded when the season it belongs to changes, and on every return.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The seasons that the player has reached, and the one after them.</summary>
public sealed partial class SeasonStoryViewModel(EventsService eventsService, CommentsService commentsService, IPopupFactory popupFactory) : VisualViewModelBase
{
    private GridView? grid;
    private EventFamilyDetails? previewCommentsDetails;

    [ObservableProperty] private List<MainStoryEventFamilyDetails> seasons = [];

    /// <summary>The most liked comment on the newest season.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasLoadedPreviewComment), nameof(PreviewLine))]
    private StoryReply? previewComment;
    [ObservableProperty] private int commentCount;

    public bool HasLoadedPreviewComment => PreviewComment is not null;
    /// <summary>
    /// Line breaks become spaces, so the preview stays on one line.
    /// </summary>
    public string PreviewLine => PreviewComment?.Text?.ReplaceLineEndings(" ") ?? "";

    /// <summary>Keeps the list where it is the next time the player returns.</summary>
    public bool SkipScrollOnReturn { get; set; }

    public void Initialize(GridView view)
    {
        grid = view;
        eventsService.AddListener(UpdateEvents);
        commentsService.InitializeVotesAsync(force: false).Forget();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        UpdateEvents(eventsService.GetLatestResponse());
        // Loaded even if the season is the same, as its comments may have changed meanwhile.
        LoadPreviewCommentAsync().Forget();
    }

    public void ShowCommentsPopup()
    {
        if (previewCommentsDetails is not null)
            CommentsView.Show(popupFactory, previewCommentsDetails);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    /// <summary>
    /// Stops behind the first season that is closed or not fully read. With 1 read and 2 half read,
    /// the result is 1 and 2; with 1 read and 2 locked, it is the same. A closed first season gives
    /// an empty list.
    /// </summary>
    public static List<MainStoryEventFamilyDetails> ReachedOf(List<MainStoryEventFamilyDetails>? all)
    {
        var reached = new List<MainStoryEventFamilyDetails>();
        foreach (var season in all ?? [])
        {
            var isClosed = season.Locked || season.IsPreview;
            if (!isClosed || reached.Count > 0)
                reached.Add(season);
            if (isClosed || !season.AllStoriesWatched())
                break;
        }
        return reached;
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        Seasons = ReachedOf(state.Seasons);
        if (Seasons.Count > 0)
            ScrollToNewestAsync().Forget();
        var newest = Seasons.FindLast(static x => x is { Locked: false, DisableComments: false });
        // Keeps notifications from loading the same comments again; two missing seasons count as
        // the same.
        if (newest?.Name == previewCommentsDetails?.Name)
            return;
        previewCommentsDetails = newest;
        LoadPreviewCommentAsync().Forget();
    }

    private async Task LoadPreviewCommentAsync()
    {
        if (previewCommentsDetails is not { Name: var season })
            return;
        var (comments, count, isLoaded) = await commentsService.LoadCommentsAsync(season, 0, sortByAge: false, getCommentsCount: true, ResponseHandling.None);
        // Takes the first comment that isn't deleted. If loading fails or none is left, the old
        // preview stays.
        if (isLoaded && comments.Find(x => !commentsService.DeletedComments.Contains(x.ID)) is { } first)
            (PreviewComment, CommentCount) = (first, count);
    }

    private async Task ScrollToNewestAsync()
    {
        // The wish holds for one update and is then used up, so the next one scrolls again.
        if (SkipScrollOnReturn)
        {
            SkipScrollOnReturn = false;
            return;
        }
        // Gives the grid a frame to take in the new list. The view may be gone or the list empty
        // after that, hence the checks below.
        await Wait.NextFrame();
        if (grid.Live() is { } view && Seasons.Count > 0)
            await view.ScrollToAsync(Seasons.Count - 1, 0.5f, 0.33f, 1, Maths.Easing.InOutExpo);
    }
}

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One episode: who is in it, what its first reading pays, and what readers say.</summary>
public sealed partial class EpisodeViewModel(
    EventsService eventsService, StoryPackages packages, CommentsService commentsService, IPopupFactory popupFactory, IModelContainerProvider<Monster> people,
    PlayerSave save) : VisualViewModelBase
{
    /// <summary>Begins the names of all pictures of figures.</summary>
    private const string Figure = "FS";
    private const int MostPeople = 3;

    private EventDetails? chosen;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(Season))] private EventDetails? episode;

    /// <summary>Those in the picture, from left to right; none where nobody stands.</summary>
    [ObservableProperty] private Monster?[] company = new Monster?[MostPeople];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasComments))] private StoryReply? previewComment;
    [ObservableProperty] private int commentCount;

    public EventFamilyDetails? Season => Episode?.EventFamilyDetails;
    public bool HasComments => PreviewComment is not null;

    /// <param name="wanted">Without one it is the next to read.</param>
    public void Initialize(EventDetails? wanted)
    {
        chosen = wanted;
        eventsService.AddListener(UpdateEvents);
    }

    /// <summary>The player may have written something.</summary>
    public override void OnReturned()
    {
        base.OnReturned();
        if (Season is { } season)
            ShowCommentsAsync(season).Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    /// <returns>Whether an episode was read to its end.</returns>
    public async Task<bool> ReadAsync()
    {
        if (Episode is not { IsOpen: true } read)
            return false;
        await eventsService.DoVisualNovelViewAsync(read);
        return eventsService.LastWatchedEpisode is not null;
    }

    public Task<bool> ReadFromBeginningAsync()
    {
        if (Episode is { } begun)
            save.ForgetStoryPlace(begun.Name);
        return ReadAsync();
    }

    public void ShowComments()
    {
        if (Season is { } season)
            CommentsView.Show(popupFactory, season);
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        chosen = chosen is null ? eventsService.FindNextOfSeasons() : eventsService.FindNow(chosen);
        if (chosen is not { } now)
            return;
        var isSame = Episode?.Name == now.Name;
        Episode = now;
        packages.ShowRewardsAsync([now]).Forget();
        if (isSame)
            return;
        ShowCompanyAsync(now).Forget();
        ShowCommentsAsync(now.EventFamilyDetails).Forget();
    }

    private async Task ShowCompanyAsync(EventDetails shown)
    {
        var scene = await LoadAssetAssetAsync<SceneObject>(shown.SceneAddress);
        if (scene is null || Episode?.Name != shown.Name)
            return;
        var found = scene.GetComponentsInChildren<Image>().Where(static x => x.Sprite?.Name.StartsWith(Figure, StringComparison.Ordinal) == true)
            .OrderBy(static x => x.SceneObject.Rect.AnchoredPosition.X).Select(x => people.Get(x.Sprite!.Name[Figure.Length..])).OfType<Monster>().Take(MostPeople).ToArray();
        Company = [.. Enumerable.Range(0, MostPeople).Select(x => found.ElementAtOrDefault(x))];
    }

    private async Task ShowCommentsAsync(EventFamilyDetails season)
    {
        if (season.DisableComments)
            return;
        var (comments, count, isLoaded) = await commentsService.LoadCommentsAsync(season.Name, 0, sortByAge: false, getCommentsCount: true, ResponseHandling.None);
        if (isLoaded && Season?.Name == season.Name && comments.Find(x => !commentsService.DeletedComments.Contains(x.ID)) is { } first)
            (PreviewComment, CommentCount) = (first, count);
    }
}

/// <summary>Whoever has read the episode is back where the others are.</summary>
/// <remarks>User object: the episode.</remarks>
public sealed class EpisodeView : UICanvasComponentView<EpisodeViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, EventDetails episode) => popupFactory.ShowPopupOnTopAsync<EpisodeView>(episode).Forget();

    [Wired]
    public Task Read() => LeaveWhenReadAsync(ViewModel.ReadAsync());

    [Wired]
    public Task ReadFromBeginning() => LeaveWhenReadAsync(ViewModel.ReadFromBeginningAsync());

    [Wired]
    public void ShowPerson(int place)
    {
        if (ViewModel.Company[place] is { } person)
            InfoPopups.ShowCharacter(person, popups);
    }

    [Wired]
    public void ShowComments() => ViewModel.ShowComments();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<EventDetails>(userObjects, 0));

    private async Task LeaveWhenReadAsync(Task<bool> reading)
    {
        if (await reading)
            popups.CloseThisPopup(this);
    }
}

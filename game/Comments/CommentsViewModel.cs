using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What is written below a season, the most liked or the newest first. <see cref="Comments"/> is replaced whole by each change, so that all
/// rows show it.
/// </summary>
public partial class CommentsViewModel(PlayerProfile player, PopupFactory popupFactory, CommentsService commentsService)
    : VisualViewModelBase, IRecipient<CommentDeleted>
{
    private const double SecondsUntilNextTry = 5;

    /// <summary>None until the first answer.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowLoading))] private List<StoryReply>? comments;

    /// <summary>The size of the thread.</summary>
    [ObservableProperty] private int commentsCount;
    [ObservableProperty] private EventFamilyDetails? eventFamilyDetails;

    /// <summary>False until the screen is ready, and while a post is on its way.</summary>
    [ObservableProperty] private bool canSubmitComment;

    private bool isLoadingPage;
    private bool isLoadingVotes;
    private int nextPage;

    /// <summary>A page brought nothing new.</summary>
    private bool finishedPages;

    /// <summary>Whatever the player writes meanwhile, the others' comments are still to come.</summary>
    private bool hasLoaded;
    private bool isAskingAgain;
    private bool isGone;
    private OtherOrder? cached;

    private sealed record OtherOrder(HashSet<ulong> Ids, List<StoryReply> Comments, int NextPage, bool FinishedPages);

    public string StoryID => EventFamilyDetails?.Name ?? "";
    public bool IsSortedByAge { get; private set; }
    public virtual bool IsLoadingPage { get => isLoadingPage; protected set => SetLoading(ref isLoadingPage, value, nameof(IsLoadingPage)); }
    public virtual bool IsLoadingVotes { get => isLoadingVotes; protected set => SetLoading(ref isLoadingVotes, value, nameof(IsLoadingVotes)); }
    public bool ShowLoading => IsLoadingVotes || IsLoadingPage && Comments is not { Count: > 0 };

    /// <summary>Nobody has written anything yet.</summary>
    public bool IsEmpty => CanSubmitComment && !IsLoadingPage && Comments is { Count: 0 };

    protected CommentsService Service => commentsService;
    protected PopupFactory PopupFactory => popupFactory;

    /// <summary>Posts that came with a page, or were written here: pages move while others write, and may bring them again.</summary>
    protected HashSet<ulong> CommentsIds { get; set; } = [];

    protected CommentsContentProvider? ContentsProvider { get; set; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register(this);
    }

    public async Task InitializeAsync(EventFamilyDetails? details, CommentsContentProvider provider)
    {
        (ContentsProvider, EventFamilyDetails) = (provider, details);
        await LoadVotesAsync();
        CommentsIds = [];
        await LoadCommentsAsync(0, sortByAge: false);
        CanSubmitComment = true;
        AskAgainAsync().Forget();
    }

    public virtual async Task LoadCommentsAsync(int page, bool sortByAge)
    {
        if (IsLoadingPage || finishedPages)
            return;
        IsLoadingPage = true;
        try
        {
            var (loaded, count, success) = await commentsService.LoadCommentsAsync(StoryID, page, sortByAge, getCommentsCount: CommentsCount == 0, isAskingAgain ? ResponseHandling.None : ResponseHandling.ShowError);
            if (!success)
                return;
            hasLoaded = true;
            CommentsCount = Math.Max(CommentsCount, count);
            loaded.RemoveAll(x => !CommentsIds.Add(x.ID));
            finishedPages = loaded.Count == 0;
            Comments ??= [];
            if (finishedPages)
                return;
            nextPage++;
            Publish([.. Comments ?? [], .. loaded.Where(x => !IsDeleted(x))]);
        }
        finally
        {
            IsLoadingPage = false;
        }
    }

    public void LoadNextPage() => LoadCommentsAsync(nextPage, IsSortedByAge).Forget();

    public void SortByPopular() => SortAsync(byAge: false).Forget();

    public void SortByAge() => SortAsync(byAge: true).Forget();

    /// <summary>False when nothing was posted, and the text should stay where it was typed.</summary>
    public async Task<bool> SendMessage(string text)
    {
        if (!HasRestoreCode(text))
            return await SendMessageAsync(text);
        popupFactory.ShowWarningPopupOnTopForKeyAsync("CommentsRCodeWarning").Forget();
        return false;
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Publish();
    }

    public override void OnExited()
    {
        base.OnExited();
        viewMessenger.UnregisterAll(this);
        isGone = true;
    }

    public void Receive(CommentDeleted message) => ReceiveCommentDeleted(message.StoryReply);

    protected virtual void ReceiveCommentDeleted(StoryReply post)
    {
        if (!Remove(post))
            return;
        CommentsCount = Math.Max(CommentsCount - 1, 0);
    }

    protected virtual async Task<bool> SendMessageAsync(string text)
    {
        CanSubmitComment = false;
        try
        {
            if (await commentsService.SendCommentAsync(StoryID, text) is not { } comment)
                return false;
            CommentsIds.Add(comment.ID);
            if (cached?.Ids.Add(comment.ID) == true)
                cached.Comments.Insert(0, comment);
            Publish([comment, .. Comments ?? []]);
            ContentsProvider?.GoToSelected(comment);
            CommentsCount++;
            return true;
        }
        finally
        {
            CanSubmitComment = true;
        }
    }

    /// <summary>What goes from the list goes with the notice that follows.</summary>
    protected virtual Task DeleteCommentAsync(StoryReply post) => commentsService.DeleteCommentAsync(StoryID, post);

    protected async Task LoadVotesAsync()
    {
        IsLoadingVotes = true;
        try
        {
            await commentsService.InitializeVotesAsync();
        }
        finally
        {
            IsLoadingVotes = false;
        }
    }

    /// <summary>What couldn't be had when the screen opened comes by itself, and the player has been told once.</summary>
    protected async Task AskAgainAsync()
    {
        isAskingAgain = true;
        while (!hasLoaded && !isGone)
        {
            await Wait.Seconds(SecondsUntilNextTry);
            if (!hasLoaded && !isGone)
                await LoadCommentsAsync(0, IsSortedByAge);
        }
        isAskingAgain = false;
    }

    protected void Publish(List<StoryReply>? changed = null) => Comments = [.. changed ?? Comments ?? []];

    /// <summary>Comments and replies are different posts, whatever their ids.</summary>
    protected bool Remove(StoryReply post)
    {
        if (Comments is null || Comments.RemoveAll(x => IsSame(x, post)) == 0)
            return false;
        Publish();
        return true;
    }

    partial void OnCanSubmitCommentChanged(bool value) => OnPropertyChanged(nameof(IsEmpty));

    partial void OnCommentsChanged(List<StoryReply>? value) => OnPropertyChanged(nameof(IsEmpty));

    private static bool IsSame(StoryReply one, StoryReply other) => one.ID == other.ID && one.IsComment() == other.IsComment();

    /// <summary>In both orders.</summary>
    private IEnumerable<StoryReply> Find(StoryReply post) => (Comments ?? []).Concat(cached?.Comments ?? []).Where(x => IsSame(x, post));

    private bool IsDeleted(StoryReply post) => commentsService.DeletedComments.Contains(post.ID);

    /// <summary>Whoever has the code has the account.</summary>
    private bool HasRestoreCode(string text) => player.RCode is { Length: > 0 } code && text.Contains(code, StringComparison.OrdinalIgnoreCase);

    private void SetLoading(ref bool field, bool value, string name)
    {
        if (!SetProperty(ref field, value, name))
            return;
        OnPropertyChanged(nameof(ShowLoading));
        OnPropertyChanged(nameof(IsEmpty));
    }

    private async Task SortAsync(bool byAge)
    {
        if (IsSortedByAge == byAge)
            return;
        IsSortedByAge = byAge;
        await ChangeSort();
    }

    /// <summary>The order that is left waits as it is, and the other one goes on where it was.</summary>
    private async Task ChangeSort()
    {
        var left = new OtherOrder(CommentsIds, Comments ?? [], nextPage, finishedPages);
        var next = cached ?? new([], [], 0, false);
        var isNew = cached is null;
        cached = left;
        (CommentsIds, nextPage, finishedPages) = (next.Ids, next.NextPage, next.FinishedPages);
        Publish([.. next.Comments.Where(x => !IsDeleted(x))]);
        if (isNew)
            await LoadCommentsAsync(0, IsSortedByAge);
        ContentsProvider?.GoToTop();
    }

    /// <summary>Votes on several posts may be on their way.</summary>
    [RelayCommand(AllowConcurrentExecutions = true)]
    private async Task LikeComment((StoryReply Post, int Vote) like)
    {
        if (!await commentsService.LikeAsync(like.Post, like.Vote))
            return;
        foreach (var shown in Find(like.Post))
            (shown.UpVotes, shown.DownVotes) = (like.Post.UpVotes, like.Post.DownVotes);
        Publish();
    }

    [RelayCommand]
    private async Task EditComment(StoryReply post)
    {
        if (await popupFactory.ShowPopupOnTopAsync<CommentEditTextInputView>("CommentEditPopupTitle") is not { } popup)
            return;
        if (await popup.GetTextAsync(post.Text) is not { IsSuccess: true, Value: { Length: > 0 } text })
            return;
        if (HasRestoreCode(text))
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("CommentsRCodeWarning").Forget();
            return;
        }
        if (!await commentsService.EditComment(post, text))
            return;
        foreach (var shown in Find(post))
            (shown.Text, shown.Edited) = (commentsService.SanitizeComments(text), true);
        Publish();
    }

    [RelayCommand]
    private async Task DeleteComment(StoryReply post)
    {
        if (await popupFactory.ShowConfirmationPopupOnTopAsync("DeleteCommentTitle", "DeleteCommentMessage", "DeleteCommentConfirm", "DeleteCommentCancel"))
            await DeleteCommentAsync(post);
    }

    [RelayCommand]
    private Task OpenProfile(StoryReply post) => PlayerPages.ShowAsync(post.Uid, player, popupFactory);
}

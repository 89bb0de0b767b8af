using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Comments of a season or the replies to one of them, in the order in which the screen has them.</summary>
[DefaultListElement(typeof(CommentMessageListElement))]
public sealed class CommentsContentProvider : ListModelContentProvider<StoryReply>
{
    [Authored] private PropertyBindingReference<EventFamilyDetails> m_FamilyDetailsBinding = new();
    [Authored] private float scrollTime = 0.3f;
    private PlayerProfile player = null!;
    private PopupFactory popupFactory = null!;
    private CommentsService commentsService = null!;
    private IModelContainerProvider<Monster> monsters = null!;
    private EventFamilyDetails? eventFamilyDetails;

    [Inject]
    public void Construct(PlayerProfile player, PopupFactory popups, CommentsService comments, IModelContainerProvider<Monster> characters) =>
        (this.player, popupFactory, commentsService, monsters) = (player, popups, comments, characters);

    public bool IsMyComment(StoryReply post) => post.Uid == player.Uid;

    /// <summary>1 for a like, -1 for a dislike.</summary>
    public int GetVote(StoryReply? post) => commentsService.GetVote(post);

    /// <summary>The author's name, or a general word for players who haven't chosen one yet.</summary>
    public string NameOf(StoryReply post) => post.Username is { Length: > 0 } name ? name : Host.Part<StringTables>().Get("UI", "StoryNewcomer");

    /// <summary>The character in the author's picture; null for an unknown name.</summary>
    public Monster? FavoriteOf(StoryReply post) => string.IsNullOrEmpty(post.Favorite) ? null : monsters.Get(post.Favorite);

    /// <param name="attachName">Whether the reply begins with the author's name.</param>
    public void DoOpenRepliesPopup(StoryReply? post, bool attachName)
    {
        if (post is StoryComment comment)
            RepliesView.Show(popupFactory, comment, eventFamilyDetails, attachName);
    }

    public void GoToTop() => GoToIndexAsync(0).Forget();

    public void GoToBottom() => GoToIndexAsync(Count - 1).Forget();

    public void GoToSelected(StoryReply post) => GoToIndexAsync(List?.ToList().FindIndex(x => x.ID == post.ID) ?? -1).Forget();

    protected override void OnCreated()
    {
        base.OnCreated();
        m_FamilyDetailsBinding.Bind(this, OnFamily);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_FamilyDetailsBinding.Unbind(OnFamily);
    }

    private void OnFamily(EventFamilyDetails? family) => eventFamilyDetails = family;

    /// <summary>The list doesn't know the height of distant rows, so it jumps only to the first or the last one.</summary>
    private async Task GoToIndexAsync(int index)
    {
        if (index < 0 || index >= Count)
            return;
        switch (ContentLayout)
        {
            case IContentLayoutScrollerAsync scroller:
                await scroller.ScrollToAsync(index, 1, 1, scrollTime, Maths.Easing.EaseOutExpo);
                break;
            case ListLayoutGroup list:
                if (index == 0)
                    list.JumpNormalized(0);
                if (index == Count - 1)
                    list.JumpNormalized(1);
                break;
        }
    }
}

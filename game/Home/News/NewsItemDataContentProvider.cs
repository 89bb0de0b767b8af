using Brindle;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(NewsItemElement))]
public sealed class NewsItemDataContentProvider : ListModelContentProvider<NewsItemDetails>
{
    [Inject] private IPopupFactory popupFactory = null!;

    public void DoShowNews(NewsItemElement cell)
    {
        if (cell.Item is { } news)
            NewsItemView.Show(popupFactory, news);
    }
}

public sealed class NewsItemElement : ListElementT<NewsItemDetails>
{
    [Wired]
    public void DoShowNews() => (ContentProvider as NewsItemDataContentProvider)?.DoShowNews(this);
}

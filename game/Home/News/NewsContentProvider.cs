using Brindle;

namespace Nightlore;

[DefaultListElement(typeof(NewsListElement))]
public sealed class NewsContentProvider : ListModelContentProvider<NewsItemDetails>;

public sealed class NewsListElement : ListElementT<NewsItemDetails>;

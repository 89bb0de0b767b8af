using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A piece of news as screens show it.</summary>
public sealed class NewsItemDetails(NewsClient news) : ObservableObject
{
    public string Title => news.Title;
    public string? Textlong => news.Textlong;
}

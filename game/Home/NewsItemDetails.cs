using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A piece of news as screens show it. Titles and texts may be keys, which are shown in the player's language.</summary>
public sealed class NewsItemDetails(NewsClient news) : ObservableObject
{
    public string? Template => news.Template;
    public string Title => news.Title;
    public long Start => news.Start;
    public string? Textshort => news.Textshort;
    public string? Textlong => news.Textlong;
    public string? FeaturedSSR => news.FeaturedSSR;
    public bool IsNewSSR => news.IsNewSSR;
    public string? BannerImage => news.BannerImage;
    public string? EventName => news.EventName;
    public string? EventCode => news.EventCode;
    public string? EventType => news.EventType;
    public string? RewardRarity => news.RewardRarity;
    public string? RewardName => news.RewardName;
    public int Arrange => news.Arrange;
    public bool OnBasePoolSSR => news.OnBasePoolSSR;
    public string? EventTicketName => news.EventTicketName;

    public string GuestFaceAddress => $"Thumbnails/{FeaturedSSR}.png[Square]";
    public string EventHeaderKey => EventName + "Header";

    public bool HasBannerImage => !string.IsNullOrEmpty(BannerImage);
    public bool IsSSRNews => !string.IsNullOrEmpty(FeaturedSSR);
    public bool IsEventNews => !string.IsNullOrEmpty(EventName);
    public bool ShowShortText => !IsSSRNews && !IsEventNews && !string.IsNullOrEmpty(Textshort);
    public bool ShowtLongText => !IsSSRNews && !IsEventNews && !ShowShortText && !string.IsNullOrEmpty(Textlong);
}

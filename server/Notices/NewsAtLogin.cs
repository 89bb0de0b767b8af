using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>All news of the week: the event, the notices of the academy, the event's best reward, and who comes to a banner more often.</summary>
internal static class NewsAtLogin
{
    public static Dictionary<string, NewsClient> On(int shard, long now, WorldContent content)
    {
        var all = NewsOfWeek.On(shard, now, content);
        var start = EventRules.StartFor(shard, now, content);
        var family = content.Events.RunningFrom(start);
        Add("Event", Announce(family, content), place: 1);
        if (family.FeaturedRewards?.Select(content.Catalogues.Get<PostCard>).FirstOrDefault(static x => x is not null) is { } best)
            Add("Reward", Praise(best), place: -all.Count);
        KeyValuePair<string, Banner>[] banners = [.. content.Summons.OpenAt(now).Where(static x => x.Value.Client.FeaturedSSRMob is not null)];
        if (banners.Length > 0)
            Add("Guest", Introduce(banners[start / (7 * Constants.SECONDS_IN_DAY) % banners.Length].Value.Client, content), place: -all.Count);
        return all;

        void Add(string name, NewsClient news, int place)
        {
            (news.Start, news.Arrange) = (start, place);
            all.Add(name, news);
        }
    }

    private static NewsClient Announce(EventFamilyClient family, WorldContent content) => new()
    {
        Template = "Home/NewsEvent",
        Title = $"UI/{family.Name}",
        Textshort = $"UI/{family.Name}Header",
        Textlong = $"UI/{family.Name}Header",
        BannerImage = content.Events.Picture,
        EventName = family.Name,
        EventCode = family.Template2,
        EventType = "Event",
    };

    private static NewsClient Praise(PostCard reward) => new()
    {
        Template = "Home/NewsReward",
        Title = $"UI/{reward.Name}Name",
        Textshort = $"UI/{reward.Name}Description",
        Textlong = $"UI/{reward.Name}Description",
        BannerImage = reward.Name,
        RewardName = reward.Name,
        RewardRarity = reward.Rarity.ToString(),
    };

    private static NewsClient Introduce(BannerClient banner, WorldContent content)
    {
        var rules = content.Summons;
        return new()
        {
            Template = "Home/NewsGuest",
            Title = $"UI/{banner.Title}",
            Textshort = $"UI/{banner.SpinsName}Featured",
            Textlong = $"UI/{banner.Title}Subtitle",
            FeaturedSSR = banner.FeaturedSSRMob,
            IsNewSSR = banner.New,
            OnBasePoolSSR = rules.Banners[rules.FirstBanner].Guests(content).Exists(x => x.Name == banner.FeaturedSSRMob),
        };
    }
}

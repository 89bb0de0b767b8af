using System.Reflection;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Answers may arrive in another order than the server gave them: one may be slow, or was lost and asked for again. A late answer contains counts and
/// things as they were, and would bring back what is long spent. So only the newest state of each thing counts.
/// </summary>
internal sealed class NewsOrder
{
    /// <summary>What comes one by one, or isn't a state.</summary>
    private static readonly string[] notWhole =
    [
        nameof(Incidentals.Currency), nameof(Incidentals.Mobs), nameof(Incidentals.PostCards), nameof(Incidentals.Spirits), nameof(Incidentals.Accessories),
        nameof(Incidentals.SubAccessories), nameof(Incidentals.Users), nameof(Incidentals.Guilds), nameof(Incidentals.Packages),
        nameof(Incidentals.DeletedThings), nameof(Incidentals.SubscribeToken), nameof(Incidentals.Others),
    ];

    private static readonly PropertyInfo[] wholes =
        [.. typeof(Incidentals).GetProperties().Where(static x => x.CanWrite && !notWhole.Contains(x.Name) && (!x.PropertyType.IsValueType || Nullable.GetUnderlyingType(x.PropertyType) is not null))];

    private readonly Dictionary<(string Kind, string? Owner, string? Key), long> latest = [];

    /// <summary>For another world, or one that was set back.</summary>
    public void Restart() => latest.Clear();

    public void DropOvertaken(GameResponse response)
    {
        var news = response.Incidentals;
        if (news.Order == 0)
            return;
        if (response is CampusResponse { Campus: { } campus } answer)
        {
            // Other answers bring the funds alone.
            if (!IsNewest(nameof(news.CampusCurrency), null, null))
                (campus.Capital, campus.Inspiration) = (null, null);
            if (!IsNewest(nameof(answer.Campus), null, null))
                (answer.Campus, answer.FFTicketsToday, answer.FFStonesToday) = (null, null, null);
        }
        foreach (var part in wholes)
        {
            if (part.GetValue(news) is not null && !IsNewest(part.Name, null, null))
                part.SetValue(news, null);
        }
        if (news.Currency is { } currency)
        {
            if (currency.Currencies is not null && !IsNewest(nameof(currency.Currencies), null, null))
                currency.Currencies = null;
            if (currency.Refillables is not null && !IsNewest(nameof(currency.Refillables), null, null))
                currency.Refillables = null;
        }
        foreach (var category in news.Others?.Keys.ToArray() ?? [])
        {
            if (!IsNewest(nameof(news.Others), null, category))
                news.Others!.Remove(category);
        }
        DropThings("MonsterItem", news.Mobs);
        DropThings("PostCardItem", news.PostCards);
        DropThings("AccessoryItem", news.Accessories);
        DropThings("SubAccessoryItem", news.SubAccessories);
        DropThings("SpiritItem", news.Spirits);
        news.DeletedThings?.RemoveAll(x => !IsNewest(x.Name ?? "", x.Uid, x.SK));
        news.Users?.RemoveAll(x => !IsNewest(nameof(news.Users), x.Uid, null));

        void DropThings<T>(string kind, Dictionary<string, Dictionary<string, T>>? things)
        {
            foreach (var (owner, owned) in things ?? [])
            {
                foreach (var key in owned.Keys.ToArray())
                {
                    if (!IsNewest(kind, owner, key))
                        owned.Remove(key);
                }
            }
        }

        bool IsNewest(string kind, string? owner, string? key)
        {
            if (latest.GetValueOrDefault((kind, owner, key)) > news.Order)
                return false;
            latest[(kind, owner, key)] = news.Order;
            return true;
        }
    }
}

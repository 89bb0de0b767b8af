using System.Reflection;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Answers may arrive in another order than the server gave them: one may be slow, or was lost and asked for again. A late answer contains counts and
/// things as they were, and would bring back what is long spent. So only the newest state of each thing counts.
/// </summary>
/// <remarks>
/// What every answer brings along is sorted out before the services get it. An answer's own members are left to the service that keeps them: it asks
/// <see cref="IsNewest"/> for each state that it takes from an answer, also from the one that changed it, as by a claim or a payment.
/// </remarks>
[GameService]
public sealed class AnswerOrder
{
    /// <summary>What comes one by one, or isn't a state.</summary>
    private static readonly string[] notWhole =
    [
        nameof(Incidentals.Currency), nameof(Incidentals.Mobs), nameof(Incidentals.PostCards), nameof(Incidentals.Spirits), nameof(Incidentals.Accessories),
        nameof(Incidentals.SubAccessories), nameof(Incidentals.Users), nameof(Incidentals.Guilds), nameof(Incidentals.Packages),
        nameof(Incidentals.DeletedThings), nameof(Incidentals.SubscribeToken), nameof(Incidentals.Others),
    ];

    private static readonly PropertyInfo[] wholes =
        [.. typeof(Incidentals).GetProperties().Where(
            static x => x.CanWrite && !notWhole.Contains(x.Name) && (!x.PropertyType.IsValueType || Nullable.GetUnderlyingType(x.PropertyType) is not null))];

    private readonly Dictionary<(string Kind, string? Owner, string? Key), long> latest = [];

    /// <summary>For another world, or one that was set back.</summary>
    public void Restart() => latest.Clear();

    /// <summary>
    /// Whether no newer answer has told this state, such as one trade's count. It then counts as told, so that older answers no longer change it.
    /// </summary>
    /// <param name="state">The state's name, the same for all answers that tell it.</param>
    /// <param name="key">Which one, if there are several.</param>
    public bool IsNewest(GameResponse response, string state, string? key = null) => IsNewest(response.Incidentals.Order, state, null, key);

    internal void DropOvertaken(GameResponse response)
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
        // Who has left a house hears nothing new of it, so that is its newest state, too.
        news.DeletedThings?.RemoveAll(x => !(x.Name == "GuildItem" ? IsNewest(nameof(news.Guilds), null, x.SK) : IsNewest(x.Name ?? "", x.Uid, x.SK)));
        // New lists: the answer's own still say who was found.
        news.Users = news.Users?.FindAll(x => IsNewest(nameof(news.Users), x.Uid, null));
        news.Guilds = news.Guilds?.FindAll(x => IsNewest(nameof(news.Guilds), null, x.Gid));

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

        bool IsNewest(string kind, string? owner, string? key) => this.IsNewest(news.Order, kind, owner, key);
    }

    private bool IsNewest(long order, string kind, string? owner, string? key)
    {
        if (order == 0)
            return true;
        if (latest.GetValueOrDefault((kind, owner, key)) > order)
            return false;
        latest[(kind, owner, key)] = order;
        return true;
    }
}

using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Returns characters and equipment: all of the player's own, or named ones of others. Missing ones are left out.</summary>
internal sealed class CollectionItemsHandler : RequestHandler<CollectionItemsRequest, CollectionItemsResponse>
{
    private const int MostThings = 1000;

    public override CollectionItemsResponse Answer(CollectionItemsRequest request, Call call)
    {
        Dictionary<string, List<string>>?[] wanted = [request.Mobs, request.PostCards, request.Accessories, request.SubAccessories, request.Spirits];
        if (wanted.Sum(x => x?.Values.Sum(keys => keys?.Count ?? 0) ?? 0) > MostThings)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var response = new CollectionItemsResponse();
        var news = response.Incidentals;
        if (request.FetchAllOwn)
            SideEffects.TellCollection(call.World, call.Player, news);
        Fetch<MonsterInstance>(request.Mobs, call.World, news.AddMob);
        Fetch<PostCardInstance>(request.PostCards, call.World, news.AddPostCard);
        Fetch<AccessoryInstance>(request.Accessories, call.World, news.AddAccessory);
        Fetch<SubAccessoryInstance>(request.SubAccessories, call.World, news.AddSubAccessory);
        Fetch<SpiritInstance>(request.Spirits, call.World, news.AddSpirit);
        return response;
    }

    private static void Fetch<T>(Dictionary<string, List<string>>? wanted, World world, Action<string, string, T> add)
        where T : class
    {
        foreach (var (owner, keys) in wanted ?? [])
        {
            // JSON may contain null, whatever the type says.
            foreach (var key in keys ?? [])
            {
                if (world.Find<T>(owner, key) is { } thing)
                    add(owner, key, thing);
            }
        }
    }
}

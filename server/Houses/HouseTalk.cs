using Duskmere;

namespace Nightlore.Server;

/// <summary>Remarks of neighbours in the chat of a player's house, a little after something has happened there.</summary>
internal static class HouseTalk
{
    public const string Welcome = "House.Approved";
    public const string Thanks = "House.Joined";
    public const string Goodbye = "House.Leaving";
    public const string Missing = "House.Missed";
    public const string Gift = "House.Gift";

    private const int LeastSeconds = 8;
    private const int MostSeconds = 60;

    /// <summary>Lets any neighbour in the house speak, except the one it is about.</summary>
    public static void SaySomebody(string occasion, GuildIncidental house, string about, Call call)
    {
        string[] others = [.. house.Members!.Keys.Where(x => x != about && call.World.IsNeighbour(x))];
        if (others.Length > 0)
            Say(occasion, others[call.Chance.Next(others.Length)], house, call.FindPlayer(about)?.Profile.CustomName, call);
    }

    public static void Say(string occasion, string neighbour, GuildIncidental house, string? name, Call call)
    {
        if (Voice.Of(neighbour, call.World) is not { } by || House.ShardOf(house, call) is not { } shard
            || house.Members!.Keys.All(x => call.World.IsNeighbour(x)) || Ears.IsDesperateAlone(house, call))
        {
            return;
        }
        var chatter = call.World.Get<Chatter>($"{shard}");
        var places = new Dictionary<string, string> { ["name"] = name ?? "", ["house"] = house.Name ?? "" };
        if (chatter.Choose(occasion, by, TalkBook.In(chatter.Language, call.Content), places,
            Chatter.DayOf(shard, call.Now, call.Content), call.Chance) is not { } text)
        {
            return;
        }
        call.World.Store($"{shard}", chatter);
        new Remark { By = neighbour, Room = ChatRoomType.Guild, With = house.Gid, Saying = text }
            .Plan(call.Now + call.Chance.Next(LeastSeconds, MostSeconds), call);
    }
}

using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A new player's first invitations, which may be drawn again until the player does something with what is there.</summary>
public sealed class FirstRoll
{
    /// <summary>Whom the latest draw brought: characters and postcards that were new...</summary>
    public List<string> Arrived { get; set; } = [];

    /// <summary>...and those who were there before, each as a token.</summary>
    public List<string> Tokens { get; set; } = [];

    public bool IsOver { get; set; }

    /// <summary>Called by all that spends, trains, equips or sells.</summary>
    public static void End(string uid, World world)
    {
        if (world.Find<FirstRoll>(uid) is not { IsOver: false } roll)
            return;
        roll.IsOver = true;
        world.Store(uid, roll);
    }

    /// <summary>Whoever crosses the lake with the player doesn't go with the others who came that time.</summary>
    public static void Keep(string name, string uid, World world)
    {
        if (world.Find<FirstRoll>(uid) is { } roll && roll.Arrived.Remove(name))
            world.Store(uid, roll);
    }

    public void TakeBack(Player player, World world)
    {
        foreach (var name in Arrived)
        {
            if (world.Find<MonsterInstance>(player.Uid, name) is not null)
            {
                world.Delete<MonsterInstance>(player.Uid, name);
                player.Record.CharactersEver--;
            }
            else
            {
                world.Delete<PostCardInstance>(player.Uid, name);
                player.Record.PostcardsEver--;
            }
        }
        foreach (var name in Tokens)
            player.Add(Stock.AwkTokens, name, -1);
        player.SaveRecord();
    }
}

using Duskmere;

namespace Nightlore.Server;

/// <summary>Who crosses the lake with a new player: one of four, once.</summary>
internal static class Companions
{
    public static void Join(string name, Call call)
    {
        var (player, known) = (call.Player, call.Content.Once(static x => x.Read<Dictionary<string, StartingCharacter>>("Server/Companions.json")));
        if (player.Record.Companion is not null)
            throw new Refusal(APIExceptionConstants.STARTER_ALREADY_CLAIMED);
        if (!known.TryGetValue(name, out var companion))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);

        player.Record.Companion = name;
        if (!player.Owns(name))
        {
            call.World.Store(player.Uid, companion.Dress(name), name);
            player.Record.CharactersEver++;
            call.World.Store(player.Uid, PlayerStart.FirstTeam(player));
        }
        player.SaveRecord();
    }
}

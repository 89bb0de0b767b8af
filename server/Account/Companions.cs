using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The first character of a new player: one of four, chosen once.</summary>
internal static class Companions
{
    private const int MostGreetings = 2;

    /// <summary>Neighbours from the companion's house greet the new player in the chat.</summary>
    public static void Introduce(Call call)
    {
        if (call.Player.Record.Companion is not { } companion || call.Content.Catalogues.Get<Monster>(companion)?.CharacterName is not { } person)
            return;
        var neighbours = House.All(call).Where(x => x.Icon == Constants.MobShortNameToTeam[person])
            .SelectMany(static x => x.Members!.Keys).Where(x => call.World.IsNeighbour(x));
        foreach (var neighbour in neighbours.Take(MostGreetings).ToArray())
            Ears.Greet("Companion.Arrived", neighbour, call.Player, call);
    }

    public static void Join(string name, Call call)
    {
        var (player, known) = (call.Player, call.Content.Once(static x => x.Read<Dictionary<string, StartingCharacter>>("Server/Companions.json")));
        if (player.Record.Companion is { } chosen)
            throw new Refusal(APIExceptionConstants.STARTER_ALREADY_CLAIMED, chosen);
        if (!known.TryGetValue(name, out var companion))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);

        player.Record.Companion = name;
        var joining = companion.Dress(name);
        if (call.World.All<MonsterInstance>(player.Uid).TryGetValue(name, out var here))
        {
            // The player has this character already: it gets at least the companion's level.
            (here.Xp, here.LimitBreak) = (Math.Max(here.Xp, joining.Xp), Math.Max(here.LimitBreak, joining.LimitBreak));
            joining = here;
            FirstRoll.Keep(name, player.Uid, call.World);
        }
        else
        {
            player.Record.CharactersEver++;
        }
        call.World.Store(player.Uid, joining, name);
        call.World.Store(player.Uid, PlayerStart.FirstTeam(player));
        player.SaveRecord();
    }
}

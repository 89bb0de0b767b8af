using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What a player's characters are worth. It is kept in step with them, because to reckon it takes a look at every piece that they wear.</summary>
public sealed class Powers
{
    /// <summary>What counts beside the characters: where it has changed, each is worth something else.</summary>
    public string Basis { get; set; } = "";

    public Dictionary<string, long> Characters { get; set; } = [];

    /// <summary>After a change of the player's things.</summary>
    /// <param name="changed">The characters that are new, others than before or gone.</param>
    internal static Powers Reckon(Powers? before, string basis, IEnumerable<string> changed, Player player, World world)
    {
        if (before?.Basis != basis)
            return new() { Basis = basis, Characters = world.All<MonsterInstance>(player.Uid).ToDictionary(static x => x.Key, x => player.PowerOf(x.Value)) };
        var now = new Powers { Basis = basis, Characters = new(before.Characters) };
        foreach (var name in changed)
        {
            if (world.Find<MonsterInstance>(player.Uid, name) is { } character)
                now.Characters[name] = player.PowerOf(character);
            else
                now.Characters.Remove(name);
        }
        return now;
    }
}

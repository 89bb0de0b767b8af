using Brindle.Battle;

namespace Nightlore.Server;

/// <summary>The powers of a player's characters. They are stored, because computing them reads every piece of equipment.</summary>
public sealed class Powers
{
    /// <summary>Everything else that the powers depend on. If it changes, all are computed again.</summary>
    public string Basis { get; set; } = "";

    public Dictionary<string, long> Characters { get; set; } = [];

    /// <summary>Updates the powers after a change.</summary>
    /// <param name="changed">Characters that were added, changed or deleted.</param>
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

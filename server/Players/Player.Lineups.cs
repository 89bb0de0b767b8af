using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

public sealed partial class Player
{
    /// <summary>The saved teams: all pages, and which of them each mode uses. Store the record after a change.</summary>
    public PlatoonsIncidental Lineups => world.Get<PlatoonsIncidental>(Uid);

    /// <summary>Everybody in the teams that the mode sends into a fight, in order; nobody where none is saved.</summary>
    public List<MonsterInstance> Lineup(PlatoonType type)
    {
        var (first, count) = type.NeededPlatoons();
        return [.. Enumerable.Range(first, count).SelectMany(x => Lineup(type, x))];
    }

    /// <summary>One team of the page that the mode uses.</summary>
    public List<MonsterInstance> Lineup(PlatoonType type, int index)
    {
        var page = Lineups.PlatoonPages?.GetValueOrDefault(Lineups.PlatoonTypeToPage.PageOf(type));
        return [.. (page?.GetPlatoon(index)?.Mobs ?? []).Select(x => world.Find<MonsterInstance>(Uid, x)).OfType<MonsterInstance>()];
    }

    /// <summary>Who stands there when others attack.</summary>
    public List<MonsterInstance> Defenders(PlatoonType type) =>
        Lineup(type) is { Count: > 0 } saved ? saved : StrongestCharacters(type.NeededPlatoons().Count * Constants.PLATOON_SIZE);

    /// <summary>For players who are attacked and have saved no team.</summary>
    public List<MonsterInstance> StrongestCharacters(int count) => [.. world.All<MonsterInstance>(Uid).Values.OrderByDescending(PowerOf).ThenBy(x => x.ModelType, StringComparer.Ordinal).Take(count)];
}

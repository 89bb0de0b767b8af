using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

public sealed partial class Player
{
    /// <summary>The saved teams: all pages, and which of them each mode uses. Store the record after a change.</summary>
    public PlatoonsIncidental Lineups => world.Get<PlatoonsIncidental>(Uid);

    /// <summary>Everybody in the teams that the mode sends into a fight, in order; nobody where none is saved. Only to look at.</summary>
    public List<MonsterInstance> Lineup(PlatoonType type)
    {
        var (first, count) = type.NeededPlatoons();
        return [.. Enumerable.Range(first, count).SelectMany(x => Lineup(type, x))];
    }

    /// <summary>One team of the page that the mode uses.</summary>
    public List<MonsterInstance> Lineup(PlatoonType type, int index) => [.. NamesIn(type, index).Select(x => world.See<MonsterInstance>(Uid, x)).OfType<MonsterInstance>()];

    private IEnumerable<string> NamesIn(PlatoonType type, int index) =>
        world.See<PlatoonsIncidental>(Uid) is { } lineups && lineups.PlatoonPages?.GetValueOrDefault(lineups.PlatoonTypeToPage.PageOf(type))?.GetPlatoon(index)?.Mobs is { } names ? names : [];

    /// <summary>The power of one team.</summary>
    public long PowerOf(PlatoonType type, int index)
    {
        var (sum, powers) = (0L, Powers);
        foreach (var name in NamesIn(type, index))
            sum += powers.GetValueOrDefault(name);
        return sum;
    }

    /// <summary>Who stands there when others attack.</summary>
    public List<MonsterInstance> Defenders(PlatoonType type) =>
        Lineup(type) is { Count: > 0 } saved ? saved : [.. WorthOfDefenders(type).Select(x => world.See<MonsterInstance>(Uid, x.Key)).OfType<MonsterInstance>()];

    /// <summary>The same as the lineup without a look at what they wear: who they are, and what each is worth.</summary>
    public List<KeyValuePair<string, long>> WorthOf(PlatoonType type)
    {
        var ((first, count), powers) = (type.NeededPlatoons(), Powers);
        return [.. Enumerable.Range(first, count).SelectMany(x => NamesIn(type, x)).Where(powers.ContainsKey).Select(x => KeyValuePair.Create(x, powers[x]))];
    }

    public List<KeyValuePair<string, long>> WorthOfDefenders(PlatoonType type) => WorthOf(type) is { Count: > 0 } saved
        ? saved
        : [.. Powers.OrderByDescending(static x => x.Value).ThenBy(static x => x.Key, StringComparer.Ordinal).Take(type.NeededPlatoons().Count * Constants.PLATOON_SIZE)];

    /// <summary>Also right after a change of them.</summary>
    public List<MonsterInstance> StrongestCharacters(int count) => [.. world.All<MonsterInstance>(Uid).Values.OrderByDescending(PowerOf).ThenBy(x => x.ModelType, StringComparer.Ordinal).Take(count)];
}

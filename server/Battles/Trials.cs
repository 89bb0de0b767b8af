using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Fights on trial, of which nobody hears. Each is fought once, however often a player looks at the opponents.</summary>
internal sealed class Trials
{
    private const int MostPairs = 20_000;

    private readonly ConcurrentDictionary<string, ConcurrentDictionary<int, bool>> known = [];

    /// <summary>As many as are asked for: whether the first side wins.</summary>
    public IEnumerable<bool> Of(ServerBattleConfig config, WorldContent content)
    {
        if (known.Count >= MostPairs)
            known.Clear();
        var results = known.GetOrAdd(Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(CommonUtils.Serialize(config)))), static _ => []);
        for (; ; config.Seed++)
            yield return results.GetOrAdd(config.Seed, _ => Fights.Decide(config, content) == config.P1);
    }
}

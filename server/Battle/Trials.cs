using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Fights on trial, of which nobody hears. Each is fought once, however many players with such a team look at the opponent.</summary>
internal sealed partial class Trials
{
    private const int MostPairs = 20_000;

    private readonly ConcurrentDictionary<string, ConcurrentDictionary<int, bool>> known = [];

    /// <summary>To ask the dictionary itself would hold up everybody who looks something up.</summary>
    private int pairs;

    /// <summary>As many as are asked for: whether the first side wins.</summary>
    public IEnumerable<bool> Of(ServerBattleConfig config, WorldContent content)
    {
        if (Volatile.Read(ref pairs) >= MostPairs)
        {
            known.Clear();
            Volatile.Write(ref pairs, 0);
        }
        var results = known.GetOrAdd(Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Names().Replace(CommonUtils.Serialize(config), "")))), _ =>
        {
            Interlocked.Increment(ref pairs);
            return [];
        });
        for (; ; config.Seed++)
            yield return results.GetOrAdd(config.Seed, _ => Fights.Decide(config, content) == config.P1);
    }

    /// <summary>Each piece of equipment has its own.</summary>
    [GeneratedRegex("\"ID\":\"[^\"]*\"")]
    private static partial Regex Names();
}

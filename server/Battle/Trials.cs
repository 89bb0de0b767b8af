using System.Buffers;
using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Fights on trial, of which nobody hears. Each is fought once, however many players with such a team look at the opponent.</summary>
internal sealed class Trials
{
    private const int MostPairs = 20_000;

    private static readonly JsonSerializerOptions withoutIds = CreateFormat();

    [ThreadStatic]
    private static ArrayBufferWriter<byte>? text;

    private readonly ConcurrentDictionary<UInt128, ConcurrentDictionary<int, bool>> known = [];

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
        var results = known.GetOrAdd(NameOf(config), _ =>
        {
            Interlocked.Increment(ref pairs);
            return [];
        });
        for (; ; config.Seed++)
            yield return results.GetOrAdd(config.Seed, _ => Fights.Decide(config, content) == config.P1);
    }

    private static UInt128 NameOf(ServerBattleConfig config)
    {
        text ??= new(1 << 16);
        text.ResetWrittenCount();
        using (var writer = new Utf8JsonWriter(text))
            JsonSerializer.Serialize(writer, config, withoutIds);
        Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
        SHA256.HashData(text.WrittenSpan, hash);
        return MemoryMarshal.Read<UInt128>(hash);
    }

    /// <summary>Each piece of equipment has an id of its own.</summary>
    private static JsonSerializerOptions CreateFormat()
    {
        var everything = new DefaultJsonTypeInfoResolver();
        everything.Modifiers.Add(static type =>
        {
            if (type.Properties.FirstOrDefault(static x => x.Name == nameof(AccessoryInstance.ID)) is { } id)
                type.Properties.Remove(id);
        });
        return new(CommonUtils.CreateOption_DontIgnoreDefaultProperties()) { DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault, TypeInfoResolver = everything };
    }
}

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
    private const int MostFights = 32;

    /// <summary>Whoever looks at many opponents keeps a core busy for a tenth of a second. Thousands who play need the others.</summary>
    private static readonly int mostAtOnce = Math.Max(2, Environment.ProcessorCount / 4);

    private static readonly JsonSerializerOptions withoutIds = CreateFormat();

    [ThreadStatic]
    private static ArrayBufferWriter<byte>? text;

    /// <summary>Who has won: a bit for each fight that is known, by its seed, and above it one for each that the first side has won.</summary>
    private readonly ConcurrentDictionary<UInt128, ulong> known = [];

    /// <summary>To ask the dictionary itself would hold up everybody who looks something up.</summary>
    private int pairs;

    private int looking;

    /// <summary>Whether there is time to try many.</summary>
    public bool Begin()
    {
        if (Interlocked.Increment(ref looking) <= mostAtOnce)
            return true;
        End();
        return false;
    }

    public void End() => Interlocked.Decrement(ref looking);

    /// <summary>As many as are asked for: whether the first side wins.</summary>
    public IEnumerable<bool> Of(ServerBattleConfig config, WorldContent content)
    {
        if (Volatile.Read(ref pairs) >= MostPairs)
        {
            known.Clear();
            Volatile.Write(ref pairs, 0);
        }
        var name = NameOf(config);
        for (; ; config.Seed++)
            yield return config.Seed < MostFights ? IsWon(name, config, content) : Fights.Decide(config, content) == config.P1;
    }

    private bool IsWon(UInt128 name, ServerBattleConfig config, WorldContent content)
    {
        var (fought, won) = (1UL << config.Seed, 1UL << MostFights + config.Seed);
        if (known.TryGetValue(name, out var results) && (results & fought) != 0)
            return (results & won) != 0;
        var isWon = Fights.Decide(config, content) == config.P1;
        known.AddOrUpdate(name, _ => Note(0), (_, others) => Note(others));
        return isWon;

        ulong Note(ulong others)
        {
            if (others == 0)
                Interlocked.Increment(ref pairs);
            return others | fought | (isWon ? won : 0);
        }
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

/*
 * Turns a dictionary keyed by monster objects into JSON, which System.Text.Json can't do by
 * itself, because it doesn't support such objects as dictionary keys.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Brindle.Battle;

/// <summary>Writes fixed stats under the names of their monsters. They are only ever read by people, in an error message.</summary>
internal sealed class OverrideStatsConverter : JsonConverter<Dictionary<MonsterInstance, Dictionary<BattleStats, long>>>
{
    public override Dictionary<MonsterInstance, Dictionary<BattleStats, long>> Read(
        ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        throw new NotSupportedException("Fixed stats belong to the monsters of a lineup in memory and can't be read back");
    }

    public override void Write(
        Utf8JsonWriter writer, Dictionary<MonsterInstance, Dictionary<BattleStats, long>> value, JsonSerializerOptions options)
    {
        // An array of objects with one property each keeps two monsters of the same ModelType
        // apart; a single object would repeat the property name.
        writer.WriteStartArray();
        foreach (var (monster, stats) in value)
        {
            writer.WriteStartObject();
            writer.WritePropertyName(monster.ModelType);
            JsonSerializer.Serialize(writer, stats, options);
            writer.WriteEndObject();
        }

        writer.WriteEndArray();
    }
}

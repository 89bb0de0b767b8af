using System.Text.Json.Nodes;

namespace Duskmere;

/// <summary>Names what a <see cref="JsonDelta"/> touches, as "Version" or "Castles/2/Owner": each place once, in the order of the difference.</summary>
public sealed class DiffPatchChangesBuilder
{
    private const int TextPatch = 2;

    /// <exception cref="InvalidOperationException">The difference contains a text patch, which isn't supported.</exception>
    public IReadOnlyList<string> FormatJson(string delta) => Format(JsonNode.Parse(delta));

    /// <inheritdoc cref="FormatJson"/>
    public IReadOnlyList<string> Format(JsonNode? delta)
    {
        var changes = new OrderedDictionary<string, bool>();
        Collect(delta, "");
        return changes.Keys;

        void Collect(JsonNode? node, string path)
        {
            if (node is JsonArray { Count: 3 } patch && patch[2]?.GetValue<int>() == TextPatch)
                throw new InvalidOperationException("JSON RFC 6902 does not support TextDiff.");
            if (node is JsonArray)
                changes.TryAdd(path, true);
            if (node is not JsonObject level)
                return;
            var isList = level.ContainsKey("_t");
            foreach (var (name, change) in level)
            {
                if (isList && name == "_t")
                    continue;
                // Removed items are listed under their former index, with "_" in front.
                var part = isList ? name.TrimStart('_') : name;
                Collect(change, path.Length == 0 ? part : $"{path}/{part}");
            }
        }
    }
}

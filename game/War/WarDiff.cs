using System.Globalization;
using System.Text.Json.Nodes;

namespace Nightlore;

/// <summary>The changes at one level of the war's state.</summary>
/// <param name="Patchable">False when the whole state was replaced, so anything may have changed.</param>
/// <param name="Diff">Null where this level is unchanged.</param>
public readonly record struct WarDiff(bool Patchable, JsonNode? Diff)
{
    public static WarDiff DontPatch => default;

    public bool FullUpdate => !Patchable;
    public bool Changed => FullUpdate || Diff is JsonObject { Count: > 0 } or JsonArray { Count: > 0 };

    public static WarDiff Of(JsonNode? diff) => new(true, diff);

    public bool HasChanged(string name) => FullUpdate || (Diff as JsonObject)?.ContainsKey(name) == true;

    public WarDiff NextProperty(string name) => FullUpdate ? DontPatch : Of((Diff as JsonObject)?[name]);

    /// <summary>The changed indexes of a list, in the order of the difference, without removed ones.</summary>
    public IEnumerable<(int Index, WarDiff Diff)> ChangedIndexes() => Diff is JsonObject list && list["_t"]?.GetValue<string>() == "a"
        ? list.Where(static x => x.Key[0] != '_').Select(static x => (int.Parse(x.Key, CultureInfo.InvariantCulture), Of(x.Value)))
        : [];
}

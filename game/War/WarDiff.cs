using System.Globalization;
using System.Text.Json.Nodes;

namespace Nightlore;

/// <summary>What has changed at one level of the war's state.</summary>
/// <param name="Patchable">Without it, anything may have changed.</param>
/// <param name="Diff">Nothing where this level stayed as it was.</param>
public readonly record struct WarDiff(bool Patchable, JsonNode? Diff)
{
    public static WarDiff DontPatch => default;

    public bool FullUpdate => !Patchable;
    public bool Changed => FullUpdate || Diff is JsonObject { Count: > 0 } or JsonArray { Count: > 0 };

    public static WarDiff Of(JsonNode? diff) => new(true, diff);

    public bool HasChanged(string name) => FullUpdate || (Diff as JsonObject)?.ContainsKey(name) == true;

    public WarDiff NextProperty(string name) => FullUpdate ? DontPatch : Of((Diff as JsonObject)?[name]);

    /// <summary>The changed places of a list, in the order in which they are told. What is gone isn't among them.</summary>
    public IEnumerable<(int Index, WarDiff Diff)> ChangedIndexes() => Diff is JsonObject list && list["_t"]?.GetValue<string>() == "a"
        ? list.Where(static x => x.Key[0] != '_').Select(static x => (int.Parse(x.Key, CultureInfo.InvariantCulture), Of(x.Value)))
        : [];
}

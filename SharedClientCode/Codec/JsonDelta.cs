using System.Globalization;
using System.Text.Json.Nodes;

namespace Duskmere;

/// <summary>
/// The difference between two JSON trees, as JSON. An object lists its changed members by name. An array has "_t": "a" and lists changed indices,
/// with "_" in front for removed items. [new] means added, [old, new] changed, and [old, 0, 0] removed.
/// </summary>
public static class JsonDelta
{
    private const string ListMark = "_t";

    /// <returns>Nothing where both are the same.</returns>
    public static JsonNode? Between(JsonNode? before, JsonNode? after) => (before, after) switch
    {
        (JsonObject x, JsonObject y) => Between(x, y),
        (JsonArray x, JsonArray y) => Between(x, y),
        _ => JsonNode.DeepEquals(before, after) ? null : (JsonNode)new JsonArray(before?.DeepClone(), after?.DeepClone()),
    };

    /// <summary>Applies a difference to a copy of the tree.</summary>
    /// <exception cref="InvalidDataException">The difference was not taken from this tree.</exception>
    public static JsonNode? Apply(JsonNode? before, JsonNode? delta) => delta switch
    {
        null => before,
        JsonArray { Count: 1 } added => added[0]?.DeepClone(),
        JsonArray { Count: 2 } changed => changed[1]?.DeepClone(),
        JsonObject x when x.ContainsKey(ListMark) => Apply(before as JsonArray ?? throw Foreign(x), x),
        JsonObject x => Apply(before as JsonObject ?? throw Foreign(x), x),
        _ => throw Foreign(delta),
    };

    private static JsonObject? Between(JsonObject before, JsonObject after)
    {
        JsonObject? delta = null;
        foreach (var (name, value) in before)
        {
            var change = after.TryGetPropertyValue(name, out var now) ? Between(value, now) : Gone(value);
            if (change is not null)
                (delta ??= [])[name] = change;
        }
        foreach (var (name, value) in after)
        {
            if (!before.ContainsKey(name))
                (delta ??= [])[name] = new JsonArray(value?.DeepClone());
        }
        return delta;
    }

    /// <summary>
    /// Arrays of equal length are compared item by item. Otherwise, everything between a common beginning and a common end counts as replaced.
    /// </summary>
    private static JsonObject? Between(JsonArray before, JsonArray after)
    {
        var delta = new JsonObject { [ListMark] = "a" };
        if (before.Count == after.Count)
        {
            for (var place = 0; place < after.Count; place++)
            {
                if (Between(before[place], after[place]) is { } change)
                    delta[Name(place)] = change;
            }
            return delta.Count == 1 ? null : delta;
        }

        var shorter = Math.Min(before.Count, after.Count);
        var (head, tail) = (0, 0);
        while (head < shorter && JsonNode.DeepEquals(before[head], after[head]))
            head++;
        while (tail < shorter - head && JsonNode.DeepEquals(before[^(tail + 1)], after[^(tail + 1)]))
            tail++;
        for (var place = head; place < before.Count - tail; place++)
            delta["_" + Name(place)] = Gone(before[place]);
        for (var place = head; place < after.Count - tail; place++)
            delta[Name(place)] = new JsonArray(after[place]?.DeepClone());
        return delta;
    }

    private static JsonObject Apply(JsonObject before, JsonObject delta)
    {
        var after = new JsonObject();
        foreach (var (name, value) in before)
        {
            if (!delta.TryGetPropertyValue(name, out var change))
                after[name] = value?.DeepClone();
            else if (!IsGone(change))
                after[name] = Owned(Apply(value, change));
        }
        foreach (var (name, change) in delta)
        {
            if (!before.ContainsKey(name))
                after[name] = Owned(Apply((JsonNode?)null, change));
        }
        return after;
    }

    private static JsonArray Apply(JsonArray before, JsonObject delta)
    {
        var items = before.ToList();
        foreach (var place in delta.Where(x => x.Key != ListMark && x.Key[0] == '_').Select(x => PlaceOf(x.Key[1..])).OrderDescending())
            items.RemoveAt(place);
        foreach (var (place, change) in delta.Where(x => x.Key[0] != '_').Select(x => (PlaceOf(x.Key), x.Value)).OrderBy(x => x.Item1))
        {
            if (change is JsonArray { Count: 1 } added)
                items.Insert(place, added[0]);
            else
                items[place] = Apply(items[place], change);
        }
        return [.. items.Select(Owned)];
    }

    private static JsonArray Gone(JsonNode? value) => new(value?.DeepClone(), 0, 0);

    private static bool IsGone(JsonNode? change) => change is JsonArray { Count: 3 };

    /// <summary>A copy, because a node can have only one parent.</summary>
    private static JsonNode? Owned(JsonNode? node) => node?.Parent is null ? node : node.DeepClone();

    private static string Name(int place) => place.ToString(CultureInfo.InvariantCulture);

    private static int PlaceOf(string name) => int.Parse(name, CultureInfo.InvariantCulture);

    private static InvalidDataException Foreign(JsonNode delta) => new($"This difference belongs to another tree: {delta.ToJsonString()}");
}

using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Sorts what can be pressed in reading order, from the top left to the bottom right. Objects that are together in a template
/// stay together, so that Tab goes through a whole column of buttons before it moves to the next one.
/// </summary>
internal static class ReadingOrder
{
    /// <summary>Objects that overlap by less count as being side by side.</summary>
    private const float Tolerance = 12;

    public static List<Selectable> Sort(List<Selectable> all)
    {
        var items = all.ConvertAll(static x => new Item(x));
        var sorted = new List<Selectable>(all.Count);
        Go(items, 0, sorted);
        return sorted;
    }

    /// <summary>The upright box of a rect on the screen.</summary>
    public static Rect BoxOf(RectTransform rect)
    {
        var (a, b) = (ScreenMapping.ToScreen(rect.TransformPoint(new(rect.Rect.Min, 0)), null),
            ScreenMapping.ToScreen(rect.TransformPoint(new(rect.Rect.Max, 0)), null));
        return Rect.FromMinMax(Vector2.Min(a, b), Vector2.Max(a, b));
    }

    private static void Go(List<Item> items, int depth, List<Selectable> sorted)
    {
        // Rows can be pressed and hold smaller buttons: the row comes first.
        foreach (var item in items.FindAll(x => x.Path.Count == depth))
        {
            sorted.Add(item.Selectable);
            items.Remove(item);
        }
        if (items.Count == 0)
            return;
        var groups = items.GroupBy(x => x.Path[depth]).Select(x => new Group([.. x], depth)).ToList();
        if (groups.Count == 1)
        {
            Go(groups[0].Items, depth + 1, sorted);
            return;
        }
        Part(groups, depth);
        Place(groups, group =>
        {
            if (group.Items.Count == 1)
                sorted.Add(group.Items[0].Selectable);
            else if (group.IsMixed)
                Place(group.Items.ConvertAll(x => new Group([x], depth)), x => sorted.Add(x.Items[0].Selectable));
            else
                Go(group.Items, depth + 1, sorted);
        });
    }

    /// <summary>Merges groups that overlap, and then sorts their objects by place alone. A single large object behind others counts by its middle.</summary>
    private static void Part(List<Group> groups, int depth)
    {
        for (var i = 0; i < groups.Count; i++)
        {
            if (groups[i].Items.Count == 1 && groups.Exists(x => x != groups[i] && groups[i].Overlaps(x)))
                groups[i].Box = new(groups[i].Box.Center.X, groups[i].Box.Center.Y, 0, 0);
        }
        for (var i = 0; i < groups.Count; i++)
        {
            for (var other = groups.FindIndex(i + 1, x => groups[i].Overlaps(x)); other >= 0; other = groups.FindIndex(i + 1, x => groups[i].Overlaps(x)))
            {
                groups[i] = new([.. groups[i].Items, .. groups[other].Items], depth) { IsMixed = true };
                groups.RemoveAt(other);
            }
        }
    }

    /// <summary>
    /// Takes the groups row by row, and from left to right in each row. If one group is as high as several beside it, these have rows of their own.
    /// </summary>
    private static void Place(List<Group> groups, Action<Group> take)
    {
        if (groups.Count == 1)
        {
            take(groups[0]);
            return;
        }
        if (Cut(groups, static x => -x.Box.YMax, static x => -x.Box.YMin) is { Count: > 1 } rows)
            rows.ForEach(x => Place(x, take));
        else if (Cut(groups, static x => x.Box.XMin, static x => x.Box.XMax) is { Count: > 1 } columns)
            columns.ForEach(x => Place(x, take));
        else
            groups.OrderByDescending(static x => x.Box.YMax).ThenBy(static x => x.Box.XMin).ToList().ForEach(take);
    }

    private static List<List<Group>> Cut(List<Group> groups, Func<Group, float> from, Func<Group, float> to)
    {
        var parts = new List<List<Group>>();
        var end = float.MinValue;
        foreach (var group in groups.OrderBy(from))
        {
            if (from(group) >= end - Tolerance)
                parts.Add([]);
            parts[^1].Add(group);
            end = Math.Max(end, to(group));
        }
        return parts;
    }

    private sealed class Item
    {
        private readonly Rect box;

        /// <summary>The views that may cut the item off, and their depth in the tree.</summary>
        private readonly List<(int Depth, Rect Box)> views = [];

        public Item(Selectable selectable)
        {
            (Selectable, box) = (selectable, BoxOf(selectable.SceneObject.Rect));
            for (var at = selectable.Transform; at is not null; at = at.Parent)
                Path.Insert(0, at);
            for (var i = 0; i < Path.Count; i++)
            {
                if (Path[i].SceneObject.GetComponent<IReveals>() is { } view)
                    views.Add((i, BoxOf(view.View)));
            }
        }

        public Selectable Selectable { get; }
        public List<Transform> Path { get; } = [];

        /// <summary>Returns the item's box as seen from outside: scrolled-away parts count as being at the edge of their view.</summary>
        public Rect BoxFrom(int depth)
        {
            var seen = box;
            foreach (var view in views)
            {
                if (view.Depth >= depth)
                    seen = Rect.FromMinMax(Vector2.Clamp(seen.Min, view.Box.Min, view.Box.Max), Vector2.Clamp(seen.Max, view.Box.Min, view.Box.Max));
            }
            return seen;
        }
    }

    private sealed class Group(List<Item> items, int depth)
    {
        public List<Item> Items => items;

        /// <summary>Whether the group was merged from groups that overlap.</summary>
        public bool IsMixed { get; init; }

        public Rect Box { get; set; } = items.Select(x => x.BoxFrom(depth)).Aggregate(static (a, b) => a.Union(b));

        public bool Overlaps(Group other) =>
            Math.Min(Box.XMax, other.Box.XMax) - Math.Max(Box.XMin, other.Box.XMin) > Tolerance
            && Math.Min(Box.YMax, other.Box.YMax) - Math.Max(Box.YMin, other.Box.YMin) > Tolerance;
    }
}

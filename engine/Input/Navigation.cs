using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Tab walks through what can be used, in reading order; arrows lead to the nearest thing on their side.</summary>
internal static class Navigation
{
    /// <summary>Sideways distance counts this many times.</summary>
    private const float AsideCost = 3;

    /// <summary>To the left and the right, what stands in the same row comes first, wide as the gap may be.</summary>
    private const float OtherRowCost = 1080;

    /// <summary>Up and down, what lies straight ahead comes first, unless something beside the way is much nearer.</summary>
    private const float OtherColumnCost = 700;

    /// <summary>The opposite arrow leads back over no more than this: else, what lies between is meant.</summary>
    private const float MostRemembered = 800;

    /// <summary>Rings and shadows of neighbours may touch.</summary>
    private const float Tolerance = 12;

    public static void SelectNext(EventSystem events, Host host, bool backwards)
    {
        var reachable = host.Part<SceneRenderer>().FindSelectables();
        if (reachable.Count == 0)
            return;
        var at = reachable.FindIndex(x => ReferenceEquals(x.SceneObject, events.Selected));
        // From a map, Tab goes on to what lies above it.
        var start = at >= 0 ? null : reachable.Find(IsFirst)?.SceneObject
            ?? (events.Selected?.GetComponent<TapShape>() is not null ? null : FindLatest(events, reachable) ?? FindBeginning(events.Questions.FindAll(static x => !x.IsScreen), reachable));
        if (start is not null)
        {
            events.Selected = start;
            return;
        }
        var first = reachable.FindIndex(IsContent);
        if (first < 0)
            first = Math.Max(reachable.FindIndex(static x => x.SceneObject.GetComponent<IWayBack>() is not null), 0);
        else if (SceneRenderer.IsBeside(reachable[first]))
            first = Math.Max(reachable.FindIndex(static x => x.SceneObject.GetComponent<IWayBack>() is null), 0);
        var next = at < 0 ? (backwards ? reachable.Count - 1 : first) : FindNext(reachable, at, backwards ? -1 : 1);
        events.Selected = reachable[next].SceneObject;
    }

    /// <summary>Arrows lead through a long list. Tab leaves it, or one would never come to what lies behind it.</summary>
    private static int FindNext(List<Selectable> reachable, int at, int step)
    {
        var row = FindRow(reachable[at].Transform, isOfLongList: true);
        var next = Step(at);
        while (row is not null && next != at && FindRow(reachable[next].Transform, isOfLongList: true) is { } other && !ReferenceEquals(other, row) && ReferenceEquals(other.Parent, row.Parent))
            next = Step(next);
        return next == at ? Step(at) : next;

        int Step(int from) => (from + step + reachable.Count) % reachable.Count;
    }

    /// <summary>The row of a list in which something stands.</summary>
    private static Transform? FindRow(Transform item, bool isOfLongList)
    {
        for (var at = item; at.Parent is { } around; at = around)
        {
            if (around.SceneObject.GetComponent<IPassedByTab>() is { } list && (list.IsPassed || !isOfLongList))
                return at;
        }
        return null;
    }

    /// <summary>The nearest thing on one side of another: inside of something, or anywhere in view. Behind the last button lies the map, and behind its last thing the buttons.</summary>
    /// <param name="lane">Of the former steps that way, if there are any.</param>
    public static SceneObject? FindToward(EventSystem events, SceneRenderer renderer, SceneObject from, Key key, SceneObject? within, Rect? lane = null)
    {
        var way = WayOf(key);
        var onMap = from.GetComponent<TapShape>();
        var start = onMap is null ? ReadingOrder.BoxOf(from.Rect) : onMap.FindBox() ?? default;
        var middle = onMap is null ? FindLane(from, key, lane) : start;
        var ahead = new List<(SceneObject Item, Rect Box, float Distance)>();
        var isInRow = false;
        var all = renderer.FindSelectables();
        // Only Tab leads from an open panel to the bar beside the screens, and only left and right to a page beside it.
        var panel = events.Questions.Find(x => !x.IsScreen && from.Transform.IsChildOf(x.Transform));
        foreach (var item in all)
        {
            if (ReferenceEquals(item.SceneObject, from) || panel is not null && !item.Transform.IsChildOf(panel.Transform) && (way.Y != 0 || SceneRenderer.IsBeside(item)))
                continue;
            var box = SeenFrom(from, item.Transform);
            isInRow |= Holds(item.Transform, box, from.Transform, start);
            // What lies aside on a row is reached from its side, so up and down lead from row to row.
            if ((within is null ? !renderer.IsReached(item) : !item.Transform.IsChildOf(within.Transform)) || way.Y != 0 && Holds(from.Transform, start, item.Transform, box) && Math.Abs(box.Center.X - start.Center.X) > Tolerance)
                continue;
            if (DistanceTo(way.Y != 0 ? LineOf(all, item, box, middle) : box, middle, way) is < float.MaxValue and var distance && (way.Y != 0 || IsBeside(from, middle, item.Transform, way)))
                ahead.Add((item.SceneObject, box, distance));
        }
        if (ahead.Count == 0 && middle != start)
            return FindToward(events, renderer, from, key, within);
        if (ahead.Count == 0)
            return onMap is not null || within is not null ? null : FindStop(events, x => DistanceTo(x, start, way) < float.MaxValue);
        var nearest = ahead.MinBy(static x => x.Distance);
        // A row may hold smaller buttons: from outside, the keyboard comes to the row itself.
        return isInRow ? nearest.Item : ahead.Find(x => x.Item != nearest.Item && Holds(x.Item.Transform, x.Box, nearest.Item.Transform, nearest.Box)).Item ?? nearest.Item;
    }

    /// <summary>Going up or down doesn't skip a line just because its only button is at its end.</summary>
    private static Rect LineOf(List<Selectable> all, Selectable item, Rect box, Rect start)
    {
        if (item.Transform.Parent is not RectTransform line || line.SceneObject.GetComponent<RowGroup>() is null || all.Exists(x => x != item && x.Transform.IsChildOf(line)))
            return box;
        var whole = ReadingOrder.BoxOf(line);
        return whole.XMin < start.XMax && whole.XMax > start.XMin ? Rect.FromMinMax(new(whole.XMin, box.YMin), new(whole.XMax, box.YMax)) : box;
    }

    /// <summary>Crossing something big keeps the row or column from which the player came.</summary>
    public static Rect FindLane(SceneObject from, Key arrow, Rect? lane)
    {
        var box = from.Transform is RectTransform ? ReadingOrder.BoxOf(from.Rect) : default;
        return lane is { } kept ? Narrow(box, kept, WayOf(arrow)) : box;
    }

    private static Rect Narrow(Rect box, Rect lane, Vector2 way)
    {
        var seen = way.Y != 0 ? Rect.FromMinMax(new(lane.XMin, box.YMin), new(lane.XMax, box.YMax)) : Rect.FromMinMax(new(box.XMin, lane.YMin), new(box.XMax, lane.YMax));
        // It may stand out a little.
        return box.Contains(seen.Center) && seen.Width <= box.Width && seen.Height <= box.Height ? seen : box;
    }

    /// <summary>Something can be pressed now, and is on that side, within the distance that a player remembers.</summary>
    public static bool IsToward(SceneRenderer renderer, SceneObject from, Key key, SceneObject other) =>
        from.Transform is RectTransform && other.GetComponent<Selectable>() is { IsRunning: true, IsInteractable: true } item && renderer.IsReached(item)
        && Vector2.Dot(ReadingOrder.BoxOf(other.Rect).Center - ReadingOrder.BoxOf(from.Rect).Center, WayOf(key)) is > 0 and < MostRemembered;

    private static Vector2 WayOf(Key arrow) => arrow switch
    {
        Key.Left => -Vector2.UnitX,
        Key.Right => Vector2.UnitX,
        Key.Up => Vector2.UnitY,
        Key.Down => -Vector2.UnitY,
        _ => throw new ArgumentOutOfRangeException(nameof(arrow), arrow, "Only arrows lead to a side."),
    };

    /// <summary>A row has a smaller button on it.</summary>
    private static bool Holds(Transform row, Rect rowBox, Transform item, Rect itemBox) =>
        rowBox.Width > itemBox.Width && rowBox.Grow(Tolerance) is var seen && seen.Contains(itemBox.Min) && seen.Contains(itemBox.Max)
        && (item.IsChildOf(row) || FindRow(row, isOfLongList: false) is { } line && item.IsChildOf(line));

    /// <summary>Where the player was last on a map, or where one begins there.</summary>
    private static SceneObject? FindStop(EventSystem events, Predicate<Rect> isMeant) =>
        events.Recent.Where(static x => x is { ActiveInHierarchy: true }).Concat(events.Entrances.Select(static x => x()))
            .FirstOrDefault(x => x?.GetComponent<TapShape>() is { } shape && IsReachedOnMap(events, shape) && isMeant(shape.FindBox()!.Value));

    /// <summary>Whether both are in the same row, or in columns side by side.</summary>
    private static bool IsBeside(SceneObject from, Rect start, Transform item, Vector2 way)
    {
        if (IsInRow(SeenFrom(from, item)))
            return true;
        for (var at = item.Parent; at is RectTransform && !from.Transform.IsChildOf(at); at = at.Parent)
        {
            var column = SeenFrom(from, at);
            if (IsInRow(column) && (way.X > 0 ? column.XMin - start.XMax : start.XMin - column.XMax) > -Tolerance)
                return true;
        }
        return false;

        bool IsInRow(Rect box) => Math.Min(box.YMax, start.YMax) - Math.Max(box.YMin, start.YMin) > Tolerance;
    }

    /// <summary>From outside, parts that a view cuts off count as being at its edge.</summary>
    private static Rect SeenFrom(SceneObject from, Transform item)
    {
        var box = ReadingOrder.BoxOf(item.SceneObject.Rect);
        for (var at = item.Parent; at is not null && !from.Transform.IsChildOf(at); at = at.Parent)
        {
            if (at.SceneObject.GetComponent<IReveals>() is { } view && ReadingOrder.BoxOf(view.View) is var seen)
                box = Rect.FromMinMax(Vector2.Clamp(box.Min, seen.Min, seen.Max), Vector2.Clamp(box.Max, seen.Min, seen.Max));
        }
        return box;
    }

    /// <summary>Where a view has turned a page, what now lies where the player was; at its ends the first or the last thing.</summary>
    public static SceneObject? FindAfter(SceneRenderer renderer, Key key, SceneObject view, Vector2 place)
    {
        var seen = renderer.FindSelectables().FindAll(x => x.Transform.IsChildOf(view.Transform) && renderer.IsReached(x));
        return key switch
        {
            Key.Home => seen.FirstOrDefault()?.SceneObject,
            Key.End => FindLastRow(seen),
            _ => seen.MinBy(x => Vector2.DistanceSquared(ReadingOrder.BoxOf(x.SceneObject.Rect).Center, place))?.SceneObject,
        };
    }

    /// <summary>A row may hold smaller buttons, which come after it.</summary>
    private static SceneObject? FindLastRow(List<Selectable> seen)
    {
        if (seen is not [var first, .., var last])
            return seen.FirstOrDefault()?.SceneObject;
        var row = last.Transform;
        while (row.Parent is { } parent && !first.Transform.IsChildOf(parent))
            row = parent;
        return seen.Find(x => x.Transform.IsChildOf(row))?.SceneObject;
    }

    /// <summary>No way back, and nothing that only stands above what the screen is for.</summary>
    private static bool IsContent(Selectable item) => item.SceneObject.GetComponent<IWayBack>() is null && item.SceneObject.GetComponentInParent<LaterByTab>() is null;

    /// <summary>No list cuts it off.</summary>
    private static bool IsWhole(Selectable item)
    {
        var box = ReadingOrder.BoxOf(item.SceneObject.Rect);
        for (var at = item.Transform.Parent; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<IReveals>() is { } view && ReadingOrder.BoxOf(view.View).Grow(Tolerance) is var seen && !(seen.Contains(box.Min) && seen.Contains(box.Max)))
                return false;
        }
        return true;
    }

    private static bool IsEntrance(Selectable item) => item.SceneObject.GetComponentInParent<EntranceByKeys>() is not null;

    private static bool IsFirst(Selectable item) => item.SceneObject.GetComponent<FirstByTab>() is { IsRunning: true };

    private static float DistanceTo(Rect box, Rect start, Vector2 way)
    {
        var side = new Vector2(Math.Abs(way.Y), Math.Abs(way.X));
        var ahead = way.X + way.Y > 0 ? Vector2.Dot(box.Min - start.Max, way) : Vector2.Dot(box.Max - start.Min, way);
        // From middle to middle, as something big often lies behind others. What stands on it lies on one side of its middle, too.
        var between = Vector2.Dot(box.Center - start.Center, way);
        if (between <= 0 || ahead < -Tolerance && !box.Overlaps(start))
            return float.MaxValue;
        var aside = Math.Max(Vector2.Dot(Vector2.Max(box.Min - start.Max, start.Min - box.Max), side), 0);
        // A column beside it may begin far below.
        if (way.X == 0 && aside > between + Vector2.Dot(start.Size, side))
            return float.MaxValue;
        // The middle of something big behind the start may lie only a little on this side, and far up or down.
        var turn = Math.Abs(Vector2.Dot(box.Center - start.Center, side)) * (box.Overlaps(start) ? 1 : 0.1f);
        return between + AsideCost * aside + turn + (aside == 0 ? 0 : way.Y == 0 ? OtherRowCost : OtherColumnCost);
    }

    /// <summary>
    /// When something has closed or opened, players who walk by keys go on where they were, or begin at the answer that a panel asks for, or at what the
    /// screen is for. Fields wait to be chosen: they would take every key.
    /// </summary>
    /// <param name="mayWait">For a main button that comes later than its page, or still rests.</param>
    public static SceneObject? FindPlace(EventSystem events, Host host, bool mayWait)
    {
        var renderer = host.Part<SceneRenderer>();
        var all = renderer.FindSelectables();
        var reachable = all.FindAll(static x => x.SceneObject.GetComponent<ITextTaker>() is null && x.SceneObject.GetComponentInParent<IGoesOn>() is null);
        var open = events.Questions.FindAll(x => all.Exists(item => item.Transform.IsChildOf(x.Transform)));
        var questions = open.FindAll(static x => !x.IsScreen);
        // What was pressed may rest until its answer has been read.
        if (events.Recent.Find(static x => x is { ActiveInHierarchy: true })?.GetComponent<Selectable>() is { IsRunning: true, IsInteractable: false } pressed)
        {
            if (pressed.SceneObject.GetComponentInChildren<RestsAWhile>() is { IsRunning: true } && renderer.IsReached(pressed))
                return pressed.SceneObject;
            if (mayWait)
                return null;
        }
        var former = events.FormerPlace?.Invoke(reachable);
        if (former is not null && !reachable.Exists(x => ReferenceEquals(x.SceneObject, former)))
        {
            if (mayWait)
                return null;
            former = null;
        }
        if ((former ?? FindLatest(events, reachable) ?? FindBeginning(questions, all)) is { } place)
            return place;
        // Where one comes to write, the first key leads into the field.
        if (open.Exists(x => (mayWait || x.IsNew) && x.IsWaiting(all)) || all.Exists(static x => IsFirst(x) && x.SceneObject.GetComponent<ITextTaker>() is not null))
            return null;
        foreach (var entrance in events.Entrances)
        {
            if (entrance() is { } stop && stop.GetComponent<TapShape>() is { } shape && IsReachedOnMap(events, shape))
                return stop;
        }
        var seen = reachable.FindAll(x => !SceneRenderer.IsBeside(x) && renderer.IsReached(x));
        return seen.Find(IsEntrance)?.SceneObject ?? seen.Find(IsFirst)?.SceneObject ?? renderer.FindResting()
            ?? FindAnswer(events.Questions, seen) ?? (seen.Find(static x => IsContent(x) && IsWhole(x)) ?? seen.Find(IsContent))?.SceneObject
            // Where all else would spend something, one begins at the way out.
            ?? seen.Find(x => questions.Exists(question => x.Transform.IsChildOf(question.Transform)) && x.SceneObject.GetComponent<IWayBack>() is not null)?.SceneObject;
    }

    /// <summary>Where the keyboard begins on a screen: at what it asks, or at its own content.</summary>
    public static SceneObject? FindEntrance(EventSystem events, Host host, SceneObject place)
    {
        var reachable = host.Part<SceneRenderer>().FindSelectables().FindAll(x => x.Transform.IsChildOf(place.Transform) && x.SceneObject.GetComponent<ITextTaker>() is null);
        return FindBeginning(events.Questions.FindAll(x => x.Transform.IsChildOf(place.Transform)), reachable)
            ?? (reachable.Find(IsFirst) ?? reachable.Find(IsContent))?.SceneObject;
    }

    /// <summary>The first thing of a list that was empty when its panel opened.</summary>
    public static SceneObject? FindLateEntrance(EventSystem events, Host host, SceneObject wayBack)
    {
        var renderer = host.Part<SceneRenderer>();
        return events.Questions.Find(x => wayBack.Transform.IsChildOf(x.Transform)) is { } panel
            ? renderer.FindSelectables().Find(x => IsEntrance(x) && x.Transform.IsChildOf(panel.Transform) && renderer.IsReached(x))?.SceneObject : null;
    }

    /// <summary>A panel that offers many ways names the one to begin at; so does one that asks for something precious.</summary>
    public static SceneObject? FindBeginning(List<AnswerByEnter> questions, List<Selectable> reachable) =>
        reachable.Find(x => (IsFirst(x) || IsEntrance(x)) && questions.Exists(question => x.Transform.IsChildOf(question.Transform)))?.SceneObject ?? FindAnswer(questions, reachable);

    private static SceneObject? FindAnswer(List<AnswerByEnter> questions, List<Selectable> reachable)
    {
        foreach (var question in questions)
        {
            if (question.FindAnswer(reachable) is { } answer)
                return answer;
        }
        return null;
    }

    /// <summary>Who comes back from a popup goes on where they were.</summary>
    private static SceneObject? FindLatest(EventSystem events, List<Selectable> reachable)
    {
        foreach (var item in events.Recent)
        {
            if (reachable.Exists(x => ReferenceEquals(x.SceneObject, item) && !SceneRenderer.IsBeside(x)))
                return item;
            if (FindGone(item) is { } gone && reachable.Find(x => StandsInPlaceOf(x, item, gone)) is { } successor)
                return successor.SceneObject;
            // A screen that still closes above it uncovers older places first.
            if (item is { ActiveInHierarchy: true } && item.GetComponent<TapShape>() is { } shape)
                return IsReachedOnMap(events, shape) ? item : null;
        }
        return null;
    }

    /// <summary>Of two buttons that take turns, or stand in rows that do, as one for letters and one for stones.</summary>
    private static bool StandsInPlaceOf(Selectable item, SceneObject former, Transform gone) =>
        IsContent(item) && item.Transform.IsChildOf(gone.Parent!) && ReadingOrder.BoxOf(item.SceneObject.Rect).Contains(ReadingOrder.BoxOf(former.Rect).Center);

    /// <summary>A button that was switched off, or the row in which it stands, while all around is still there.</summary>
    private static Transform? FindGone(SceneObject item)
    {
        var gone = item.ActiveSelf ? item.Transform.Parent : item.Transform;
        return gone is RectTransform { SceneObject.ActiveSelf: false, Parent: RectTransform { SceneObject.ActiveInHierarchy: true } } ? gone : null;
    }

    /// <summary>It stands on a map that no screen covers.</summary>
    public static bool IsReachedOnMap(EventSystem events, TapShape shape)
    {
        // Beside a narrower screen nothing takes a touch, and still the map isn't seen.
        if (shape.FindBox() is not { } box || !shape.SceneObject.Host.Part<GameScreen>().Area.Contains(box.Center))
            return false;
        var hits = new List<RaycastHit>();
        events.RaycastAll(box.Center, hits);
        return hits.Exists(x => ReferenceEquals(x.Object, shape.SceneObject)) && hits[0].Camera is not null;
    }
}

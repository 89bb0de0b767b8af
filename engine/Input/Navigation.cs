using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Finds the next object for the keyboard: Tab goes through all that can be used in reading order, and arrows go to the nearest object on their side.
/// </summary>
internal static class Navigation
{
    /// <summary>Distance to the side counts this many times as much as distance ahead.</summary>
    private const float AsideCost = 3;

    /// <summary>Added for objects in other rows, so that left and right prefer the same row, however wide the gap.</summary>
    private const float OtherRowCost = 1080;

    /// <summary>Added for objects that aren't straight ahead, so that up and down choose them only if they are much nearer.</summary>
    private const float OtherColumnCost = 700;

    /// <summary>The greatest distance over which the opposite arrow leads back to the former object. Beyond it, the nearest object is selected.</summary>
    private const float MaxRemembered = 800;

    /// <summary>Rings and shadows of neighbours may touch.</summary>
    private const float Tolerance = 12;

    public static void SelectNext(EventSystem events, Host host, bool backwards)
    {
        var reachable = host.Part<HitTester>().FindSelectables();
        if (reachable.Count == 0)
            return;
        var at = reachable.FindIndex(x => ReferenceEquals(x.SceneObject, events.Selected));
        // From a map, Tab moves to the buttons above it.
        var start = at >= 0 ? null : FindFirst(events.Questions, reachable)
            ?? (events.Selected?.GetComponent<TapShape>() is not null
                ? null
                : FindLatest(events, reachable) ?? FindBeginning(events.Questions.FindAll(static x => !x.IsScreen), reachable));
        if (start is not null)
        {
            events.Selected = start;
            return;
        }
        var first = reachable.FindIndex(IsContent);
        if (first < 0)
            first = Math.Max(reachable.FindIndex(static x => x.SceneObject.GetComponent<IWayBack>() is not null), 0);
        else if (HitTester.IsBeside(reachable[first]))
            first = Math.Max(reachable.FindIndex(static x => x.SceneObject.GetComponent<IWayBack>() is null), 0);
        var next = at < 0 ? (backwards ? reachable.Count - 1 : first) : FindNext(reachable, at, backwards ? -1 : 1);
        events.Selected = reachable[next].SceneObject;
    }

    /// <summary>Returns the object marked as the beginning; that of an open panel comes before that of its screen.</summary>
    private static SceneObject? FindFirst(List<AnswerByEnter> questions, List<Selectable> reachable) =>
        (reachable.Find(x => IsFirst(x) && questions.Exists(question => !question.IsScreen && x.Transform.IsChildOf(question.Transform)))
            ?? reachable.Find(IsFirst))?.SceneObject;

    /// <summary>
    /// Returns the index of the next object for Tab, which leaves a long list after one row: otherwise players would never reach what follows it.
    /// </summary>
    private static int FindNext(List<Selectable> reachable, int at, int step)
    {
        var row = FindRow(reachable[at].Transform, isOfLongList: true);
        var next = Step(at);
        while (row is not null && next != at && FindRow(reachable[next].Transform, isOfLongList: true) is { } other && !ReferenceEquals(other, row)
            && ReferenceEquals(other.Parent, row.Parent))
        {
            next = Step(next);
        }
        return next == at ? Step(at) : next;

        int Step(int from) => (from + step + reachable.Count) % reachable.Count;
    }

    /// <summary>Returns the list row that contains an object.</summary>
    private static Transform? FindRow(Transform item, bool isOfLongList)
    {
        for (var at = item; at.Parent is { } around; at = around)
        {
            if (around.SceneObject.GetComponent<IPassedByTab>() is { } list && (list.IsPassed || !isOfLongList))
                return at;
        }
        return null;
    }

    /// <summary>
    /// Returns the nearest object in the arrow's direction, inside of another or anywhere in view. Behind the last button follows the map, and vice versa.
    /// </summary>
    /// <param name="lane">The row or column of the last steps in this direction, if there were any.</param>
    public static SceneObject? FindToward(EventSystem events, HitTester hitTester, SceneObject from, Key key, SceneObject? within, Rect? lane = null)
    {
        var direction = DirectionOf(key);
        var onMap = from.GetComponent<TapShape>();
        var start = onMap is null ? ReadingOrder.BoxOf(from.Rect) : onMap.FindBox() ?? default;
        var middle = onMap is null ? FindLane(from, key, lane) : start;
        var ahead = new List<(SceneObject Item, Rect Box, float Distance)>();
        var isInRow = false;
        var all = hitTester.FindSelectables();
        // Only Tab leads from an open panel to the bar beside the screens, and only left and right to a page beside it.
        var panel = events.Questions.Find(x => !x.IsScreen && from.Transform.IsChildOf(x.Transform));
        foreach (var item in all)
        {
            if (ReferenceEquals(item.SceneObject, from)
                || panel is not null && !item.Transform.IsChildOf(panel.Transform) && (direction.Y != 0 || HitTester.IsBeside(item)))
            {
                continue;
            }
            var box = SeenFrom(from, item.Transform);
            isInRow |= Holds(item.Transform, box, from.Transform, start);
            // Buttons at the side of a row are reached by left and right, so up and down move from row to row.
            if ((within is null ? !hitTester.IsReached(item) : !item.Transform.IsChildOf(within.Transform))
                || direction.Y != 0 && Holds(from.Transform, start, item.Transform, box) && Math.Abs(box.Center.X - start.Center.X) > Tolerance)
            {
                continue;
            }
            if (DistanceTo(direction.Y != 0 ? LineOf(all, item, box, middle) : box, middle, direction) is < float.MaxValue and var distance
                && (direction.Y != 0 || IsBeside(from, middle, item.Transform, direction)))
            {
                ahead.Add((item.SceneObject, box, distance));
            }
        }
        if (ahead.Count == 0 && middle != start)
            return FindToward(events, hitTester, from, key, within);
        if (ahead.Count == 0)
            return onMap is not null || within is not null ? null : FindStop(events, x => DistanceTo(x, start, direction) < float.MaxValue);
        var nearest = ahead.MinBy(static x => x.Distance);
        // A row may contain smaller buttons: from outside, the keyboard reaches the row itself first.
        return isInRow
            ? nearest.Item
            : ahead.Find(x => x.Item != nearest.Item && Holds(x.Item.Transform, x.Box, nearest.Item.Transform, nearest.Box)).Item ?? nearest.Item;
    }

    /// <summary>Returns the box of the whole line for its only button, so that up and down don't skip the line if the button is at its end.</summary>
    private static Rect LineOf(List<Selectable> all, Selectable item, Rect box, Rect start)
    {
        if (item.Transform.Parent is not RectTransform line || line.SceneObject.GetComponent<RowGroup>() is null
            || all.Exists(x => x != item && x.Transform.IsChildOf(line)))
        {
            return box;
        }
        var whole = ReadingOrder.BoxOf(line);
        return whole.XMin < start.XMax && whole.XMax > start.XMin ? Rect.FromMinMax(new(whole.XMin, box.YMin), new(whole.XMax, box.YMax)) : box;
    }

    /// <summary>Returns the row or column in which the player moves. It stays the same while the player crosses a large object.</summary>
    public static Rect FindLane(SceneObject from, Key arrow, Rect? lane)
    {
        var box = from.Transform is RectTransform ? ReadingOrder.BoxOf(from.Rect) : default;
        return lane is { } kept ? Narrow(box, kept, DirectionOf(arrow)) : box;
    }

    private static Rect Narrow(Rect box, Rect lane, Vector2 direction)
    {
        var seen = direction.Y != 0
            ? Rect.FromMinMax(new(lane.XMin, box.YMin), new(lane.XMax, box.YMax))
            : Rect.FromMinMax(new(box.XMin, lane.YMin), new(box.XMax, lane.YMax));
        // The lane may extend a little beyond the box.
        return box.Contains(seen.Center) && seen.Width <= box.Width && seen.Height <= box.Height ? seen : box;
    }

    /// <summary>Whether an object can be pressed now and is in the arrow's direction, nearer than <see cref="MaxRemembered"/>.</summary>
    public static bool IsToward(HitTester hitTester, SceneObject from, Key key, SceneObject other) =>
        from.Transform is RectTransform && other.GetComponent<Selectable>() is { IsRunning: true, IsInteractable: true } item && hitTester.IsReached(item)
        && Vector2.Dot(ReadingOrder.BoxOf(other.Rect).Center - ReadingOrder.BoxOf(from.Rect).Center, DirectionOf(key)) is > 0 and < MaxRemembered;

    private static Vector2 DirectionOf(Key arrow) => arrow switch
    {
        Key.Left => -Vector2.UnitX,
        Key.Right => Vector2.UnitX,
        Key.Up => Vector2.UnitY,
        Key.Down => -Vector2.UnitY,
        _ => throw new ArgumentOutOfRangeException(nameof(arrow), arrow, "Only arrows lead to a side."),
    };

    /// <summary>Whether a row contains a smaller button.</summary>
    private static bool Holds(Transform row, Rect rowBox, Transform item, Rect itemBox) =>
        rowBox.Width > itemBox.Width && rowBox.Grow(Tolerance) is var seen && seen.Contains(itemBox.Min) && seen.Contains(itemBox.Max)
        && (item.IsChildOf(row) || FindRow(row, isOfLongList: false) is { } line && item.IsChildOf(line));

    /// <summary>Returns the object that was last selected on a map, or the one at which the keyboard begins there.</summary>
    private static SceneObject? FindStop(EventSystem events, Predicate<Rect> isMeant) =>
        events.Focus.Recent.Where(static x => x is { ActiveInHierarchy: true }).Concat(events.Focus.Entrances.Select(static x => x()))
            .FirstOrDefault(x => x?.GetComponent<TapShape>() is { } shape && IsReachedOnMap(events, shape) && isMeant(shape.FindBox()!.Value));

    /// <summary>Whether both are in the same row, or in columns side by side.</summary>
    private static bool IsBeside(SceneObject from, Rect start, Transform item, Vector2 direction)
    {
        if (IsInRow(SeenFrom(from, item)))
            return true;
        for (var at = item.Parent; at is RectTransform && !from.Transform.IsChildOf(at); at = at.Parent)
        {
            var column = SeenFrom(from, at);
            if (IsInRow(column) && (direction.X > 0 ? column.XMin - start.XMax : start.XMin - column.XMax) > -Tolerance)
                return true;
        }
        return false;

        bool IsInRow(Rect box) => Math.Min(box.YMax, start.YMax) - Math.Max(box.YMin, start.YMin) > Tolerance;
    }

    /// <summary>Returns an item's box. For a player outside of its list, parts that the list cuts off count as being at the list's edge.</summary>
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

    /// <summary>
    /// Returns the object to select after a list has scrolled: the first after Home, the last row after End, otherwise the one nearest to the former place.
    /// </summary>
    public static SceneObject? FindAfter(HitTester hitTester, Key key, SceneObject view, Vector2 place)
    {
        var seen = hitTester.FindSelectables().FindAll(x => x.Transform.IsChildOf(view.Transform) && hitTester.IsReached(x));
        return key switch
        {
            Key.Home => seen.FirstOrDefault()?.SceneObject,
            Key.End => FindLastRow(seen),
            _ => seen.MinBy(x => Vector2.DistanceSquared(ReadingOrder.BoxOf(x.SceneObject.Rect).Center, place))?.SceneObject,
        };
    }

    /// <summary>Returns the last row itself, not the smaller buttons that it may contain.</summary>
    private static SceneObject? FindLastRow(List<Selectable> seen)
    {
        if (seen is not [var first, .., var last])
            return seen.FirstOrDefault()?.SceneObject;
        var row = last.Transform;
        while (row.Parent is { } parent && !first.Transform.IsChildOf(parent))
            row = parent;
        return seen.Find(x => x.Transform.IsChildOf(row))?.SceneObject;
    }

    /// <summary>Whether an item is neither a way back nor marked as <see cref="LaterByTab"/>.</summary>
    private static bool IsContent(Selectable item) =>
        item.SceneObject.GetComponent<IWayBack>() is null && item.SceneObject.GetComponentInParent<LaterByTab>() is null;

    /// <summary>Whether no list cuts off a part of the item.</summary>
    private static bool IsWhole(Selectable item)
    {
        var box = ReadingOrder.BoxOf(item.SceneObject.Rect);
        for (var at = item.Transform.Parent; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<IReveals>() is { } view && ReadingOrder.BoxOf(view.View).Grow(Tolerance) is var seen
                && !(seen.Contains(box.Min) && seen.Contains(box.Max)))
            {
                return false;
            }
        }
        return true;
    }

    private static bool IsEntrance(Selectable item) => item.SceneObject.GetComponentInParent<EntranceByKeys>() is not null;

    private static bool IsFirst(Selectable item) => item.SceneObject.GetComponent<FirstByTab>() is { IsRunning: true };

    private static float DistanceTo(Rect box, Rect start, Vector2 direction)
    {
        var side = new Vector2(Math.Abs(direction.Y), Math.Abs(direction.X));
        var ahead = direction.X + direction.Y > 0 ? Vector2.Dot(box.Min - start.Max, direction) : Vector2.Dot(box.Max - start.Min, direction);
        // Measured from middle to middle, because a large object is often behind smaller ones, which are to one side of its middle.
        var between = Vector2.Dot(box.Center - start.Center, direction);
        if (between <= 0 || ahead < -Tolerance && !box.Overlaps(start))
            return float.MaxValue;
        var aside = Math.Max(Vector2.Dot(Vector2.Max(box.Min - start.Max, start.Min - box.Max), side), 0);
        // Objects that are farther to the side than ahead don't count: they belong to another column.
        if (direction.X == 0 && aside > between + Vector2.Dot(start.Size, side))
            return float.MaxValue;
        // The middle of a large object behind the start may be only a little on this side, but far up or down.
        var turn = Math.Abs(Vector2.Dot(box.Center - start.Center, side)) * (box.Overlaps(start) ? 1 : 0.1f);
        return between + AsideCost * aside + turn + (aside == 0 ? 0 : direction.Y == 0 ? OtherRowCost : OtherColumnCost);
    }

    /// <summary>
    /// Returns the object to select for keyboard players after something has closed or opened: the former one, the answer that a panel asks for, or the
    /// screen's main content. Text fields are left out, because they would use every key.
    /// </summary>
    /// <param name="mayWait">Whether null may be returned for now, because the main button appears later than its page or is still disabled.</param>
    public static SceneObject? FindPlace(EventSystem events, Host host, bool mayWait)
    {
        var hitTester = host.Part<HitTester>();
        var all = hitTester.FindSelectables();
        var reachable = all.FindAll(static x => x.SceneObject.GetComponent<ITextHandler>() is null && x.SceneObject.GetComponentInParent<IGoesOn>() is null);
        var open = events.Questions.FindAll(x => all.Exists(item => item.Transform.IsChildOf(x.Transform)));
        var questions = open.FindAll(static x => !x.IsScreen);
        // The pressed button may be disabled until the player has read the answer.
        if (events.Focus.Recent.Find(static x => x is { ActiveInHierarchy: true })?.GetComponent<Selectable>() is
            {
                IsRunning: true,
                IsInteractable: false
            } pressed)
        {
            if (pressed.SceneObject.GetComponentInChildren<RestsAWhile>() is { IsRunning: true } && hitTester.IsReached(pressed))
                return pressed.SceneObject;
            if (mayWait)
                return null;
        }
        var former = events.Focus.IsLeftBehind ? null : events.Focus.FormerPlace?.Invoke(reachable);
        if (former is not null && !reachable.Exists(x => ReferenceEquals(x.SceneObject, former)))
        {
            if (mayWait)
                return null;
            // A list may still scroll to it, unless it was only a sign.
            if (former.GetComponent<Selectable>() is null || FindRow(former.Transform, isOfLongList: false) is null)
                former = null;
        }
        if ((former ?? FindLatest(events, reachable) ?? FindBeginning(questions, all)) is { } place)
            return place;
        // On screens for writing, the first key selects the text field.
        if (open.Exists(x => (mayWait || x.IsNew) && x.IsWaiting(all))
            || all.Exists(static x => IsFirst(x) && x.SceneObject.GetComponent<ITextHandler>() is not null))
        {
            return null;
        }
        foreach (var entrance in events.Focus.Entrances)
        {
            if (entrance() is { } stop && stop.GetComponent<TapShape>() is { } shape && IsReachedOnMap(events, shape))
                return stop;
        }
        var seen = reachable.FindAll(x => !HitTester.IsBeside(x) && hitTester.IsReached(x));
        return seen.Find(IsEntrance)?.SceneObject ?? seen.Find(IsFirst)?.SceneObject ?? hitTester.FindResting()
            ?? FindAnswer(events.Questions, seen) ?? (seen.Find(static x => IsContent(x) && IsWhole(x)) ?? seen.Find(IsContent))?.SceneObject
            // If all other buttons would spend something, the keyboard begins at the way back.
            ?? seen.Find(x => questions.Exists(question => x.Transform.IsChildOf(question.Transform))
                && x.SceneObject.GetComponent<IWayBack>() is not null)?.SceneObject;
    }

    /// <summary>Returns the object at which the keyboard begins on a screen: the answer to its question, or its own content.</summary>
    public static SceneObject? FindEntrance(EventSystem events, Host host, SceneObject place)
    {
        var reachable = host.Part<HitTester>().FindSelectables()
            .FindAll(x => x.Transform.IsChildOf(place.Transform) && x.SceneObject.GetComponent<ITextHandler>() is null);
        return FindBeginning(events.Questions.FindAll(x => x.Transform.IsChildOf(place.Transform)), reachable)
            ?? (reachable.Find(IsFirst) ?? reachable.Find(IsContent))?.SceneObject;
    }

    /// <summary>Returns the first object of a list that was empty when its panel opened.</summary>
    public static SceneObject? FindLateEntrance(EventSystem events, Host host, SceneObject wayBack)
    {
        var hitTester = host.Part<HitTester>();
        return events.Questions.Find(x => wayBack.Transform.IsChildOf(x.Transform)) is { } panel
            ? hitTester.FindSelectables().Find(x => IsEntrance(x) && x.Transform.IsChildOf(panel.Transform) && hitTester.IsReached(x))?.SceneObject : null;
    }

    /// <summary>Returns the object at which the keyboard begins on a panel: the one that is marked as its beginning, or else its answer.</summary>
    public static SceneObject? FindBeginning(List<AnswerByEnter> questions, List<Selectable> reachable) =>
        reachable.Find(x => (IsFirst(x) || IsEntrance(x)) && questions.Exists(question => x.Transform.IsChildOf(question.Transform)))?.SceneObject
            ?? FindAnswer(questions, reachable);

    private static SceneObject? FindAnswer(List<AnswerByEnter> questions, List<Selectable> reachable)
    {
        foreach (var question in questions)
        {
            if (question.FindAnswer(reachable) is { } answer)
                return answer;
        }
        return null;
    }

    /// <summary>Returns the object that was selected before a popup opened, or the one that has replaced it.</summary>
    private static SceneObject? FindLatest(EventSystem events, List<Selectable> reachable)
    {
        foreach (var item in events.Focus.Recent)
        {
            if (reachable.Exists(x => ReferenceEquals(x.SceneObject, item) && !HitTester.IsBeside(x)))
                return item;
            if (FindGone(item) is { } gone && reachable.Find(x => StandsInPlaceOf(x, item, gone)) is { } successor)
                return successor.SceneObject;
            // A screen that still closes above it uncovers older places first.
            if (item is { ActiveInHierarchy: true } && item.GetComponent<TapShape>() is { } shape)
                return IsReachedOnMap(events, shape) ? item : null;
        }
        return null;
    }

    /// <summary>Whether an item has appeared in place of a button that was switched off.</summary>
    private static bool StandsInPlaceOf(Selectable item, SceneObject former, Transform gone) =>
        IsContent(item) && item.Transform.IsChildOf(gone.Parent!) && ReadingOrder.BoxOf(item.SceneObject.Rect).Contains(ReadingOrder.BoxOf(former.Rect).Center);

    /// <summary>Returns the part that was switched off, the button or its row, if everything around it is still there.</summary>
    private static Transform? FindGone(SceneObject item)
    {
        var gone = item.ActiveSelf ? item.Transform.Parent : item.Transform;
        return gone is RectTransform { SceneObject.ActiveSelf: false, Parent: RectTransform { SceneObject.ActiveInHierarchy: true } } ? gone : null;
    }

    /// <summary>Whether the shape is on a map that no screen covers.</summary>
    public static bool IsReachedOnMap(EventSystem events, TapShape shape)
    {
        // Beside a screen that is narrower than the window, nothing takes touches, but the map isn't visible there either.
        if (shape.FindBox() is not { } box || !shape.SceneObject.Host.Part<GameScreen>().Area.Contains(box.Center))
            return false;
        var hits = new List<RaycastHit>();
        events.RaycastAll(box.Center, hits);
        return hits.Exists(x => ReferenceEquals(x.Object, shape.SceneObject)) && hits[0].Camera is not null;
    }
}

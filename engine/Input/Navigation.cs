namespace Nightlore.Engine;

/// <summary>Tab walks through what can be used, from the top left to the bottom right of the nearest screen.</summary>
internal static class Navigation
{
    public static void SelectNext(EventSystem events, Host host, bool backwards)
    {
        var reachable = host.Part<SceneRenderer>().FindSelectables();
        if (reachable.Count == 0)
            return;
        var at = reachable.FindIndex(x => ReferenceEquals(x.SceneObject, events.Selected));
        if (at < 0 && (reachable.Find(static x => x.SceneObject.GetComponent<FirstByTab>() is not null)?.SceneObject ?? FindLatest(events, reachable)) is { } latest)
        {
            events.Selected = latest;
            return;
        }
        var next = at < 0 ? (backwards ? reachable.Count - 1 : 0) : (at + (backwards ? -1 : 1) + reachable.Count) % reachable.Count;
        events.Selected = reachable[next].SceneObject;
    }

    /// <summary>Who comes back from a popup goes on where they were.</summary>
    private static SceneObject? FindLatest(EventSystem events, List<Selectable> reachable)
    {
        foreach (var item in events.Recent)
        {
            if (reachable.Exists(x => ReferenceEquals(x.SceneObject, item) && !SceneRenderer.IsBeside(x)))
                return item;
        }
        return null;
    }
}

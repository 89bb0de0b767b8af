using Nightlore.Engine;

namespace Brindle;

/// <summary>Something that arrow and page keys move.</summary>
public interface IKeyScrolled
{
    /// <summary>False leaves the key to what lies further out.</summary>
    bool ScrollByKey(Key key);
}

/// <summary>Sends keys that nothing selected used to the list around the selection, and what that leaves to the one under the pointer.</summary>
public sealed class ScrollKeys
{
    private readonly EventSystem events;

    public ScrollKeys(Host host)
    {
        events = host.Part<EventSystem>();
        events.KeyPressed += Press;
        events.Walked += Reveal;
    }

    private static void Reveal(SceneObject item)
    {
        for (var at = item.Transform; at is not null && at.TryGetAncestor<ScrollViewBase>(out var view); at = view.Transform)
            view.Reveal(item.Rect);
    }

    private void Press(KeyInput input)
    {
        if (input.Key is not (Key.Left or Key.Right or Key.Up or Key.Down or Key.Home or Key.End or Key.PageUp or Key.PageDown))
            return;
        if (!Scroll(events.Selected, input.Key))
            Scroll(events.PointerOf(0).Hovered.Live(), input.Key);
    }

    private static bool Scroll(SceneObject? from, Key key)
    {
        for (var at = EventSystem.FindTaker<IKeyScrolled>(from)?.Transform; at is not null; at = EventSystem.FindTaker<IKeyScrolled>(at.Parent?.SceneObject)?.Transform)
        {
            if (at.SceneObject.GetComponent<IKeyScrolled>()!.ScrollByKey(key))
                return true;
        }
        return false;
    }
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Remembers where the ring was on each screen, for when the player comes back.</summary>
public sealed partial class PopupFactory
{
    private readonly Dictionary<PopupAssetReferenceSetting, PlaceByKeys> formerPlaces = [];
    private PopupAssetReferenceSetting? awaited;

    /// <summary>Announces that a closed screen opens again on the way back, so that the ring returns to its place.</summary>
    public void ExpectBack(PopupAssetReferenceSetting screen) => awaited = screen;

    /// <summary>Home is always built anew, so its place needs no announcement.</summary>
    private PlaceByKeys? TakeFormerPlace(PopupAssetReferenceSetting screen)
    {
        if (screen == awaited)
            awaited = null;
        else if (screen != settings.Home)
            return null;
        return formerPlaces.GetValueOrDefault(screen);
    }

    private void FollowKeys()
    {
        var focus = host.Part<EventSystem>().Focus;
        focus.Chosen += RememberPlace;
        focus.FormerPlace = FindFormerPlace;
    }

    private void LeaveKeys()
    {
        var focus = host.Part<EventSystem>().Focus;
        focus.Chosen -= RememberPlace;
        if (focus.FormerPlace == FindFormerPlace)
            focus.FormerPlace = null;
    }

    /// <summary>Buttons of the header and the navigation bar count for the screen on top.</summary>
    private void RememberPlace(SceneObject item)
    {
        if (item.Transform is not RectTransform || stack.Pinned.Exists(x => Holds(x, item) && x.Popup is not IVisualNavigationBar))
            return;
        var entry = stack.Entries.FirstOrDefault(x => Holds(x, item));
        if (entry is null && item.GetComponentInParent<BesideScreens>() is not null)
            entry = stack.Entries.FirstOrDefault(x => !stack.IsLeaving(x));
        if (entry?.Popup.Live() is not { } view)
            return;
        formerPlaces[entry.Setting] = entry.Place = new(item, view.SceneObject);
    }

    private SceneObject? FindFormerPlace(List<Selectable> reachable)
    {
        if (stack.Entries.FirstOrDefault(x => !stack.IsLeaving(x)) is not { Popup: { } view } top || view.IsNullEngineObj())
            return null;
        return top.Place?.Find(view.SceneObject, reachable);
    }

    private static bool Holds(PopupStackEntry entry, SceneObject item) =>
        entry.Popup.Live() is { } view && item.Transform.IsChildOf(view.SceneObject.Transform);
}

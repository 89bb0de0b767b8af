using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Whoever walks by keys and comes back to a screen stands where they left it.</summary>
public sealed partial class PopupFactory
{
    private readonly Dictionary<PopupAssetReferenceSetting, PlaceByKeys> formerPlaces = [];
    private PopupAssetReferenceSetting? awaited;

    /// <summary>This screen was closed meanwhile, but the player comes back to it.</summary>
    public void ExpectBack(PopupAssetReferenceSetting screen) => awaited = screen;

    /// <summary>Home is built anew whenever somebody comes back to it.</summary>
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
        var events = host.Part<EventSystem>();
        events.Chosen += RememberPlace;
        events.FormerPlace = FindFormerPlace;
    }

    private void LeaveKeys()
    {
        var events = host.Part<EventSystem>();
        events.Chosen -= RememberPlace;
        if (events.FormerPlace == FindFormerPlace)
            events.FormerPlace = null;
    }

    /// <summary>The bars belong to whichever screen is above them now.</summary>
    private void RememberPlace(SceneObject item)
    {
        if (item.Transform is not RectTransform || pinnedPopups.Exists(x => Holds(x, item) && x.Popup is not IVisualNavigationBar))
            return;
        var entry = popupStack.FirstOrDefault(x => Holds(x, item));
        if (entry is null && item.GetComponentInParent<BesideScreens>() is not null)
            entry = popupStack.FirstOrDefault(x => !IsLeaving(x));
        if (entry?.Popup.Live() is not { } view)
            return;
        formerPlaces[entry.Setting] = entry.Place = new(item, view.SceneObject);
    }

    private SceneObject? FindFormerPlace(List<Selectable> reachable)
    {
        if (popupStack.FirstOrDefault(x => !IsLeaving(x)) is not { Popup: { } view } top || view.IsNullEngineObj())
            return null;
        return top.Place?.Find(view.SceneObject, reachable);
    }

    private static bool Holds(PopupStackEntry entry, SceneObject item) => entry.Popup.Live() is { } view && item.Transform.IsChildOf(view.SceneObject.Transform);
}

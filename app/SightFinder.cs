using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>Finds what belongs beside the present screen, or beside the one to which a screen that fills the whole window leads back.</summary>
internal sealed class SightFinder
{
    /// <summary>Backgrounds for screens without one of their own, by the folder of their templates.</summary>
    private static readonly Dictionary<string, string> placesOfFeatures = new()
    {
        ["Shops"] = "harbour", ["Bag"] = "canal", ["VIP"] = "canal",
        ["Stories"] = "library", ["Stories/Event"] = "harbour", ["Dialogue"] = "library", ["StoryChat"] = "library", ["MangaSequences"] = "lake",
        ["Missions"] = "library", ["Mail"] = "library",
        ["TeamManagement"] = "forest", ["Training"] = "forest", ["Characters"] = "forest", ["Equipment"] = "forest",
        ["Raids"] = "rooftops", ["Tower"] = "rooftops", ["ClusterArena"] = "rooftops", ["Houses"] = "commonroom",
        ["War"] = "forest", ["Owned"] = "forest", ["Comments"] = "library",
        ["Arena"] = "academy", ["Campus"] = "academy", ["Friends"] = "academy", ["Account"] = "academy", ["Specials"] = "academy",
        ["Rankings"] = "academy", ["Rhythm"] = "academy", ["Prologue"] = "lake", ["Summon"] = "forest", ["Relationships"] = "academy",
        ["Reminders"] = "academy", ["Legal"] = "academy",
    };

    /// <summary>The surroundings of each place where fights happen.</summary>
    private static readonly Dictionary<string, string> battlefields = new()
    {
        ["battlestreet"] = "academy", ["battleharbour"] = "harbour", ["battleforest"] = "forest", ["battleroof"] = "rooftops",
        ["battlelibrary"] = "library", ["battlecellar"] = "cellardoor",
    };

    private readonly List<Image> pictures = [];
    private readonly List<PlaceFrame> frames = [];

    /// <summary>Returns null if only screens are open that fill the whole window, or if the next screen isn't known yet.</summary>
    public WindowSight? Find()
    {
        WindowSight? found = null;
        if (GameLifetimeScope.FindFast()?.Container?.Resolve<PopupFactory>() is { } popups)
            popups.FindTopEntry(
                x => x.View is LoadingScreenView || (found = SightOf(popups, x) is { } seen ? seen with { Bar = FindBar(popups, x.View) } : null) is not null);
        return found;
    }

    /// <summary>
    /// The screen's own wish counts: when it opens, the bar is still as the screen before wanted it, and below another screen it may be hidden.
    /// </summary>
    private static float FindBar(PopupFactory popups, IVisualCanvasBase? screen)
    {
        if (popups.GetVisualNavigationBar() is not { } bar || !(bar.SortingOrder > screen?.AttachedCanvas?.SortingOrder))
            return 0;
        var isShown = screen.SceneObject.GetComponent<NavigationBarAttachmentSettings>()?.HideNavBar switch
        {
            BooleanStack.On => false,
            BooleanStack.Off => true,
            _ => bar.SceneObject.ActiveInHierarchy,
        };
        return isShown ? bar.NavHeight : 0;
    }

    /// <summary>Null for popups that leave the screen below visible.</summary>
    private WindowSight? SightOf(PopupFactory popups, IPopupFactoryStackEntry entry) => entry.View.Live() switch
    {
        null or IPassingNote => null,
        // With two columns, the list's background continues behind it.
        var view when popups.FindPlace(view) > 0 => null,
        // What fills the whole window itself leads back to the screen below.
        var wide when wide.SceneObject.GetComponent<TakesWindow>() is { OnlyDims: false } => null,
        // A popup keeps the background and the bar of the screen below.
        var box when box.SceneObject.GetComponent<NavigationBarAttachmentSettings>()?.HideNavBar == BooleanStack.Inherit => null,
        var view => FindFrame(popups, view) ?? SightOf(FindPicture(view)) ?? FindGround(popups, entry.Settings.Address.Split('/')),
    };

    private static WindowSight? SightOf(string? place) => place is null ? null : new(battlefields.GetValueOrDefault(place, place));

    private static WindowSight? FindGround(PopupFactory popups, string[] path) =>
        SightOf(placesOfFeatures.GetValueOrDefault(string.Join('/', path.Take(2))) ?? placesOfFeatures.GetValueOrDefault(path[0])) is { } found
            ? found with { Columns = popups.Columns, Ground = path[0] == "MangaSequences" ? "comic" : "screen" }
            : null;

    private static string? NameOf(string? picture) => picture?.Split('_', 2) is ["uibg" or "Wide", var name] ? name : null;

    /// <summary>A place shown in a part of the screen. In a list, it may scroll out of view.</summary>
    private WindowSight? FindFrame(PopupFactory popups, IVisualCanvasBase view)
    {
        frames.Clear();
        view.SceneObject.GetComponentsInChildren(frames);
        var shown = frames.Find(static x => x.Place.SceneObject.ActiveInHierarchy && NameOf(x.Place.Sprite?.Name) is not null && !x.IsInList);
        // The screen may still be moving in.
        if (shown is null || view.SceneObject.GetComponent<ViewFrame>()?.Moved is not { } screen)
            return null;
        return new(NameOf(shown.Place.Sprite?.Name)!)
        {
            Columns = popups.Columns,
            Frame = AreaOf(shown),
            Picture = AreaOf(shown.Place),
            Light = shown.Place.Color,
            Shades = [.. shown.Shades.Select(x => (x.Style, AreaOf(x)))],
        };

        Rect AreaOf(Component part)
        {
            var rect = part.SceneObject.Rect;
            var (low, high) = (screen.InverseTransformPoint(rect.TransformPoint(new(rect.Rect.Min, 0))),
                screen.InverseTransformPoint(rect.TransformPoint(new(rect.Rect.Max, 0))));
            return new(MathF.Round(low.X - screen.Rect.X), MathF.Round(low.Y - screen.Rect.Y), MathF.Round(high.X - low.X), MathF.Round(high.Y - low.Y));
        }
    }

    /// <summary>A place that fills the whole screen.</summary>
    private string? FindPicture(IVisualCanvasBase view)
    {
        pictures.Clear();
        view.SceneObject.GetComponentsInChildren(pictures);
        foreach (var picture in pictures)
        {
            if (picture.SceneObject.ActiveInHierarchy && picture.SceneObject.Rect.Rect.Width >= GameScreen.Width && NameOf(picture.Sprite?.Name) is { } name
                && picture.SceneObject.Transform.Parent is RectTransform { Height: >= GameScreen.MinHeight }
                && picture.SceneObject.GetComponentInParent<ScrollViewBase>() is null)
            {
                return name;
            }
        }
        return null;
    }
}

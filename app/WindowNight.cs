using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>Paints both sides of a wide window: the background of the present screen continues there, darker.</summary>
internal sealed class WindowNight(Host host)
{
    private const double SecondsBetweenLooks = 0.15;

    /// <summary>Seconds before the sides are painted for the first time. Home opens first and fills the whole window itself, and painting would slow down its fade.</summary>
    private const double SecondsBeforeFirst = 2;

    private const float BarEdge = 2;

    /// <summary>Rows of pixels at the lower edge of a place that are stretched downwards to continue its floor.</summary>
    private const float FloorRows = 2;

    /// <summary>The background if none is known.</summary>
    private const string FirstPlace = "harbour";

    private static readonly Color moonlight = Color.Parse("7C91A6");

    /// <summary>Backgrounds for screens without one of their own, by the folder of their templates.</summary>
    private static readonly Dictionary<string, string> placesOfFeatures = new()
    {
        ["Shops"] = "harbour", ["Bag"] = "canal", ["VIP"] = "canal",
        ["Stories"] = "library", ["Stories/Event"] = "harbour", ["Dialogue"] = "library", ["StoryChat"] = "library", ["MangaSequences"] = "lake", ["Missions"] = "library", ["Mail"] = "library",
        ["TeamManagement"] = "forest", ["Training"] = "forest", ["Characters"] = "forest", ["Equipment"] = "forest",
        ["Raids"] = "rooftops", ["Tower"] = "rooftops", ["ClusterArena"] = "rooftops", ["Houses"] = "commonroom", ["War"] = "forest", ["Owned"] = "forest", ["Comments"] = "library",
        ["Arena"] = "academy", ["Campus"] = "academy", ["Friends"] = "academy", ["Account"] = "academy", ["Specials"] = "academy",
        ["Rankings"] = "academy", ["Rhythm"] = "academy", ["Prologue"] = "lake", ["Summon"] = "forest", ["Relationships"] = "academy", ["Reminders"] = "academy", ["Legal"] = "academy",
    };

    /// <summary>The surroundings of each place where fights happen.</summary>
    private static readonly Dictionary<string, string> battlefields = new()
    {
        ["battlestreet"] = "academy", ["battleharbour"] = "harbour", ["battleforest"] = "forest", ["battleroof"] = "rooftops", ["battlelibrary"] = "library", ["battlecellar"] = "cellardoor",
    };

    private readonly List<Image> pictures = [];
    private readonly List<PlaceFrame> frames = [];
    private AssetHandle<Texture> around;
    private Sight sight = new("");

    public void Paint(Painter painter, Rect window, Rect screen)
    {
        if (around.Result is not { IsValid: true } picture)
            return;
        if (sight.Frame.Height > 0)
            PaintFrame(painter, window, screen, picture);
        else
            PaintAround(painter, window, screen, picture);
        // With two columns, the navigation bar belongs to the list.
        if (sight.Bar > 0 && sight.Columns.First == sight.Columns.Last)
            PaintBar(painter, window, screen.Width / GameScreen.Width);
    }

    /// <summary>The navigation bar's background continues to both edges, as at home.</summary>
    private void PaintBar(Painter painter, Rect window, float unit)
    {
        var height = sight.Bar * unit;
        painter.FillRect(new(0, 0, window.Width, height), GroundOf("bar"));
        painter.FillRect(new(0, height - BarEdge * unit, window.Width, BarEdge * unit), GroundOf("bar-edge"));
    }

    private void PaintAround(Painter painter, Rect window, Rect screen, Texture picture)
    {
        // The same height as in the screen.
        var height = window.Height / 0.82f;
        PaintPlace(painter, window, picture, new(window.Center.X, -height * 0.09f, 0, height), moonlight);
        if (sight.Ground is { } ground)
        {
            var unit = screen.Width / GameScreen.Width;
            var (first, last) = (screen.X + sight.Columns.First * unit, screen.XMax + sight.Columns.Last * unit);
            PaintGround(painter, window, window, ground, first, -1);
            PaintGround(painter, window, window, ground, last, 1);
            painter.FillRect(new(first, 0, last - first, window.Height), ground);
            return;
        }
        var (shade, reach) = (new Color(0, 0, 0, 0.25f), window.Height * 0.04f);
        painter.FillRect(new(screen.X - reach, 0, reach, window.Height), Gradient.Horizontal(shade.WithAlpha(0), shade));
        painter.FillRect(new(screen.XMax, 0, reach, window.Height), Gradient.Horizontal(shade, shade.WithAlpha(0)));
    }

    /// <summary>Continues the screen's own background, or a shade on it, beyond its edge, and fades it into the place.</summary>
    /// <param name="part">The range of heights.</param>
    private static void PaintGround(Painter painter, Rect window, Rect part, Gradient ground, float edge, int way)
    {
        // Far from the screen, the place stays visible.
        var reach = MathF.Min(window.Height * 0.4f, 0.75f * (way < 0 ? edge : window.Width - edge));
        if (reach <= 0)
            return;
        var area = new Rect(way < 0 ? edge - reach : edge, part.Y, reach, part.Height);
        Color[] fading = [Color.Black, Color.Black.WithAlpha(0.85f), Color.Black.WithAlpha(0.5f), Color.Black.WithAlpha(0.15f), Color.Black.WithAlpha(0)];
        painter.BeginLayer(bounds: area);
        painter.FillRect(area, ground);
        painter.Blend = Blend.Mask;
        painter.FillRect(area, Gradient.Linear(new(way < 0 ? 1 : 0, 0), new(way < 0 ? 0 : 1, 0), fading));
        painter.Blend = Blend.Normal;
        painter.Restore();
    }

    /// <summary>The screen's background over the place, darker with the distance.</summary>
    private void PaintFrame(Painter painter, Rect window, Rect screen, Texture picture)
    {
        var unit = screen.Width / GameScreen.Width;
        var last = screen.XMax + sight.Columns.Last * unit;
        screen = screen with { X = screen.X + sight.Columns.First * unit };
        painter.FillRect(window, GroundOf("screen"));
        var place = Across(sight.Picture) with { X = screen.X + sight.Picture.Center.X * unit };
        // A place that begins at the upper edge fills the window, though the screen itself shows only a part.
        var fills = place.YMax >= window.Height - 1;
        painter.Save();
        if (!fills)
            painter.ClipRect(Across(sight.Frame));
        PaintPlace(painter, window, picture, place, sight.Light);
        foreach (var (style, area) in sight.Shades)
        {
            if (fills)
                PaintBothSides(Across(area), GroundOf(style));
            else
                painter.FillRect(Across(area), GroundOf(style));
        }
        if (fills)
        {
            var frame = Across(sight.Frame);
            PaintBothSides(new(0, 0, window.Width, frame.Y), GroundOf("screen"));
            PaintBothSides(new(0, frame.YMax, window.Width, window.Height - frame.YMax), GroundOf("screen"));
        }
        painter.Restore();
        var (near, far) = (new Color(0, 0, 0, 0), new Color(0, 0, 0, 0.45f));
        painter.FillRect(new(0, 0, screen.X, window.Height), Gradient.Horizontal(far, near));
        painter.FillRect(new(last, 0, window.Width - last, window.Height), Gradient.Horizontal(near, far));
        if (sight.Columns.First != sight.Columns.Last)
        {
            PaintGround(painter, window, window, GroundOf("screen"), last, 1);
            painter.FillRect(new(screen.XMax, 0, last - screen.XMax, window.Height), GroundOf("screen"));
        }

        Rect Across(Rect part) => new(0, part.Y * unit, window.Width, part.Height * unit);

        void PaintBothSides(Rect part, Gradient ground)
        {
            if (part.Height <= 0)
                return;
            PaintGround(painter, window, part, ground, screen.X, -1);
            PaintGround(painter, window, part, ground, last, 1);
        }
    }

    /// <summary>Draws a picture and fills the remaining width with mirrored copies.</summary>
    /// <param name="place">The area of the picture; X is its middle.</param>
    private static void PaintPlace(Painter painter, Rect window, Texture picture, Rect place, Color light)
    {
        var width = place.Height * picture.Width / picture.Height;
        var more = (int)MathF.Ceiling((window.Width / width - 1) / 2);
        for (var i = -more; i <= more; i++)
        {
            // Rounded to whole pixels, or the background would show as a thin line.
            var (left, right) = (MathF.Round(place.X + (i - 0.5f) * width), MathF.Round(place.X + (i + 0.5f) * width));
            var mirror = i % 2 == 0 ? Mirror.None : Mirror.Horizontal;
            painter.DrawTexture(picture, new(0, 0, picture.Width, picture.Height), new(left, place.Y, right - left, place.Height), light, mirror);
            // Below the picture, its lowest rows continue the floor.
            if (place.Y > 0)
                painter.DrawTexture(picture, new(0, 0, picture.Width, FloorRows), new(left, 0, right - left, place.Y), light, mirror);
        }
    }

    private Gradient GroundOf(string style)
    {
        var colors = host.Part<Theme>().Panel(style).Fill ?? [default];
        return Gradient.Linear(new(0, 1), new(0, 0), colors is [var plain] ? [plain, plain] : colors);
    }

    /// <summary>Follows the present screen. Does nothing while the window has no room beside the screen.</summary>
    /// <param name="opened">Completes when the title and the loading screen, which fill the whole window, have closed.</param>
    public async Task FollowAsync(GameWindow window, Task opened)
    {
        await Task.WhenAny(opened);
        await Wait.UnscaledSeconds(SecondsBeforeFirst, host.ExitToken);
        while (true)
        {
            // The sides are visible if the screen doesn't fill the window, or if only popups that dim it take the whole window.
            var isSeen = window.HasSurroundings || host.Part<GameScreen>() is { Filled: 0, Beside: > 0 } || IsScreenComing();
            if (!isSeen)
                Forget();
            else if (FindSight() is var now && !now.IsLike(sight))
                await ShowAsync(window, now);
            await Wait.UnscaledSeconds(SecondsBetweenLooks, host.ExitToken);
        }
    }

    /// <summary>While a screen that fills the whole window fades in or out, the sides must not show the place of an earlier one.</summary>
    private void Forget()
    {
        if (around.IsValid)
            host.Part<AssetLibrary>().Release(around);
        (around, sight) = (default, new(""));
    }

    /// <summary>Prepares the sides while a screen opens over one that fills the whole window.</summary>
    private bool IsScreenComing() =>
        host.Part<GameScreen>().Room > 0 && FindPopups()?.GetCurrentPopup().Live() is { } top && top.SceneObject.GetComponent<TakesWindow>() is null;

    private static PopupFactory? FindPopups() => GameLifetimeScope.FindFast()?.Container?.Resolve<PopupFactory>();

    private async Task ShowAsync(GameWindow window, Sight now)
    {
        var assets = host.Part<AssetLibrary>();
        var wide = $"Wide_{now.Place}";
        var next = assets.Load<Texture>(assets.FindLocations(wide, typeof(Texture)).Count > 0 ? wide : $"uibg_{now.Place}");
        await next.WaitAsync();
        var former = around;
        (around, sight) = (next, now);
        window.RepaintSurroundings();
        if (former.IsValid)
            assets.Release(former);
    }

    private Sight FindSight()
    {
        Sight? found = null;
        if (FindPopups() is { } popups)
            popups.FindTopEntry(x => (found = SightOf(popups, x) is { } seen ? seen with { Bar = FindBar(popups, x.View) } : null) is not null);
        return found ?? new(FirstPlace);
    }

    private static float FindBar(PopupFactory popups, IVisualCanvasBase? below) =>
        popups.GetVisualNavigationBar() is { SceneObject.ActiveInHierarchy: true } bar && bar.SortingOrder > below?.AttachedCanvas?.SortingOrder ? bar.NavHeight : 0;

    /// <summary>Null for popups that leave the screen below visible.</summary>
    private Sight? SightOf(PopupFactory popups, IPopupFactoryStackEntry entry) => entry.View.Live() switch
    {
        null or IPassingNote => null,
        // The next screen isn't known yet.
        LoadingScreenView => sight,
        BattleView battle => SightOf(NameOf(battle.Stage?.Background is Component background ? background.SceneObject.Name : null)),
        // With two columns, the list's background continues behind it.
        var view when popups.FindPlace(view) > 0 => null,
        // A story fills the whole window itself.
        StoryEventView => null,
        // A popup keeps the background and the bar of the screen below.
        var box when box.SceneObject.GetComponent<NavigationBarAttachmentSettings>()?.HideNavBar == BooleanStack.Inherit => null,
        var view => FindFrame(popups, view) ?? SightOf(FindPicture(view)) ?? FindGround(popups, entry.Settings.Address.Split('/')),
    };

    private static Sight? SightOf(string? place) => place is null ? null : new(battlefields.GetValueOrDefault(place, place));

    private Sight? FindGround(PopupFactory popups, string[] path) => SightOf(placesOfFeatures.GetValueOrDefault(string.Join('/', path.Take(2))) ?? placesOfFeatures.GetValueOrDefault(path[0])) is { } found
        ? found with { Columns = popups.Columns, Ground = GroundOf(path[0] == "MangaSequences" ? "comic" : "screen") }
        : null;

    private static string? NameOf(string? picture) => picture?.Split('_', 2) is ["uibg" or "Wide", var name] ? name : null;

    /// <summary>A place shown in a part of the screen. In a list, it may scroll out of view.</summary>
    private Sight? FindFrame(PopupFactory popups, IVisualCanvasBase view)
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
            var (low, high) = (screen.InverseTransformPoint(rect.TransformPoint(new(rect.Rect.Min, 0))), screen.InverseTransformPoint(rect.TransformPoint(new(rect.Rect.Max, 0))));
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
                && picture.SceneObject.Transform.Parent is RectTransform { Height: >= GameScreen.LeastHeight } && picture.SceneObject.GetComponentInParent<ScrollViewBase>() is null)
            {
                return name;
            }
        }
        return null;
    }

    /// <summary>Everything that the sides depend on.</summary>
    private sealed record Sight(string Place)
    {
        /// <summary>Distances from the middle of the window to the middles of the first and the last column. The first one shows the place.</summary>
        public (float First, float Last) Columns { get; init; }

        /// <summary>Height of the navigation bar; 0 if it is hidden.</summary>
        public float Bar { get; init; }

        /// <summary>The background of a screen that shows no place itself.</summary>
        public Gradient? Ground { get; init; }

        /// <summary>The area of the place in the screen. Empty if it fills the screen, or if there is none.</summary>
        public Rect Frame { get; init; }
        public Rect Picture { get; init; }
        public Color Light { get; init; }
        public IReadOnlyList<(string Style, Rect Area)> Shades { get; init; } = [];

        public bool IsLike(Sight other) => (Place, Columns, Frame, Picture, Light, Bar, Ground is null) == (other.Place, other.Columns, other.Frame, other.Picture, other.Light, other.Bar, other.Ground is null) && Shades.SequenceEqual(other.Shades);
    }
}

using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>Paints both sides of a wide window: the background of the present screen continues there, darker.</summary>
internal sealed class WindowNight(Host host)
{
    private const double SecondsBetweenLooks = 0.15;

    /// <summary>
    /// Seconds before the sides are painted for the first time. Home opens first and fills the whole window itself, and painting would slow down its fade.
    /// </summary>
    private const double SecondsBeforeFirst = 2;

    private const float BarEdge = 2;

    /// <summary>Rows of pixels at the lower edge of a place that are stretched downwards to continue its floor.</summary>
    private const float FloorRows = 2;

    /// <summary>The background if none is known.</summary>
    private const string FirstPlace = "harbour";

    private static readonly Color moonlight = Color.Parse("7C91A6");

    private readonly SightFinder finder = new();
    private AssetHandle<Texture> around;
    private WindowSight sight = new("");

    /// <summary>Follows the present screen. Does nothing while the window has no room beside the screen.</summary>
    /// <param name="opened">Completes when the title and the loading screen, which fill the whole window, have closed.</param>
    public async Task FollowAsync(GameWindow window, Task opened)
    {
        await Task.WhenAny(opened);
        await Wait.UnscaledSeconds(SecondsBeforeFirst, host.ExitToken);
        while (true)
        {
            await LookAsync(window);
            await Wait.UnscaledSeconds(SecondsBetweenLooks, host.ExitToken);
        }
    }

    /// <summary>
    /// While a screen fills the whole window, the sides of the screen below are kept or prepared:
    /// they are seen until it has faded in, and again as soon as it fades out.
    /// </summary>
    private async Task LookAsync(GameWindow window)
    {
        var screen = host.Part<GameScreen>();
        if (screen.Room == 0 && !window.HasSurroundings)
        {
            Forget();
            return;
        }
        var isFilled = screen.Filled > 0;
        if ((finder.Find() ?? (isFilled ? null : new(FirstPlace))) is not { } now)
        {
            if (!screen.SidesShineThrough)
                Forget();
            return;
        }
        // A screen below another one may have hidden some of its parts.
        if (isFilled ? (now.Place, now.Bar) == (sight.Place, sight.Bar) : now.IsLike(sight))
            return;
        // Nothing is better than the place of an earlier screen. If only the bar differs, the picture stays.
        if (isFilled && now.Place != sight.Place)
            Forget();
        await ShowAsync(window, now);
    }

    private void Forget()
    {
        if (around.IsValid)
            host.Part<AssetLibrary>().Release(around);
        (around, sight) = (default, new(""));
    }

    private async Task ShowAsync(GameWindow window, WindowSight now)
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
        if (sight.Ground is { } style)
        {
            var (unit, ground) = (screen.Width / GameScreen.Width, GroundOf(style));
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
        // Ends at a whole pixel, or a thin line would remain there.
        var (left, right) = way < 0 ? (MathF.Round(edge - reach), edge) : (edge, MathF.Round(edge + reach));
        if (left >= right)
            return;
        var area = new Rect(left, part.Y, right - left, part.Height);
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
            PaintNight(new(0, 0, window.Width, frame.Y));
            PaintNight(new(0, frame.YMax, window.Width, window.Height - frame.YMax));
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

        // In whole pixels, or a thin line would remain between two parts.
        Rect Across(Rect part)
        {
            var (low, high) = (MathF.Round(part.Y * unit), MathF.Round(part.YMax * unit));
            return new(0, low, window.Width, high - low);
        }

        // A part of the night that covers the whole screen, so that its shades meet those in the screen.
        void PaintNight(Rect part)
        {
            painter.Save();
            painter.ClipRect(part);
            PaintBothSides(window, GroundOf("screen"));
            painter.Restore();
        }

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
}

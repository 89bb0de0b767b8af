using System.Numerics;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>What a wide window shows beside the game: the town at night, so quiet that nobody looks there.</summary>
internal sealed class WindowNight(Theme theme)
{
    public void Paint(Painter painter, Rect window, Rect screen)
    {
        // The same town in windows of all sizes.
        var random = new Random(412);
        var height = window.Height;
        painter.FillRect(window, Gradient.Vertical(theme.ColorOf("night900"), Color.Parse("0E2430")));
        for (var i = 0; i < window.Width * height / 9000; i++)
        {
            var place = new Vector2(random.NextSingle() * window.Width, height * (0.3f + 0.7f * random.NextSingle()));
            var size = height * (0.001f + 0.002f * random.NextSingle());
            painter.FillOval(new(place.X, place.Y, size, size), theme.ColorOf("moon100").WithAlpha(0.1f + 0.35f * random.NextSingle()));
        }
        PaintStreet(painter, window, new(4), 0.3f, Color.Parse("102A37"), 0.3f);
        PaintStreet(painter, window, new(12), 0.17f, Color.Parse("0B1D28"), 0.5f);
        painter.FillRect(new(0, 0, window.Width, height * 0.2f), Gradient.Vertical(theme.ColorOf("night950").WithAlpha(0), theme.ColorOf("night950")));
        var (shade, reach) = (new Color(0, 0, 0, 0.45f), height * 0.05f);
        painter.FillRect(new(screen.X - reach, 0, reach, height), Gradient.Horizontal(shade.WithAlpha(0), shade));
        painter.FillRect(new(screen.XMax, 0, reach, height), Gradient.Horizontal(shade, shade.WithAlpha(0)));
    }

    /// <param name="tallest">As a part of the window.</param>
    /// <param name="light">How brightly windows are lit.</param>
    private void PaintStreet(Painter painter, Rect window, Random random, float tallest, Color wall, float light)
    {
        var unit = window.Height / 100;
        for (var x = -4 * unit; x < window.Width;)
        {
            var isTower = random.Next(6) == 0;
            var width = unit * (isTower ? 5 : random.Next(8, 14));
            var height = window.Height * tallest * (isTower ? 1.15f : 0.55f + 0.4f * random.NextSingle());
            var roof = width * (isTower ? 1.8f : 0.5f);
            painter.FillRect(new(x, 0, width + 1, height), wall);
            using var gable = new VectorPath().AddPolygon([new(x - unit * 0.5f, height - 1), new(x + width / 2, height + roof), new(x + width + unit * 0.5f, height - 1)]).Close();
            painter.FillPath(gable, wall);
            for (var top = height - 3 * unit; top > 2 * unit; top -= 4.5f * unit)
            {
                for (var left = x + 1.5f * unit; left < x + width - 2 * unit; left += 3 * unit)
                {
                    if (random.Next(5) == 0)
                        painter.FillRounded(new(left, top, 1.1f * unit, 1.9f * unit), 0.55f * unit, theme.ColorOf("lamp500").WithAlpha(light * (0.5f + 0.5f * random.NextSingle())));
                }
            }
            x += width;
        }
    }
}

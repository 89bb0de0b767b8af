using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Creates outlines from a few points. Nearly everything in the pictures is drawn with them.</summary>
public static class Outline
{
    /// <summary>
    /// A closed Bezier through the points. The tangent at a point follows both neighbours, the nearer one weighing more,
    /// so short segments next to long ones don't bulge.
    /// </summary>
    public static SKPath Curve(ReadOnlySpan<Dot> dots)
    {
        using var path = new SKPathBuilder();
        var n = dots.Length;
        path.MoveTo((float)dots[0].X, (float)dots[0].Y);
        for (var i = 0; i < n; i++)
        {
            var a = dots[i];
            var b = dots[(i + 1) % n];
            var length = Distance(a, b) * .36;
            var (ax, ay) = Handle(dots[(i + n - 1) % n], a, b, length, b);
            var (bx, by) = Handle(a, b, dots[(i + 2) % n], -length, a);
            path.CubicTo((float)ax, (float)ay, (float)bx, (float)by, (float)b.X, (float)b.Y);
        }
        path.Close();
        return path.Detach();
    }

    private static (double X, double Y) Handle(Dot before, Dot at, Dot after, double length, Dot other)
    {
        if (at.Sharp) return (at.X + (other.X - at.X) * .3, at.Y + (other.Y - at.Y) * .3);
        double l1 = Distance(before, at), l2 = Distance(at, after);
        var x = (at.X - before.X) / l1 * l2 + (after.X - at.X) / l2 * l1;
        var y = (at.Y - before.Y) / l1 * l2 + (after.Y - at.Y) / l2 * l1;
        var m = Math.Max(Math.Sqrt(x * x + y * y), 1e-6);
        return (at.X + x / m * length, at.Y + y / m * length);
    }

    /// <summary>A thin shape along a line, pointed at both ends. It is used instead of lines, for folds, strands and creases.</summary>
    public static Dot[] Leaf(Dot[] line, double width, double peak = .5)
    {
        var n = line.Length;
        var leaf = new Dot[2 * n];
        for (var i = 0; i < n; i++)
        {
            var (x, y, _) = line[i];
            var a = line[Math.Max(0, i - 1)];
            var b = line[Math.Min(n - 1, i + 1)];
            var t = i / (n - 1.0);
            var half = Math.Sin((t < peak ? t / peak : (1 - t) / (1 - peak)) * Math.PI / 2) * width / 2;
            double dx = (b.X - a.X) / Distance(a, b) * half, dy = (b.Y - a.Y) / Distance(a, b) * half;
            var end = i == 0 || i == n - 1;
            leaf[i] = end ? new Dot(x, y, true) : new Dot(x - dy, y + dx);
            leaf[2 * n - 1 - i] = end ? new Dot(x, y, true) : new Dot(x + dy, y - dx);
        }
        return leaf;
    }

    /// <summary>A capsule between two joints. Limbs with the same centre and radius at a joint stay connected when they turn.</summary>
    public static Dot[] Limb(double x1, double y1, double r1, double x2, double y2, double r2)
    {
        double dx = x2 - x1, dy = y2 - y1, m = Math.Max(Math.Sqrt(dx * dx + dy * dy), 1e-6);
        double ux = dx / m, uy = dy / m, nx = -uy, ny = ux, mx = (x1 + x2) / 2, my = (y1 + y2) / 2, mr = (r1 + r2) * .52;
        return
        [
            (x1 - ux * r1, y1 - uy * r1), (x1 + nx * r1, y1 + ny * r1), (mx + nx * mr, my + ny * mr), (x2 + nx * r2, y2 + ny * r2),
            (x2 + ux * r2, y2 + uy * r2), (x2 - nx * r2, y2 - ny * r2), (mx - nx * mr, my - ny * mr), (x1 - nx * r1, y1 - ny * r1),
        ];
    }

    public static Dot[] Mirror(Dot[] dots)
    {
        var mirrored = new Dot[dots.Length];
        for (var i = 0; i < dots.Length; i++) mirrored[^(i + 1)] = dots[i].At(-dots[i].X, dots[i].Y);
        return mirrored;
    }

    /// <summary>The same outline for the left (-1) or right (1) side of a body, drawn for the right one.</summary>
    public static Dot[] Side(int side, Dot[] dots) => side > 0 ? dots : Mirror(dots);

    public static Dot[] Moved(Dot[] dots, double dx, double dy) => Array.ConvertAll(dots, d => d.At(d.X + dx, d.Y + dy));

    public static Dot[] Scaled(Dot[] dots, double cx, double cy, double k) => Array.ConvertAll(dots, d => d.At(cx + (d.X - cx) * k, cy + (d.Y - cy) * k));

    private static double Distance(Dot a, Dot b) => Math.Max(Math.Sqrt((b.X - a.X) * (b.X - a.X) + (b.Y - a.Y) * (b.Y - a.Y)), 1e-6);
}

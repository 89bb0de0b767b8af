/*
 * Draws raindrops as small meshes that are built anew on each draw. No drop is remembered: AddDrop
 * works out age, place and size from the clock and the drop's number, so the same moment gives the
 * same picture. The lenses are drawn with the parent's picture, and highlights and trails over
 * them without one. If the parent has no RawImage with a valid texture, nothing is drawn.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Drops on a pane between the reader and the stage, over the image below it. Each is a small lens that waits, runs down and is gone.
/// </summary>
public sealed class RainfallPane : Graphic
{
    private const int Edges = 12;
    private const float SecondsOfADrop = 7;

    /// <summary>A drop shows what is around it, small and upside down.</summary>
    private const float View = -3;

    private static readonly Vector2[] circle =
        [.. Enumerable.Range(0, Edges).Select(x => new Vector2(MathF.Cos(x * MathF.Tau / Edges), MathF.Sin(x * MathF.Tau / Edges)))];

    private readonly Mesh lenses = new();
    private readonly Mesh shine = new();

    public RainfallControlParameters Level { get; set; } = RainfallControlParameters.Usual[0];

    protected override void Draw(Painter painter)
    {
        if (Transform.Parent?.GetComponent<RawImage>()?.Texture is not { IsValid: true } picture)
            return;
        lenses.Clear();
        shine.Clear();
        // Even a count of 0 gives one drop.
        var count = (int)Math.Clamp(Level.Count, 1, RainfallController.MostDrops);
        for (var i = 0; i < count; i++)
            AddDrop(i);
        painter.DrawMesh(lenses, picture);
        painter.DrawMesh(shine);
    }

    private void AddDrop(int number)
    {
        // The second term shifts each drop in its cycle, so they don't all begin together. Drop 1
        // after 14 seconds has 14 / 7 + 0.618 = 2.618: its life is 2 and its age 0.618.
        var (rect, time) = (Rect.Rect, Host.Time.Seconds / SecondsOfADrop + Part(number, 0.618f));
        // The seed stays the same through one life, which keeps the drop in its place, and changes
        // with the next. Drop 1 in life 2 has 1 + 37 * 2 = 75.
        var (life, age) = (Math.Floor(time), (float)(time - Math.Floor(time)));
        // Of a greater number, Part would lose the fractions.
        var seed = number + 37 * (float)(life % 1000);

        // Zero for the first half of the life, so the drop waits; squared below, it then runs
        // faster and faster. An age of 0.618 gives 0.236, and with seed 75 and a trail speed of
        // 0.1 a way of about 19.
        var run = Math.Max(0, 2 * age - 1);
        var way = run * run * (0.4f + Level.TrailSpeed * 10 * Part(seed, 0.37f)) * 300;
        var start = new Vector2(Part(seed, 0.7549f), Part(seed, 0.5698f));
        var middle = rect.Min + start * rect.Size - new Vector2(0, way);
        var seen = Math.Min(Seen((middle.X - rect.X) / rect.Width), Seen((middle.Y - rect.Y) / rect.Height));
        // The last factor lets the drop grow during the first twelfth of its life and shrink
        // during the last sixteenth. In between, at an intensity of 1, the radius lies between 9
        // and 29.
        var radius = (9 + 20 * Part(seed, 0.29f)) * (0.6f + 0.4f * Level.Intensity) * Math.Min(1, Math.Min(age * 12, (1 - age) * 16));
        // Has to stand before the first AddVertex, or a skipped drop would leave vertices without
        // triangles.
        if (seen <= 0 || radius < 1)
            return;

        var clear = Color.White with { A = 0 };
        var center = lenses.AddVertex(middle, PlaceOf(middle), Color.White with { A = seen });
        for (var i = 0; i < Edges; i++)
        {
            // Heavier below, and a little darker above.
            var edge = circle[i] * new Vector2(radius, radius * (circle[i].Y > 0 ? 1.25f : 1));
            // The negative View takes the colour from the opposite side, which turns the image
            // over. At a droplet strength of 0.5 the factor is -3; at 0 the whole drop shows the
            // single point behind its middle.
            var place = PlaceOf(middle + edge * View * Level.DropletStrength * 2);
            var light = 0.9f - 0.1f * circle[i].Y;
            lenses.AddVertex(middle + edge * 0.85f, place, new Color(light, light, light, seen));
            lenses.AddVertex(middle + edge, place, clear);
            // Each turn adds an inner and an outer vertex, so neighbours lie two apart, and the
            // triangles name vertices that the next turn adds. At the last edge, 11, next wraps to
            // center + 1 and closes the ring.
            var (inner, next) = (center + 1 + 2 * i, center + 1 + 2 * ((i + 1) % Edges));
            lenses.AddTriangle(center, inner, next);
            lenses.AddTriangle(inner, inner + 1, next + 1);
            lenses.AddTriangle(inner, next + 1, next);
        }

        AddShine(middle + new Vector2(-0.35f, 0.45f) * radius, radius * 0.28f, 0.5f * seen);
        if (way > 1)
            AddTrail(middle + new Vector2(0, radius), Math.Min(way, 160), radius * 0.35f, Level.TrailStrength * seen);
    }

    private void AddShine(Vector2 middle, float radius, float strength)
    {
        var center = shine.AddVertex(middle, default, Color.White with { A = strength });
        for (var i = 0; i < Edges; i++)
        {
            shine.AddVertex(middle + circle[i] * radius, default, Color.White with { A = 0 });
            shine.AddTriangle(center, center + 1 + i, center + 1 + (i + 1) % Edges);
        }
    }

    private void AddTrail(Vector2 from, float length, float width, float strength)
    {
        var first = shine.AddVertex(from - new Vector2(width, 0), default, Color.White with { A = strength });
        shine.AddVertex(from + new Vector2(width, 0), default, Color.White with { A = strength });
        shine.AddVertex(from + new Vector2(0, length), default, Color.White with { A = 0 });
        shine.AddTriangle(first, first + 1, first + 2);
    }

    /// <summary>
    /// Clamped, so a drop near the border repeats the picture's edge and doesn't read outside it.
    /// </summary>
    private Vector2 PlaceOf(Vector2 point) => Vector2.Clamp((point - Rect.Rect.Min) / Rect.Rect.Size, Vector2.Zero, Vector2.One);

    /// <summary>
    /// X is the lower and Y the upper bound, on both axes. With 0.1 and 0.9, a part of 0.05 gives
    /// 0.5, one of 0.5 gives 1 and one of 0.97 gives 0.3; outside the picture it is 0.
    /// </summary>
    private float Seen(float part) => Math.Clamp(Math.Min(part / Level.VisibilityEdge.X, (1 - part) / (1 - Level.VisibilityEdge.Y)), 0, 1);

    /// <summary>Spread evenly between 0 and 1, in no order that an eye would find.</summary>
    private static float Part(float seed, float step) => seed * step % 1;
}

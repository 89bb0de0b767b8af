/*
 * Turns the game's state into three meshes per late update and paints them in Draw. OnLateUpdate
 * first takes camera, roll and scale from the game, because ToCanvas, and with it each of the
 * build methods, depends on them. Road, trail and upright pictures are then built from the places
 * near the runner. Presses on the picture and on some keys go the other way, to the game's OnTap.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Draws the city at night, seen over the runner's shoulder. The ground is in perspective; houses and lanterns are upright pictures on it.
/// </summary>
public sealed class RhythmStage : Graphic, IPointerDown
{
    private const float UnitsToCanvas = 26;
    private const float HalfHeight = 42;
    private const float Tilt = 0.006f;

    /// <summary>Height of the runner above the lower edge.</summary>
    private const float RunnerHeight = 0.34f;
    private const float Behind = 44;
    private const float Ahead = 150;
    /// <summary>
    /// Makes a picture that is 248 wide exactly one HouseWidth wide on the ground.
    /// </summary>
    private const float HouseToUnits = RhythmCity.HouseWidth / 248;
    private const float LightToUnits = 0.027f;
    private const float LampsApart = 34;
    private const float BounceSeconds = 0.2f;
    private const int TrailLength = 40;
    private static readonly Color night = new(0.03f, 0.08f, 0.13f);

    [Authored] private RhythmGame game = null!;

    /// <summary>Pictures of each kind of house, from the lowest to the highest.</summary>
    [Authored] private Sprite[] houses = [];
    [Authored] private Sprite lantern = null!;
    [Authored] private Sprite jumpLantern = null!;
    [Authored] private Sprite safeLantern = null!;
    [Authored] private Sprite doneLantern = null!;
    [Authored] private Sprite streetLamp = null!;
    [Authored] private Sprite planks = null!;

    /// <summary>Placed at the runner.</summary>
    [Authored] private RectTransform runner = null!;

    private readonly List<Standing> standing = [];
    private readonly Mesh road = new();
    private readonly Mesh things = new();
    private readonly Mesh trail = new();
    private readonly Queue<Vector2> steps = new();
    private Color fog;
    private Gradient ground = Gradient.Vertical(Color.Black, Color.Black);
    private Gradient haze = Gradient.Vertical(Color.Black, Color.Clear);
    private Vector2 camera;
    private (float Sin, float Cos) roll;
    private float scale;

    /// <summary>An upright picture on the ground.</summary>
    /// <param name="Foot">Height of the ground line in the picture, as a part of its height.</param>
    private readonly record struct Standing(Vector2 At, Sprite Sprite, float Size, float Foot, float Stretch, bool IsMirrored, Color Color);

    public void OnPointerDown(PointerEvent e) => game.OnTap(e.Age, e.Doubt);

    /// <summary>Converts a place on the road into this object's space, with the size of a unit there.</summary>
    public Vector2 ToCanvas(Vector2 place, out float unit)
    {
        var way = place - camera;
        // Turns the world against the roll, around the runner. After this, Y is the distance ahead
        // as seen on the screen, which the perspective below needs.
        way = new(way.X * roll.Cos + way.Y * roll.Sin, way.Y * roll.Cos - way.X * roll.Sin);
        // Things shrink with distance: with a scale of 26, a unit is 26 at the runner and about
        // 13.7 at 150 units ahead. The lower limit keeps the divisor positive for places far
        // behind.
        unit = scale / Math.Max(0.2f, 1 + way.Y * Tilt);
        var rect = Rect.Rect;
        return new Vector2(rect.Center.X, rect.Y + rect.Height * RunnerHeight) + way * unit;
    }

    protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += OnKey;

    protected override void OnDisabled() => Host.Part<EventSystem>().KeyPressed -= OnKey;

    protected override void OnLateUpdate()
    {
        if (game.Road.Points.Count == 0)
            return;
        camera = game.Actor.Position;
        roll = MathF.SinCos(game.Roll * MathF.PI / 180);
        // Zoom narrows the visible height: 0 gives a scale of 26 and 21 gives 52. The minimum of
        // 10 stops the growth at about 109 and prevents a division by zero.
        scale = UnitsToCanvas * HalfHeight / Math.Max(10, HalfHeight - game.Zoom);
        runner.AnchoredPosition = new(0, Rect.Rect.Height * RunnerHeight);
        runner.LocalScale = new(game.Actor.Scale, game.Actor.Scale, 1);
        TakeFog();
        BuildRoad();
        BuildTrail();
        BuildThings();
    }

    protected override void Draw(Painter painter)
    {
        var rect = Rect.Rect;
        painter.FillRect(rect, ground);
        if (road.Triangles.Count > 0)
        {
            painter.Save();
            painter.Translate(new(0, -12));
            // The same road is painted twice, first dark and 12 lower, which gives it a visible
            // edge underneath.
            painter.DrawMesh(road, planks.Texture, new Color(0.02f, 0.08f, 0.12f, 0.7f));
            painter.Restore();
            painter.DrawMesh(road, planks.Texture);
        }
        if (trail.Triangles.Count > 0)
            painter.DrawMesh(trail);
        if (things.Triangles.Count > 0)
            painter.DrawPictures(things, lantern.Texture);
        painter.FillRect(new(rect.X, rect.Y + rect.Height * 0.62f, rect.Width, rect.Height * 0.38f), haze);
        if (game.Darkness > 0)
            painter.FillRect(rect, night.WithAlpha(game.Darkness));
        SideNight.Paint(painter, Host, rect);
    }

    private void OnKey(KeyInput key)
    {
        // While paused, the key is left unmarked so that others can use it. Repeats are ignored,
        // so holding a key is one tap.
        if (game.Paused || key is not { Key: Key.Space or Key.Enter or Key.Up, IsRepeat: false })
            return;
        game.OnTap(key.Age, key.Doubt);
        Host.Part<EventSystem>().IsKeyUsed = true;
    }

    private void TakeFog()
    {
        // The gradients depend only on the fog, so they are made again just when it changes.
        if (fog == game.Fog)
            return;
        fog = game.Fog;
        var dark = Color.Lerp(fog, night, 0.72f);
        ground = Gradient.Vertical(dark, Color.Lerp(fog, dark, 0.45f));
        haze = Gradient.Vertical(dark, dark.WithAlpha(0));
    }

    private void BuildRoad()
    {
        road.Clear();
        var places = planks.TextureCoordinates;
        var points = game.Road.Points;
        for (var i = 1; i < points.Count; i++)
        {
            var (from, to) = (points[i - 1], points[i]);
            // A start point has no planks leading to it, which leaves the gap open at a jump.
            if (to.IsStart || !IsNear(from.Place) || !IsNear(to.Place))
                continue;
            var color = (VertexColor)game.Light;
            // The corners run from near left over far left and far right to near right.
            // Neighbouring pieces use the same point and side where they meet, so no crack shows
            // in a bend.
            var first = road.AddVertex(ToCanvas(from.Place + from.Side * RhythmRoad.HalfWidth, out _), places.Min, color);
            road.AddVertex(ToCanvas(to.Place + to.Side * RhythmRoad.HalfWidth, out _), new(places.X, places.YMax), color);
            road.AddVertex(ToCanvas(to.Place - to.Side * RhythmRoad.HalfWidth, out _), places.Max, color);
            road.AddVertex(ToCanvas(from.Place - from.Side * RhythmRoad.HalfWidth, out _), new(places.XMax, places.Y), color);
            road.AddTriangle(first, first + 1, first + 2);
            road.AddTriangle(first, first + 2, first + 3);
        }
    }

    private void BuildTrail()
    {
        trail.Clear();
        if (!game.Actor.LeavesTrail)
        {
            // Forgets the old steps, so that a new trail doesn't begin with a streak from where
            // the last one ended.
            steps.Clear();
            return;
        }
        // Adds nothing during a pause, or standing still would push the trail out of the queue.
        // One step at most comes in per update, so removing one is enough to keep the limit.
        if (!game.Paused)
            steps.Enqueue(camera);
        if (steps.Count > TrailLength)
            steps.Dequeue();
        var (index, before) = (0, default(Vector2));
        foreach (var step in steps)
        {
            // Runs from the oldest step up to 1 at the runner, where the trail is widest, with 1.8
            // units to each side, and brightest.
            var part = (float)++index / steps.Count;
            var way = step - before;
            // The first step has no predecessor, and two equal steps have no direction:
            // normalizing a zero vector would give NaN corners.
            if (index > 1 && way != default)
            {
                var side = Vector2.Normalize(new(-way.Y, way.X)) * (0.3f + 1.5f * part);
                var first = trail.AddVertex(ToCanvas(step + side, out _), default, new Color(1, 0.74f, 0.36f, 0));
                trail.AddVertex(ToCanvas(step, out _), default, new Color(1, 0.86f, 0.56f, MathF.Sqrt(part)));
                trail.AddVertex(ToCanvas(step - side, out _), default, new Color(1, 0.74f, 0.36f, 0));
                // Each step adds three vertices: edge, middle, edge. From the second set on, two
                // quads join it to the one before; with first at 3, they begin with the triangles
                // 0, 3, 4 and 1, 4, 5.
                if (first >= 3)
                {
                    for (var i = 0; i < 2; i++)
                    {
                        trail.AddTriangle(first - 3 + i, first + i, first + 1 + i);
                        trail.AddTriangle(first - 3 + i, first + 1 + i, first - 2 + i);
                    }
                }
            }
            before = step;
        }
    }

    private void BuildThings()
    {
        standing.Clear();
        var bounce = Pulse();
        foreach (var house in game.Buildings)
        {
            // The pictures are grouped by look, with MostFloors of them per look. Floors counts
            // from 1, hence the - 1.
            if (IsNear(house.Place))
                standing.Add(new(house.Place, houses[house.Look * RhythmCity.MostFloors + house.Floors - 1], HouseToUnits,
                    0.06f, 1 + bounce * 0.07f, house.IsMirrored, game.Light));
        }
        foreach (var note in game.Chart.Notes)
        {
            if (IsNear(note.Position))
                standing.Add(new(note.Position, note.IsHit ? doneLantern : note.Data.IsCheckpoint ? safeLantern
                    : note.Data.Action == NoteAction.Jump ? jumpLantern : lantern, LightToUnits, 0.19f, 1, false, Color.White));
        }
        // Measures along the whole road from its start, not just the near part, so the lamps keep
        // their places while the runner moves.
        var side = 0f;
        for (var i = 1; i < game.Road.Points.Count; i++)
        {
            var point = game.Road.Points[i];
            side += Vector2.Distance(point.Place, game.Road.Points[i - 1].Place);
            if (side < LampsApart)
                continue;
            // Keeps the remainder instead of starting from 0, so the rounding to road points
            // doesn't add up along the road.
            side -= LampsApart;
            if (IsNear(point.Place))
                standing.Add(new(point.Place + point.Side * (i % 2 == 0 ? 4.4f : -4.4f), streetLamp, LightToUnits,
                    0.05f, 1, false, Color.White.WithAlpha(1 - bounce * 0.35f)));
        }
        // The farthest come first, so nearer pictures are painted over them.
        standing.Sort(static (a, b) => b.At.Y.CompareTo(a.At.Y));
        things.Clear();
        foreach (var thing in standing)
            Add(thing);
    }

    private void Add(in Standing thing)
    {
        var foot = ToCanvas(thing.At, out var unit);
        var size = thing.Sprite.Size * thing.Size * unit;
        var (sin, cos) = MathF.SinCos(game.Lean * MathF.PI / 180);
        var (across, up) = (new Vector2(cos, sin) * size.X, new Vector2(-sin, cos) * size.Y * thing.Stretch);
        // Moves the picture down by its ground line, so with a Foot of 0.19 the lowest 19% lies
        // below the place. The lean turns the picture around that point.
        var corner = foot - across / 2 - up * thing.Foot;
        var places = thing.Sprite.TextureCoordinates;
        if (thing.IsMirrored)
            (corner, across) = (corner + across, -across);
        var first = things.AddVertex(corner, places.Min, thing.Color);
        things.AddVertex(corner + up, new(places.X, places.YMax), thing.Color);
        things.AddVertex(corner + across + up, places.Max, thing.Color);
        things.AddVertex(corner + across, new(places.XMax, places.Y), thing.Color);
        things.AddTriangle(first, first + 1, first + 2);
        things.AddTriangle(first, first + 2, first + 3);
    }

    /// <summary>A pulse at the start of every beat.</summary>
    private float Pulse()
    {
        if (game.Paused || game.Bpm <= 0)
            return 0;
        var beat = game.Beat;
        // Converts the part of the beat that has passed into seconds, then into parts of the
        // bounce. At 120 BPM, 0.2 of a beat is 0.1 seconds, the peak of the pulse, and from 0.4 on
        // it is 0.
        var since = (beat - MathF.Floor(beat)) * 60 / game.Bpm / BounceSeconds;
        return since < 1 ? MathF.Sin(since * MathF.PI) : 0;
    }

    /// <summary>
    /// Compares only the distance along the Y axis, without roll or sideways distance.
    /// </summary>
    private bool IsNear(Vector2 place) => place.Y - camera.Y is > -Behind and < Ahead;
}

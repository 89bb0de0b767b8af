using System.Numerics;

namespace Nightlore;

/// <summary>A point in the middle of the road.</summary>
/// <param name="Side">Direction to the left, with a length of 1.</param>
/// <param name="IsStart">True at the start of the road and behind each gap.</param>
public readonly record struct RoadPoint(Vector2 Place, Vector2 Side, bool IsStart);

/// <summary>The road through all notes, with rounded corners and a gap at each jump.</summary>
public sealed class RhythmRoad
{
    public const float HalfWidth = 3;
    public const float Gap = 7.5f;

    private const float Plank = 2.4f;
    private const float Rounding = 4;
    private const int CornerSteps = 5;
    private const float BeforeStart = 60;
    private const float BehindEnd = 120;

    public List<RoadPoint> Points { get; } = [];

    public void Generate(RhythmChart chart, int songLength)
    {
        Points.Clear();
        var (at, up) = (new Vector2(0, -BeforeStart), Vector2.UnitY);
        Points.Add(new(at, -Vector2.UnitX, true));
        for (var i = 0; i < chart.Notes.Count; i++)
        {
            var note = chart.Notes[i];
            if (note.Data.Action == NoteAction.Jump)
            {
                Straight(at, note.Position);
                at = note.Position + up * Gap;
                Points.Add(new(at, SideOf(up), true));
                continue;
            }
            // Corners that are close together share the stretch between them.
            var before = Math.Min(Rounding, Vector2.Distance(at, note.Position));
            var after = i + 1 < chart.Notes.Count ? Math.Min(Rounding, Vector2.Distance(note.Position, chart.Notes[i + 1].Position) / 2) : Rounding;
            var (from, to) = (note.Position - up * before, note.Position + note.Up * after);
            Straight(at, from);
            for (var step = 1; step <= CornerSteps; step++)
            {
                var t = (float)step / CornerSteps;
                var place = Vector2.Lerp(Vector2.Lerp(from, note.Position, t), Vector2.Lerp(note.Position, to, t), t);
                Points.Add(new(place, SideOf(Vector2.Normalize(Vector2.Lerp(up, note.Up, t))), false));
            }
            (at, up) = (to, note.Up);
        }
        Straight(at, chart.PlaceAt(chart.Notes.Count, songLength).Position + up * BehindEnd);
    }

    private void Straight(Vector2 from, Vector2 to)
    {
        var length = Vector2.Distance(from, to);
        if (length < 0.01f)
            return;
        var planks = Math.Max(1, (int)MathF.Round(length / Plank));
        for (var i = 1; i <= planks; i++)
            Points.Add(new(Vector2.Lerp(from, to, (float)i / planks), SideOf((to - from) / length), false));
    }

    private static Vector2 SideOf(Vector2 up) => new(-up.Y, up.X);
}

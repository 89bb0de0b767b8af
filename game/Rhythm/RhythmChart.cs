using System.Numerics;

namespace Nightlore;

/// <summary>A note with its place on the road and the direction of the road behind it.</summary>
public sealed class RhythmNote(RhythmNoteData data)
{
    /// <summary>Largest distance from the note at which a tap counts, in samples.</summary>
    private const int Reach = 14_500;
    private const int JumpReach = 7_000;

    /// <summary>Samples after the note at which the runner falls.</summary>
    private const int MissedAfter = 13_500;
    private const int JumpMissedAfter = 6_000;

    public RhythmNoteData Data { get; set; } = data;
    public Vector2 Position { get; set; }

    /// <summary>Direction of the road, in degrees to the left of straight ahead.</summary>
    public float Turn { get; set; }
    public bool IsHit { get; set; }
    public Vector2 Up => UpOf(Turn);

    public bool IsReached(int sample) => Math.Abs(sample - Data.TimeSamples) <= (Data.Action == NoteAction.Jump ? JumpReach : Reach);

    public bool IsMissed(int sample) => sample - Data.TimeSamples > (Data.Action == NoteAction.Jump ? JumpMissedAfter : MissedAfter);

    public static Vector2 UpOf(float turn)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        return new(-sin, cos);
    }
}

/// <summary>The notes of a song in order, placed along the road: time becomes distance.</summary>
public sealed class RhythmChart
{
    /// <summary>Length of road for each sample of the song.</summary>
    public const float Speed = 0.0005f;

    private const float Corner = 45;

    public List<RhythmNote> Notes { get; } = [];

    /// <summary>Inserts a note behind those of the same time, and moves all later ones.</summary>
    public int Place(RhythmNote note)
    {
        var index = Notes.FindIndex(x => x.Data.TimeSamples > note.Data.TimeSamples);
        if (index < 0)
            index = Notes.Count;
        Notes.Insert(index, note);
        LayOut(index);
        return index;
    }

    public void LayOut(int from)
    {
        for (var i = from; i < Notes.Count; i++)
        {
            var note = Notes[i];
            (note.Position, note.Turn) = PlaceAt(i, note.Data.TimeSamples);
            note.Turn += note.Data.Action switch { NoteAction.Left => Corner, NoteAction.Right => -Corner, _ => 0 };
        }
    }

    /// <summary>Number of notes at this sample or before it.</summary>
    public int CountUntil(int sample)
    {
        var after = Notes.FindIndex(x => x.Data.TimeSamples > sample);
        return after < 0 ? Notes.Count : after;
    }

    /// <summary>Place on the road at a sample, after the given number of notes.</summary>
    public (Vector2 Position, float Turn) PlaceAt(int passed, int sample)
    {
        if (passed == 0)
            return (new(0, sample * Speed), 0);
        var last = Notes[passed - 1];
        return (last.Position + last.Up * ((sample - last.Data.TimeSamples) * Speed), last.Turn);
    }

    /// <summary>Positions of the first and the last checkpoint, as parts of the song. A missing one can't be reached.</summary>
    public (float? First, float? Last) Milestones(int length)
    {
        var parts = Notes.Where(static x => x.Data is { IsCheckpoint: true, TimeSamples: > 0 }).Select(x => (float)x.Data.TimeSamples / length).ToArray();
        return (parts.Length > 0 ? parts[0] : null, parts.Length > 1 ? parts[^1] : null);
    }

    /// <summary>Number of stars. The end of the song gives all three, however many lives are lost.</summary>
    public int Stars(float progress, int length)
    {
        var (first, last) = Milestones(length);
        return progress >= 1 ? 3 : progress >= last ? 2 : progress >= first ? 1 : 0;
    }
}

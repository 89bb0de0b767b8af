using System.Globalization;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the runner does when a note is hit.</summary>
public enum NoteAction
{
    Left,
    Right,
    Jump,
}

/// <summary>A level: one song and its notes. The editor writes the same file that the game reads.</summary>
public sealed record RhythmSaveData
{
    public List<RhythmNoteData> Notes { get; init; } = [];
    public string? AudioAssetPath { get; init; }
    public string? StartFogColor { get; init; }
    public string? StartLightColor { get; init; }

    /// <summary>Beats per minute; with 0, the game detects them from the song.</summary>
    public int Bpm { get; init; }
}

/// <summary>A note, with the changes of camera, colours and houses when it is hit.</summary>
public sealed record RhythmNoteData
{
    /// <summary>Time in samples from the song's start, at its own rate.</summary>
    public int TimeSamples { get; init; }
    public NoteAction Action { get; init; }
    public bool SetsFogColor { get; init; }
    public string? FogColor { get; init; }
    public bool SetsLightColor { get; init; }
    public string? LightColor { get; init; }
    public bool BuildingWipe { get; init; }
    public float TwoDCameraRotation { get; init; }
    public float ThreeDCameraRotation { get; init; }
    public float CameraZoomChange { get; init; }

    /// <summary>After a fall, the runner goes on from here.</summary>
    public bool IsCheckpoint { get; init; }
}

public static class RhythmColor
{
    /// <summary>#RGB, #RGBA, #RRGGBB or #RRGGBBAA.</summary>
    public static Color? Find(string? text)
    {
        if (text is not ['#', .. var digits] || digits.Length is not (3 or 4 or 6 or 8)
            || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out _))
        {
            return null;
        }
        return Color.Parse(digits.Length < 6 ? string.Concat(digits.Select(static x => new string(x, 2))) : digits);
    }
}

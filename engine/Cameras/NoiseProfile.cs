using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>One wave: how many random places it passes in a second, and how many units these are apart at most.</summary>
public readonly record struct NoiseWave(float Frequency, float Amplitude);

public readonly record struct NoiseLayer(NoiseWave X, NoiseWave Y, NoiseWave Z);

/// <summary>Describes how a camera shakes: as the sum of several waves.</summary>
public sealed record NoiseProfile(string Name, IReadOnlyList<NoiseLayer> Position)
{
    /// <summary>
    /// Reads a file with a list of layers: `[{"X": {"Frequency": 0.4, "Amplitude": 0.3}}]`. The camera doesn't move along axes that are left out.
    /// </summary>
    public static NoiseProfile Read(ResourceLocation location)
    {
        try
        {
            var layers = JsonSerializer.Deserialize<List<NoiseLayer>>(File.ReadAllText(location.File)) ?? [];
            return new(Path.GetFileNameWithoutExtension(location.File), layers);
        }
        catch (JsonException e)
        {
            throw new FormatException($"{location.File}: {e.Message}", e);
        }
    }

    /// <summary>The farthest that all layers together can move the camera to each side.</summary>
    public Vector2 Reach
    {
        get
        {
            var reach = Vector2.Zero;
            for (var i = 0; i < Position.Count; i++)
                reach += Vector2.Abs(new(Position[i].X.Amplitude, Position[i].Y.Amplitude)) / 2;
            return reach;
        }
    }

    /// <summary>Returns how far the camera is moved at a time; always the same for the same time.</summary>
    public Vector3 At(double seconds)
    {
        var sum = Vector3.Zero;
        for (var i = 0; i < Position.Count; i++)
        {
            var (x, y, z) = Position[i];
            sum += new Vector3(Wave(x, seconds, i * 3), Wave(y, seconds, i * 3 + 1), Wave(z, seconds, i * 3 + 2));
        }
        return sum;
    }

    private static float Wave(NoiseWave wave, double seconds, int row)
    {
        var at = seconds * wave.Frequency;
        var first = Math.Floor(at);
        var part = (float)(at - first);
        var smooth = part * part * (3 - 2 * part);
        return wave.Amplitude * (float.Lerp(Chance((int)first, row), Chance((int)first + 1, row), smooth) - 0.5f);
    }

    /// <summary>Returns a number from 0 to 1 that looks random, but is always the same for the same arguments.</summary>
    private static float Chance(int step, int row)
    {
        var mixed = (uint)step * 0x9E3779B1u ^ (uint)(row + 1) * 0x85EBCA77u;
        mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
        mixed = (mixed ^ mixed >> 12) * 0x297A2D39u;
        return (mixed ^ mixed >> 15) / (float)uint.MaxValue;
    }
}

using System.Globalization;

namespace Nightlore.Engine;

/// <param name="Ease">How the value moves on to the next key; evenly when empty.</param>
public readonly record struct CurveKey(float Time, float Value, Maths.Easing.EasingFunction? Ease = null);

/// <summary>
/// A value over time. As text: a number that stays, an easing's name, or keys as "time:value" with the easing between two of them,
/// such as "0:0 OutCubic 0.3:1 0.5:1 Hold 0.8:0".
/// </summary>
public sealed class AnimationCurve
{
    private readonly CurveKey[] keys;

    public AnimationCurve(params CurveKey[] keys)
    {
        if (keys.Length == 0)
            throw new ArgumentException("A curve needs a key.");
        for (var i = 1; i < keys.Length; i++)
        {
            if (keys[i].Time < keys[i - 1].Time)
                throw new ArgumentException("The keys of a curve must stand in the order of their times.");
        }
        this.keys = keys;
    }

    /// <summary>From 0 to 1 in a second, evenly.</summary>
    public static AnimationCurve Linear { get; } = Of(Maths.Easing.Linear);

    public IReadOnlyList<CurveKey> Keys => keys;

    /// <summary>The time of the last key.</summary>
    public float Length => keys[^1].Time;

    public static AnimationCurve Of(Maths.Easing.EasingFunction ease) => new(new(0, 0, ease), new(1, 1));

    /// <summary>Returns the value at a time. Before the first key and after the last one, it doesn't change.</summary>
    public float Evaluate(float time)
    {
        if (time <= keys[0].Time)
            return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time >= keys[i].Time)
                continue;
            var (from, to) = (keys[i - 1], keys[i]);
            var t = (time - from.Time) / (to.Time - from.Time);
            return from.Value + (to.Value - from.Value) * (from.Ease?.Invoke(t) ?? t);
        }
        return keys[^1].Value;
    }

    /// <exception cref="FormatException">Names what was expected.</exception>
    public static AnimationCurve Parse(string text)
    {
        if (FindEase(text.Trim()) is { } single)
            return Of(single);
        if (ReadNumber(text, out var constant))
            return new(new CurveKey(0, constant));

        var keys = new List<CurveKey>();
        foreach (var part in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (part.Split(':') is [var time, var value] && ReadNumber(time, out var at) && ReadNumber(value, out var reached))
                keys.Add(new(at, reached));
            else if (keys.Count > 0 && FindEase(part) is { } ease)
                keys[^1] = keys[^1] with { Ease = ease };
            else
                throw new FormatException(
                    $"'{part}' in the curve '{text}' is neither a key such as 0.3:1 nor an easing{NearMiss.Hint(part, Maths.Easing.Names)}");
        }
        try
        {
            return new([.. keys]);
        }
        catch (ArgumentException e)
        {
            throw new FormatException($"The curve '{text}': {e.Message}");
        }
    }

    private static bool ReadNumber(string text, out float number) => float.TryParse(text, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);

    private static Maths.Easing.EasingFunction? FindEase(string name) => name == "Hold" ? Hold : Maths.Easing.ParseEasingFunction(name);

    private static float Hold(float t) => t < 1 ? 0 : 1;
}

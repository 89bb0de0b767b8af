using System.Globalization;

namespace Nightlore.Engine;

/// <summary>
/// Named poses, from which moves are put together. A part has up to five numbers: turn, way across and up, width and height.
/// An arm or a leg has two: the turn of its upper part and that of its lower one.
/// </summary>
internal sealed class FigurePoses(Dictionary<string, Dictionary<string, string>> file)
{
    private const string Rest = "Rest";
    private static readonly string[] limbs = ["ArmNear", "ArmFar", "LegNear", "LegFar"];

    private readonly Dictionary<string, Dictionary<string, float[]>> poses = file.ToDictionary(static x => x.Key, static x => ReadPose(x.Value));

    /// <summary>
    /// Reads poses with their times, several at once, and the easing that leads to the next, such as "0:Ready OutSine 0.3:WindUp+Crouch InCubic 0.4:Hit".
    /// </summary>
    public Dictionary<string, BoneMove> Line(string text)
    {
        var line = new List<(float Time, Dictionary<string, float[]> Pose, Maths.Easing.EasingFunction? Ease)>();
        foreach (var part in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (part.Split(':') is [var time, var names] && float.TryParse(time, CultureInfo.InvariantCulture, out var at))
                line.Add((at, Add(names.Split('+')), null));
            else if (line.Count > 0 && Maths.Easing.ParseEasingFunction(part) is { } ease)
                line[^1] = line[^1] with { Ease = ease };
            else
                throw new FormatException(
                    $"'{part}' in '{text}' is neither a pose in time such as 0.3:Crouch nor an easing{NearMiss.Hint(part, Maths.Easing.Names)}");
        }

        var bones = line.SelectMany(static x => x.Pose.Keys).Distinct();
        return bones.ToDictionary(static x => x, bone => new BoneMove([.. Enumerable.Range(0, BoneMove.Properties.Length).Select(i =>
            line.TrueForAll(x => ValueOf(x.Pose, bone, i) == BoneMove.RestOf(i)) ? null
            : new AnimationCurve([.. line.Select(x => new CurveKey(x.Time, ValueOf(x.Pose, bone, i), x.Ease))]))]));
    }

    private static float ValueOf(Dictionary<string, float[]> pose, string bone, int property) =>
        pose.TryGetValue(bone, out var values) ? values[property] : BoneMove.RestOf(property);

    /// <summary>Combines poses: turns and ways are added, sizes are multiplied.</summary>
    private Dictionary<string, float[]> Add(string[] names)
    {
        var sum = new Dictionary<string, float[]>();
        foreach (var name in names)
        {
            if (name == Rest)
                continue;
            if (!poses.TryGetValue(name, out var pose))
                throw new FormatException($"There is no pose '{name}'{NearMiss.Hint(name, poses.Keys)}");
            foreach (var (bone, values) in pose)
                sum[bone] = sum.TryGetValue(bone, out var former) ? [.. values.Select((x, i) => i < 3 ? former[i] + x : former[i] * x)] : values;
        }
        return sum;
    }

    private static Dictionary<string, float[]> ReadPose(Dictionary<string, string> texts)
    {
        var pose = new Dictionary<string, float[]>();
        foreach (var (bone, text) in texts)
        {
            var numbers = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static x => float.Parse(x, CultureInfo.InvariantCulture)).ToArray();
            if (limbs.Contains(bone))
            {
                // Some creatures have limbs of a single part, which turns like an upper part.
                pose[bone] = Full([numbers[0]]);
                pose[bone.Insert(3, "Upper")] = Full([numbers[0]]);
                pose[bone.Insert(3, "Lower")] = Full([numbers.ElementAtOrDefault(1)]);
            }
            else
            {
                pose[bone] = Full(numbers);
            }
        }
        return pose;
    }

    private static float[] Full(float[] numbers) =>
        [.. Enumerable.Range(0, BoneMove.Properties.Length).Select(i => i < numbers.Length ? numbers[i] : BoneMove.RestOf(i))];
}

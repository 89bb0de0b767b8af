namespace Nightlore.Engine;

/// <summary>The current state of one layer of an animator, and the pose that results from it.</summary>
internal sealed class AnimatorLayer(AnimationLayer definition, int valueCount, Dictionary<AnimationTrack, int> values)
{
    private readonly float[] pose = new float[valueCount];
    private readonly float[] strength = new float[valueCount];
    private readonly float[] formerPose = new float[valueCount];
    private readonly float[] formerStrength = new float[valueCount];
    private readonly Dictionary<string, int> hashes = definition.States.ToDictionary(x => x.Name, x => Animator.HashOf($"{definition.Name}.{x.Name}"));
    private float fadeSeconds;
    private float fadeElapsed;

    public AnimationLayer Definition => definition;
    public float Weight { get; set; } = definition.Weight;
    public AnimationState First { get; } = definition.States.First(x => x.Name == definition.DefaultState);
    public AnimationState State { get; private set; } = definition.States[0];

    /// <summary>Seconds since the state began, including finished loops.</summary>
    public double Time { get; private set; }

    public bool IsFading => fadeElapsed < fadeSeconds;

    /// <summary>The clip's length in seconds. An empty clip counts as one second, so that its normalized time advances.</summary>
    private float Length => State.Clip.Length > 0 ? State.Clip.Length : 1;

    public AnimatorStateInfo Info => new(State.Name, hashes[State.Name], (float)(Time / Length), State.Clip.Length);

    /// <param name="name">The state's name, with or without "Layer." before it.</param>
    public AnimationState? Find(string name) => definition.States.FirstOrDefault(x => x.Name == name) ?? Find(Animator.HashOf(name));

    public AnimationState? Find(int fullPathHash) => definition.States.FirstOrDefault(x => hashes[x.Name] == fullPathHash);

    /// <summary>Makes a state the current one at once, and fades its pose in over the given seconds.</summary>
    public void Enter(AnimationState state, float normalizedTime, float seconds)
    {
        if (seconds > 0)
        {
            pose.CopyTo(formerPose, 0);
            strength.CopyTo(formerStrength, 0);
        }
        (fadeSeconds, fadeElapsed) = (seconds, 0);
        State = state;
        Time = normalizedTime * Length;
    }

    public void EndFade() => fadeSeconds = 0;

    public void Advance(float seconds)
    {
        Time += seconds;
        fadeElapsed += seconds;
    }

    /// <summary>Applies this layer's pose on top of the layers below.</summary>
    public void Apply(float[] result)
    {
        Array.Clear(strength);
        var length = State.Clip.Length;
        var time = State.Clip.IsLooping && length > 0 ? (float)(Time % length) : (float)Math.Min(Time, length);
        foreach (var track in State.Clip.Tracks)
        {
            if (!values.TryGetValue(track, out var at))
                continue;
            pose[at] = track.Curve.Evaluate(time);
            strength[at] = 1;
        }

        if (IsFading)
            Mix(fadeElapsed / fadeSeconds);
        if (Weight <= 0)
            return;
        for (var i = 0; i < result.Length; i++)
            result[i] += (pose[i] - result[i]) * (strength[i] * Math.Min(Weight, 1));
    }

    private void Mix(float t)
    {
        for (var i = 0; i < pose.Length; i++)
        {
            var (former, now) = (formerStrength[i] * (1 - t), strength[i] * t);
            strength[i] = former + now;
            if (strength[i] > 0)
                pose[i] = (formerPose[i] * former + pose[i] * now) / strength[i];
        }
    }
}

/*
 * Drives the layers of one controller and writes their mixed result into the scene. Bind looks up
 * the moved properties and their values when the controller changes; Prepare resets the parameters
 * and enters each layer's default state. In a frame, Step calls Update, which advances the layers,
 * makes due calls, takes transitions and then writes one pose. Entry points such as Play and
 * SetBool run Prepare themselves, so they work before the first frame.
 */
namespace Nightlore.Engine;

/// <summary>
/// Runs the states of a controller on its object and the object's descendants. While it runs, it sets every property that any of its clips moves:
/// properties that the current states don't move get their original values.
/// </summary>
public sealed class Animator : Component
{
    [Authored] private AnimationController? controller;
    [Authored] private float speed = 1;
    [Authored] private bool unscaled;
    [Authored] private bool writeDefaultsOnDisable;
    [Authored] private bool keepStateOnDisable;

    private readonly Dictionary<string, bool> parameters = [];
    private AnimatorLayer[] layers = [];
    /// <summary>
    /// One index means the same property in values, defaults, pose and the arrays of every layer;
    /// Bind creates them together.
    /// </summary>
    private AnimatedValue[] values = [];
    private float[] defaults = [];
    private float[] pose = [];
    private AnimationController? bound;
    private bool isReady;

    public AnimationController? Controller
    {
        get => controller;
        set
        {
            controller = value;
            isReady = false;
            if (IsRunning)
                Prepare();
        }
    }

    public float Speed { get => speed; set => speed = value; }

    /// <summary>If false, each layer begins with its default state whenever the animator is enabled.</summary>
    public bool KeepStateOnDisable { get => keepStateOnDisable; set => keepStateOnDisable = value; }

    public IReadOnlyList<AnimationParameter> Parameters => controller?.Parameters ?? [];

    private AnimatorLayer[] Layers
    {
        get
        {
            Prepare();
            return layers;
        }
    }

    /// <summary>Returns the number that identifies a state by its full name, "Layer.State". It is the same in every run of the program.</summary>
    public static int HashOf(string name)
    {
        // This is 32-bit FNV-1a over the UTF-16 letters, and it relies on the multiplication
        // wrapping around. string.GetHashCode wouldn't do, since it differs between runs.
        var hash = 2166136261;
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619;
        return (int)hash;
    }

    /// <summary>0 for a layer that doesn't exist.</summary>
    public float GetLayerWeight(int layer) => LayerAt(layer)?.Weight ?? 0;

    public void SetLayerWeight(int layer, float weight)
    {
        if (LayerAt(layer) is { } found)
            found.Weight = weight;
    }

    /// <summary>Returns the current state; during a cross-fade, the new one.</summary>
    public AnimatorStateInfo GetCurrentState(int layer = 0) => LayerAt(layer)?.Info ?? default;

    public void Play(string state, int layer = 0, float normalizedTime = 0) => CrossFade(state, 0, layer, normalizedTime);

    public void Play(int fullPathHash, int layer = 0, float normalizedTime = 0) => CrossFade(fullPathHash, 0, layer, normalizedTime);

    public void CrossFade(string state, float seconds, int layer = 0, float normalizedTime = 0)
    {
        if (LayerAt(layer)?.Find(state) is not { } found)
            Log.Warning($"{this} has no state '{state}' on layer {layer}{NearMiss.Hint(state, LayerAt(layer)?.Definition.States.Select(x => x.Name) ?? [])}");
        else
            Enter(layer, found, normalizedTime, seconds);
    }

    public void CrossFade(int fullPathHash, float seconds, int layer = 0, float normalizedTime = 0)
    {
        if (LayerAt(layer)?.Find(fullPathHash) is not { } found)
            Log.Warning($"{this} has no state with the hash {fullPathHash} on layer {layer}.");
        else
            Enter(layer, found, normalizedTime, seconds);
    }

    private AnimatorLayer? LayerAt(int layer) => layer >= 0 && layer < Layers.Length ? layers[layer] : null;

    /// <summary>Ends all fades between states at once.</summary>
    public void EndFades()
    {
        foreach (var layer in Layers)
            layer.EndFade();
    }

    public bool GetBool(string parameter) => parameters.GetValueOrDefault(parameter);

    public void SetBool(string parameter, bool value)
    {
        // Must come first: a Prepare that ran later would set the parameter back to its starting
        // value.
        Prepare();
        if (parameters.ContainsKey(parameter))
            parameters[parameter] = value;
        else
            Log.Warning($"{this} has no parameter '{parameter}'{NearMiss.Hint(parameter, parameters.Keys)}");
    }

    [Wired]
    public void SetTrigger(string parameter) => SetBool(parameter, true);

    [Wired]
    public void ResetTrigger(string parameter) => SetBool(parameter, false);

    /// <summary>Advances all layers and applies the pose. This happens automatically in every frame.</summary>
    public void Update(float seconds)
    {
        Prepare();
        for (var i = 0; i < layers.Length; i++)
            Advance(i, seconds * speed);
        Show();
    }

    internal void Step()
    {
        if (controller is not null && !SceneObject.StandsStill)
            Update(unscaled ? Host.Time.UnscaledDelta : Host.Time.Delta);
    }

    protected override void OnEnabled()
    {
        Host.Part<Animators>().Add(this);
        // Enters the default states right away, so their first calls don't wait for a frame. If
        // the state was kept, isReady is still true and the layers go on where they stopped.
        Prepare();
    }

    protected override void OnDisabled()
    {
        Host.Part<Animators>().Remove(this);
        if (writeDefaultsOnDisable)
            Write(defaults);
        if (!keepStateOnDisable)
            isReady = false;
    }

    private void Prepare()
    {
        if (isReady || controller is null)
            return;
        // Set before the rest, because behaviours and calls that run below may use Play or
        // SetBool, which come back here and would otherwise start over without end.
        isReady = true;

        if (bound != controller)
            Bind(controller);
        foreach (var parameter in controller.Parameters)
            parameters[parameter.Name] = parameter.IsOn;
        for (var i = 0; i < layers.Length; i++)
        {
            var first = layers[i].First;
            foreach (var behaviour in first.Behaviours)
                behaviour.OnStateMachineEnter(this, i);
            Enter(i, first, 0, 0);
        }
    }

    private void Bind(AnimationController now)
    {
        bound = now;
        parameters.Clear();
        var found = new List<AnimatedValue>();
        var places = new Dictionary<(string, string), int>();
        var tracks = new Dictionary<AnimationTrack, int>();
        foreach (var track in now.Clips.SelectMany(x => x.Tracks))
        {
            try
            {
                // Tracks for the same path and property share a place: if two clips move
                // `CanvasGroup.Alpha` and one moves `Transform.LocalPosition.X` on the same
                // object, there are two places.
                if (!places.TryGetValue((track.Path, track.Property), out var place))
                {
                    found.Add(AnimatedProperty.Find(SceneObject, track));
                    places.Add((track.Path, track.Property), place = found.Count - 1);
                }
                tracks[track] = place;
            }
            catch (FormatException e)
            {
                Log.Error($"The animation '{now.Name}' can't move {track.Property}: {e.Message}");
            }
        }
        values = [.. found];
        // Read before the new layers write anything, and not again until another controller is
        // bound.
        defaults = [.. found.Select(x => x.Read())];
        pose = new float[values.Length];
        layers = [.. now.Layers.Select(x => new AnimatorLayer(x, values.Length, tracks))];
    }

    private void Enter(int layer, AnimationState state, float normalizedTime, float seconds)
    {
        // The layer changes first, so that behaviours and calls already see the new state. The -1
        // below lets Call include calls at exactly 0.
        layers[layer].Enter(state, normalizedTime, seconds);
        foreach (var behaviour in state.Behaviours)
            behaviour.OnStateEnter(this, layers[layer].Info, layer);
        if (normalizedTime <= 0)
            Call(state.Clip, -1, 0);
    }

    private void Advance(int index, float seconds)
    {
        var layer = layers[index];
        var (state, from) = (layer.State, layer.Time);
        layer.Advance(seconds);
        // A behaviour may change the state here; the calls of the old clip are then left out,
        // since `from` and the layer's time no longer belong together.
        foreach (var behaviour in state.Behaviours)
            behaviour.OnStateUpdate(this, layer.Info, index);
        if (layer.State == state)
            Call(state.Clip, from, layer.Time);

        // A transition without length may lead to a state that is left again at once.
        for (var count = 0; count < 8 && FindTransition(layer) is { } transition; count++)
        {
            // Triggers are used up before entering, so that the next round doesn't take a move by
            // them again.
            foreach (var condition in transition.When)
                UseTrigger(condition);
            Enter(index, layer.Find(transition.To)!, 0, transition.Seconds);
        }
    }

    private AnimationTransition? FindTransition(AnimatorLayer layer)
    {
        foreach (var transition in layer.Definition.Transitions)
        {
            // A move from all states skips the one it leads to; otherwise it would restart that
            // state in every frame in which its conditions hold. A move with its own `from` may
            // lead back to itself.
            if (transition.From is { } from ? from != layer.State.Name : transition.To == layer.State.Name)
                continue;
            // Normalized time goes on growing over loops, so an exit of 2 waits for two full runs.
            if (transition.Exit is { } exit && layer.Info.NormalizedTime < exit)
                continue;
            var holds = true;
            foreach (var condition in transition.When)
                holds &= GetBool(condition.Parameter) == condition.IsOn;
            if (holds)
                return transition;
        }
        return null;
    }

    private void UseTrigger(AnimationCondition condition)
    {
        foreach (var parameter in Parameters)
        {
            // A condition such as `!jump` needs the trigger to be false and leaves it alone. Bools
            // keep their value as well.
            if (condition.IsOn && parameter.Name == condition.Parameter && parameter.Kind == AnimationParameterKind.Trigger)
                parameters[condition.Parameter] = false;
        }
    }

    /// <summary>Makes the calls that are due between two times, once for each run of a loop.</summary>
    private void Call(AnimationClip clip, double from, double to)
    {
        if (clip.Calls.Length == 0)
            return;
        foreach (var call in clip.Calls)
        {
            // Counts the runs in which the call's time lies after `from` and not after `to`, so a
            // border isn't counted twice. With length 2, a call at 0.5 and times 1.9 to 4.6, it is
            // floor(2.05) - floor(0.7) = 2, for 2.5 and 4.5.
            var times = clip.IsLooping && clip.Length > 0
                ? (int)(Math.Floor((to - call.Time) / clip.Length) - Math.Floor((from - call.Time) / clip.Length))
                : call.Time > from && call.Time <= to ? 1 : 0;
            // On entry there is no earlier run. With length 2 and a call at 1.5, the formula above
            // would give floor(-0.75) - floor(-1.25) = 1 for the times -1 to 0.
            if (from < 0)
                times = call.Time <= to ? 1 : 0;
            for (; times > 0; times--)
                Call(call);
        }
    }

    private void Call(AnimationCall call)
    {
        foreach (var component in SceneObject.Components)
        {
            if (WiredCall.FindMethod(component.GetType(), call.Method) is null)
                continue;
            // An exception is only logged, so the other layers still advance and the pose is still
            // written.
            try
            {
                new WiredCall(component, call.Method, call.Argument, call.Argument is not null).Invoke(null);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component}.{call.Method}, called by an animation");
            }
            return;
        }
        Log.Error($"An animation calls '{call.Method}', but no component of '{SceneObject.Path}' has a wired method of that name.");
    }

    private void Show()
    {
        // Starting from the defaults is what returns properties that no current state moves. The
        // layers then cover each other in order: over a value of 0, an upper layer with pose 1 and
        // weight 0.25 gives 0.25.
        defaults.CopyTo(pose, 0);
        foreach (var layer in layers)
            layer.Apply(pose);
        Write(pose);
    }

    private void Write(float[] shown)
    {
        // Writes every bound property, changed or not, so a value set from outside lasts only
        // until the next Update.
        for (var i = 0; i < shown.Length; i++)
            values[i].Write(shown[i]);
    }
}

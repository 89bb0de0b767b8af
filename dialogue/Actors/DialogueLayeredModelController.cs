/*
 * Controls how a layered figure looks: expression, parameters, layer tints, stage light and
 * fading. Script calls write straight to the figure, while each frame OnUpdate advances the
 * queues, reports a changed expression and blends the light, and OnLateUpdate moves the fade on.
 * The tint list is kept beside the figure because a snapshot is restored by replaying it.
 * ReadSnapshot has to read values in exactly the order in which WriteSnapshot writes them.
 */
using Nightlore.Engine;

namespace Nightlore;

public readonly record struct LayeredModelColorOptions(Color Color, bool ScreenMode = false, bool Clear = false, IReadOnlyList<string>? Filter = null);

/// <summary>
/// An actor in layers: its motions are in <c>DialogueLayeredModelController.Queues.cs</c>, everything else that a script can change of it here.
/// </summary>
public sealed partial class DialogueLayeredModelController : DialogueActorBody, IDialogueActorAnimator, IDialogueComponentSnapshotHandler
{
    /// <summary>How strongly the background's colour tints the actors.</summary>
    private const float PlaceLight = 0.3f;

    /// <summary>
    /// Multiplies each channel of the light while the actor listens, so a channel of 1 becomes
    /// 0.72.
    /// </summary>
    private const float ListenersLight = 0.72f;

    private LayeredFigure? model;
    private LayeredModelParamsController? paramsController;
    private int oldExpressionIndex = -1;
    private Sprite? place;

    /// <summary>What scripts have laid over the figure, without what a later colour covers.</summary>
    private LayeredModelColorOptions[] tints = [];
    private readonly PlaybackValue<LayeredModelColorOptions[]> recordedTints = new("tints", []);
    private Color light = Color.White;

    /// <summary>From 0, unseen behind a close-up, to 1.</summary>
    private float sight = 1;
    private float secondsToSight;

    /// <summary>The new index and the former one; once for all changes of a frame.</summary>
    public event Action<int, int>? ExpressionChanged;

    public LayeredFigure LayeredModel => model != null ? model : model = GetComponentInChildren<LayeredFigure>()
        ?? throw new InvalidOperationException($"The actor '{Name}' has no {nameof(LayeredFigure)} below it.");

    /// <summary>
    /// May stay null, unlike LayeredModel, so callers use a null-conditional call; while it is
    /// null, each access looks again.
    /// </summary>
    public LayeredModelParamsController? ParamsController =>
        paramsController != null ? paramsController : paramsController = LayeredModel.GetComponent<LayeredModelParamsController>();

    public override Transform? RendererTransform => LayeredModel.Transform;

    public override float Opacity { get => LayeredModel.Opacity; set => LayeredModel.Opacity = value; }

    protected override WorldRenderer Renderer => LayeredModel;

    /// <summary>Another actor speaks.</summary>
    public bool IsListening { get; set; }

    /// <summary>Another actor is in a close-up.</summary>
    public bool IsOutOfSight { get; private set; }

    /// <summary>Of <see cref="ActorExpression.All"/>; -1 for none.</summary>
    public int CurrentExpressionIndex { get => LayeredModel.Pose.Expression; set => LayeredModel.Pose.Expression = value; }

    /// <summary>Expressions that follow by themselves; after going back to this moment the last one is shown.</summary>
    internal List<string>? ExpressionsToCome { get; set; }

    /// <param name="seconds">For the way there; 0 is at once. A change that is under way goes on.</param>
    public void SetOutOfSight(bool value, float seconds)
    {
        // A repeated value returns here, so it neither restarts a fade nor changes its speed.
        if (IsOutOfSight == value)
            return;
        (IsOutOfSight, secondsToSight) = (value, seconds);
        // No time has passed, so with seconds above 0 this leaves the alpha alone; with 0 the step
        // is 1 and the change is complete at once.
        ComeIntoSight(0);
    }

    public void SetParam(string key, float value)
    {
        // An unknown key only logs a warning; the value is still passed on below.
        if (LayeredModel.Pose.Find(key) is null)
            Log.Warning($"The figure '{Name}' has no parameter '{key}'{NearMiss.Hint(key, LayeredModel.Pose.Parameters.Select(static x => x.Id))}");
        ParamsController?.SetParam(key, value);
    }

    public void ResetParam(string key) => ParamsController?.ResetParam(key);

    public void ClearParams() => ParamsController?.ClearParams();

    public void SetColorOption(LayeredModelColorOptions options)
    {
        // A colour without a filter covers every layer, so earlier entries of its mode can go; a
        // filtered one covers only some, so all earlier entries stay. After multiply red and
        // screen blue, an unfiltered multiply green leaves screen blue, then green. The order
        // matters, because ReadSnapshot replays the list from the front.
        tints = [.. tints.Where(x => options.Filter is not null || x.ScreenMode != options.ScreenMode), options];
        Tint(options);
    }

    private void Tint(LayeredModelColorOptions options)
    {
        foreach (var layer in LayeredModel.Pose.Layers)
        {
            if (options.Filter is { } filter && !IsMeant(layer.Name, filter))
                continue;
            // Clearing writes the neutral colour of the mode: screening with black and multiplying
            // by white both change nothing.
            if (options.ScreenMode)
                layer.Screen = options.Clear ? Color.Black : options.Color;
            else
                layer.Multiply = options.Clear ? Color.White : options.Color;
        }
    }

    /// <summary>Back to how the figure rests, feelings and held parameters included.</summary>
    public async Task ReturnToDefaultAnimationAsync()
    {
        if (AnimatorData?.FindAnimationLayerData("Expressions") is { } expressions)
            SetAnimationLayerWeight(expressions.LayerIndex, 0);
        if (!IsCurrentAnimationReturnOrDefault(0))
            await SetReturnAnimationAsync(0);
        ParamsController?.ClearParams();
    }

    public void WriteSnapshot(SnapshotWriterScope scope)
    {
        scope.Write(ExpressionsToCome is [.., var last] ? ActorExpression.Find(last) : CurrentExpressionIndex);
        scope.Write(queuedAnimationLayers.Length);
        for (var layer = 0; layer < queuedAnimationLayers.Length; layer++)
        {
            var animation = GetCurrentAnimation(layer);
            scope.Write((byte)animation.Type);
            // -1 marks an animation that is not valid; ReadSnapshot then looks up the default
            // state instead of the recorded type.
            scope.Write(animation.IsValid ? animation.StateIndex : -1);
            scope.Write(GetAnimationLayerWeight(layer));
        }
        recordedTints.Value = tints;
        recordedTints.Write(scope);
        var held = ParamsController?.Params;
        // The count goes first so that the reader knows how many pairs follow; without a
        // controller it is 0.
        scope.Write(held?.Count ?? 0);
        foreach (var (id, value) in held ?? new Dictionary<string, float>())
        {
            scope.WritePropertyName(id);
            scope.Write(value);
        }
    }

    public void ReadSnapshot(SnapshotReaderScope scope)
    {
        (CurrentExpressionIndex, ExpressionsToCome) = (scope.ReadInt32(), null);
        var layers = scope.ReadInt32();
        for (var layer = 0; layer < layers; layer++)
        {
            var (type, state, weight) = ((AnimationStateType)scope.ReadByte(), scope.ReadInt32(), scope.ReadSingle());
            // Emptied before the recorded state is played, so that nothing queued after the
            // snapshot's moment follows it.
            queuedAnimationLayers[layer].Clear();
            PlayAndImmediatelyComplete(
                AnimatorData?.FindAnimationLayerData(layer)?.FastLookup(state < 0 ? AnimationStateType.Default : type, state) ?? default);
            SetAnimationLayerWeight(layer, weight);
        }
        recordedTints.Read(scope);
        tints = recordedTints.ReplayValue;
        // Both modes are set to neutral first, since the replay touches only layers that a
        // recorded tint names. Tint is used instead of SetColorOption because the list is already
        // complete and must not grow.
        Tint(new(Color.White));
        Tint(new(Color.Black, ScreenMode: true));
        foreach (var tint in tints)
            Tint(tint);
        ClearParams();
        for (var count = scope.ReadInt32(); count > 0; count--)
        {
            var id = scope.ReadPropertyNameString();
            ParamsController?.SetParam(id, scope.ReadSingle());
        }
    }

    protected override void OnCreated() => CreateQueues();

    protected override void OnUpdate()
    {
        UpdateQueues();
        if (CurrentExpressionIndex != oldExpressionIndex)
        {
            var former = oldExpressionIndex;
            // Stored before the event is raised, so if a handler changes the expression again, the
            // next frame reports that as a change of its own.
            oldExpressionIndex = CurrentExpressionIndex;
            ExpressionChanged?.Invoke(oldExpressionIndex, former);
        }
        TakeLight();
    }

    protected override void OnLateUpdate() => ComeIntoSight(Host.Time.Delta);

    /// <summary>A lone "!" leaves out all that no later word names; "!Name" leaves out one.</summary>
    private static bool IsMeant(string layer, IReadOnlyList<string> filter)
    {
        // The first word that names the layer decides. With "!", "Hair" only Hair is meant; with
        // "!Hair" all but Hair. A filter of plain names without a lone "!" excludes nothing, and
        // neither does an empty one.
        var skips = false;
        foreach (var word in filter)
        {
            // The length check makes the match exact: "!LongHair" ends with "Hair" but does not
            // leave out the layer Hair.
            if (word == "!")
                skips = true;
            else if (word == layer)
                return true;
            else if (word.Length == layer.Length + 1 && word[0] == '!' && word.EndsWith(layer, StringComparison.Ordinal))
                return false;
        }
        return !skips;
    }

    /// <summary>Tints actors with the background's colour. With a new background the tint changes softly.</summary>
    private void TakeLight()
    {
        var now = GetComponentInParent<DialogueScene>()?.BackgroundRenderer?.Sprite;
        // The mean colour is computed only when the sprite changes, not each frame.
        if (!ReferenceEquals(place, now))
        {
            place = now;
            var mean = now?.Texture.FindMeanColor() ?? Color.White;
            // Dividing by the brightest channel keeps the hue and drops the darkness; 0.01
            // prevents division by zero on a black picture. A mean of (0.5, 0.25, 0.25) becomes
            // (1, 0.5, 0.5), and 0.3 of the way from white gives (1, 0.85, 0.85).
            var brightest = Math.Max(Math.Max(mean.R, mean.G), Math.Max(mean.B, 0.01f));
            light = Color.Lerp(Color.White, new(mean.R / brightest, mean.G / brightest, mean.B / brightest, 1), PlaceLight);
        }
        var own = IsListening ? new Color(light.R * ListenersLight, light.G * ListenersLight, light.B * ListenersLight, 1) : light;
        // The exponential makes the blend independent of the frame rate: about 63 % of the way is
        // covered in 0.25 seconds. Alpha is then set from the fade, which the blend must not
        // alter.
        LayeredModel.Color = Color.Lerp(LayeredModel.Color, own, 1 - MathF.Exp(-4 * Host.Time.Delta)).WithAlpha(sight);
    }

    private void ComeIntoSight(float passed)
    {
        // A fade over 0.5 seconds moves by 0.2 in a frame of 0.1 seconds. It starts from the
        // present value, so a change of direction midway does not jump.
        var step = secondsToSight > 0 ? passed / secondsToSight : 1;
        sight = Math.Clamp(IsOutOfSight ? sight - step : sight + step, 0, 1);
        LayeredModel.Color = LayeredModel.Color.WithAlpha(sight);
    }
}

/*
 * Schedules motions and pauses for each layer of the animator. CreateQueues has to run first; it
 * makes a list and a slot for the step in progress per layer. The queueing methods only append to
 * the lists. UpdateQueues, meant for once a frame, lets Advance move the first item into a free
 * slot and empties the slot when the step is done. The Set methods for motions skip this: they
 * empty list and slot and play at once. Either way, PlayAnimationAndUpdateState starts the motion.
 */
using System.Globalization;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Each layer of the animator has a line of motions and pauses. None cuts another off: a motion waits until the one before has reached its end,
/// unless it clears the line; then what runs jumps to its end first.
/// </summary>
public sealed partial class DialogueLayeredModelController
{
    private const float BlendToDefault = 1;
    /// <summary>
    /// The shortest blend into a motion, used wherever no longer one is asked for.
    /// </summary>
    private const float Softness = 0.25f;

    /// <summary>
    /// Indexed by layer, as is the array below. Both are empty until CreateQueues, so whatever is
    /// queued earlier is dropped.
    /// </summary>
    private List<QueueItem>[] queuedAnimationLayers = [];
    private ProcessingQueueItemState?[] processing = [];
    private Animator? animator;

    /// <summary>None while the figure has no animator.</summary>
    public LayeredModelAnimatorData? AnimatorData { get; private set; }

    /// <param name="WaitTime">Above 0 it is a pause, and nothing else counts.</param>
    /// <param name="Clear">What waits before it is dropped.</param>
    /// <param name="Skippable">Dropped when that motion plays already.</param>
    public readonly record struct QueueItem(float WaitTime, AnimationLookupKey Animation, bool Clear, float NormalizedTime, bool Skippable)
    {
        public override string ToString() => WaitTime > 0 ? $"WAIT {WaitTime}" : Animation.Name ?? "None";
    }

    /// <summary>
    /// Holds the progress of a step apart from its item, which can't be changed.
    /// </summary>
    private sealed class ProcessingQueueItemState(QueueItem item)
    {
        public QueueItem Item => item;
        public float Elapsed { get; set; }

        /// <summary>It has already forced the motion before it to its end.</summary>
        public bool SetWasUsed { get; set; }
    }

    /// <summary>
    /// Asks the animator, not the line, for what plays. The key is empty without an animator or
    /// when the layer's data doesn't know the state.
    /// </summary>
    public AnimationLookupKey GetCurrentAnimation(int layerIndex) =>
        animator is null
            ? default
            : AnimatorData?.FindAnimationLayerData(layerIndex)?.CreateLookupKeyOfCurrentState(animator.GetCurrentState(layerIndex)) ?? default;

    public string? GetAnimationName(int layerIndex) => GetCurrentAnimation(layerIndex).Name;

    /// <summary>
    /// A state that isn't recognised counts as being at rest, too.
    /// </summary>
    public bool IsCurrentAnimationReturnOrDefault(int layerIndex) =>
        GetCurrentAnimation(layerIndex) is { Type: AnimationStateType.Return or AnimationStateType.Default } or { IsValid: false };

    public float GetAnimationLayerWeight(int layerIndex) => animator?.GetLayerWeight(layerIndex) ?? 0;

    public void SetAnimationLayerWeight(int layerIndex, float weight)
    {
        if (layerIndex > 0)
            animator?.SetLayerWeight(layerIndex, weight);
    }

    /// <summary>Plays now and drops what waits. "return" leads back from the present pose; a "?" at the end skips what plays already.</summary>
    public void SetAnimation(int layerIndex, string name, float normalizedTime = 0, bool skippable = false)
    {
        (name, skippable) = ReadSkippable(name, skippable);
        // The way back is skippable whatever the caller says, so a return that plays already isn't
        // started again.
        if (name.Equals(Nightlore.AnimationsLayer.ReturnAlias, StringComparison.OrdinalIgnoreCase))
            SetReturnAnimation(layerIndex, normalizedTime, skippable: true);
        else if (Find(name, layerIndex) is { IsValid: true } key)
            SetAnimationKey(key, normalizedTime, skippable);
    }

    public void SetAnimationKey(AnimationLookupKey key, float normalizedTime, bool skippable)
    {
        if (!key.IsValid)
            return;
        // Both must be emptied, or the next update would go on with an old step over the new
        // motion.
        queuedAnimationLayers[key.LayerIndex].Clear();
        processing[key.LayerIndex] = null;
        PlayAnimationAndUpdateState(key, clearMotions: true, normalizedTime, 0, skippable);
    }

    /// <summary>Lines up a motion, or a pause of so many seconds.</summary>
    public void QueueAnimation(string animationNameOrWaitTime, int layerIndex, bool cleared = false, float normalizedTime = 0, bool skippable = false)
    {
        if (string.IsNullOrEmpty(animationNameOrWaitTime) || layerIndex < 0 || layerIndex >= queuedAnimationLayers.Length)
            return;
        (var name, skippable) = ReadSkippable(animationNameOrWaitTime, skippable);
        // Numbers are tried first, always with a decimal point: "0.5" is a pause of half a second,
        // never the name of a motion.
        if (float.TryParse(name, NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds))
            EnqueueAnimationWait(seconds, layerIndex, cleared: false);
        else if (name.Equals(Nightlore.AnimationsLayer.ReturnAlias, StringComparison.OrdinalIgnoreCase))
            EnqueueReturnAnimation(layerIndex, cleared, normalizedTime, skippable);
        else if (Find(name, layerIndex) is { IsValid: true } key)
            Enqueue(layerIndex, new(0, key, cleared, normalizedTime, skippable));
    }

    public void SetAnimationWait(int layerIndex, float waitTime)
    {
        // Only what waits is dropped. The step in progress runs on, and the pause begins after it.
        // The layer must exist.
        queuedAnimationLayers[layerIndex].Clear();
        EnqueueAnimationWait(waitTime, layerIndex, cleared: false);
    }

    /// <summary>
    /// With a wait of 0 or less the item is no pause, and Advance drops it for its empty key.
    /// </summary>
    public void EnqueueAnimationWait(float wait, int layerIndex, bool cleared) => Enqueue(layerIndex, new(wait, default, cleared, 0, false));

    public void SetReturnAnimation(int layerIndex, float normalizedTime, bool skippable)
    {
        if (GetCurrentAnimation(layerIndex) is not { IsValid: true } current)
            return;
        // From "m_smile" this leads to "m_smile_return" if the layer has it, otherwise straight to
        // the default state.
        var key = AnimatorData!.FindAnimationLayerData(layerIndex)!.CreateReturnLookup(current.Name!);
        SetAnimationKey(key.IsValid ? key : AnimatorData.CreateDefaultLookup(layerIndex), normalizedTime, skippable);
    }

    public void EnqueueReturnAnimation(int layerIndex, bool clearCurrent, float normalizedTime, bool skippable)
    {
        // Chosen by what plays now, not by what will play when its turn comes; Advance therefore
        // looks up the way back once more. Without a return state the key is empty and the item is
        // dropped at its turn.
        if (GetCurrentAnimation(layerIndex) is { IsValid: true } current)
            Enqueue(layerIndex,
                new(0, AnimatorData!.FindAnimationLayerData(layerIndex)!.CreateReturnLookup(current.Name!), clearCurrent, normalizedTime, skippable));
    }

    /// <summary>Ends when the figure is back.</summary>
    public async Task SetReturnAnimationAsync(int layerIndex)
    {
        SetReturnAnimation(layerIndex, 0, skippable: false);
        // The clip is found by the name of the current state, so the two must agree. Without such
        // a clip, or with one of no length, the task ends without waiting.
        if (animator?.Controller?.Clips.FirstOrDefault(x => x.Name == GetAnimationName(layerIndex)) is { Length: > 0 } clip)
            await Wait.Seconds(clip.Length, DestroyToken);
    }

    public void SetDefaultAnimation(int layerIndex, float normalizedTime) =>
        SetAnimationKey(AnimatorData?.CreateDefaultLookup(layerIndex) ?? default, normalizedTime, skippable: false);

    public void EnqueueDefaultAnimation(int layerIndex, bool clearCurrent, float normalizedTime, bool skippable) =>
        Enqueue(layerIndex, new(0, AnimatorData?.CreateDefaultLookup(layerIndex) ?? default, clearCurrent, normalizedTime, skippable));

    /// <summary>Shows the end pose of what plays at once.</summary>
    public void CompleteCurrentAnimation(int layerIndex, bool forced)
    {
        // Unless forced, a motion that has reached its end is left alone.
        if (animator is null || !forced && animator.GetCurrentState(layerIndex).NormalizedTime >= 1)
            return;
        animator.Play(animator.GetCurrentState(layerIndex).FullPathHash, layerIndex, 1);
    }

    public void ClearPlayingMotions() => animator?.EndFades();

    void IDialogueActorAnimator.SetAnimation(int layerIndex, string animationName, object? options)
    {
        var wanted = options as DialogueActorLayeredModelAnimationOptions ?? new();
        // An empty name with a delay is a request for a pause; without a delay it does nothing.
        if (!string.IsNullOrEmpty(animationName))
            SetAnimation(layerIndex, animationName, wanted.NormalizedTime, wanted.Skippable);
        else if (wanted.Delay > 0)
            SetAnimationWait(layerIndex, wanted.Delay);
    }

    void IDialogueActorAnimator.QueueAnimation(int layerIndex, string animationName, object? options)
    {
        var wanted = options as DialogueActorLayeredModelAnimationOptions ?? new();
        QueueAnimation(animationName, layerIndex, wanted.Clear, wanted.NormalizedTime, wanted.Skippable);
    }

    /// <summary>
    /// "smile?" becomes "smile" and skippable; without the mark the caller's own choice stands.
    /// </summary>
    private static (string Name, bool Skippable) ReadSkippable(string name, bool skippable) =>
        name.EndsWith('?') ? (name.TrimEnd('?'), true) : (name, skippable);

    /// <summary>
    /// Calling it again starts with empty lines, so waiting motions are lost.
    /// </summary>
    private void CreateQueues()
    {
        animator = GetComponentInChildren<Animator>();
        AnimatorData = animator?.Controller is { } controller ? new(controller) : null;
        var count = AnimatorData?.AnimationsLayer.Length ?? 0;
        processing = new ProcessingQueueItemState?[count];
        queuedAnimationLayers = new List<QueueItem>[count];
        for (var i = 0; i < count; i++)
            queuedAnimationLayers[i] = [];
    }

    private AnimationLookupKey Find(string name, int layerIndex)
    {
        var key = AnimatorData?.FindAnimation(name, layerIndex) ?? default;
        if (!key.IsValid)
        {
            // The suggestions leave out "m_", as scripts may.
            Log.Warning($"The actor '{Name}' has no motion '{name}' on layer {layerIndex}"
                + NearMiss.Hint(name, AnimatorData?.FindAnimationLayerData(layerIndex)?.States.Select(
                    static x => x.StartsWith("m_", StringComparison.Ordinal) ? x[2..] : x) ?? []));
        }
        return key;
    }

    private void Enqueue(int layerIndex, QueueItem item)
    {
        // An unknown layer is ignored here, so the public queueing methods needn't check it
        // themselves.
        if (layerIndex >= 0 && layerIndex < queuedAnimationLayers.Length)
            queuedAnimationLayers[layerIndex].Add(item);
    }

    private void PlayAnimationAndUpdateState(AnimationLookupKey key, bool clearMotions, float normalizedTime, float blendTime, bool skippable)
    {
        // Comes before the checks, so the actor is activated even if the motion is then skipped.
        SceneObject.SetActive(true);
        if (animator is null || !key.IsValid || skippable && animator.GetCurrentState(key.LayerIndex).FullPathHash == key.Hash)
            return;
        if (clearMotions)
            ClearPlayingMotions();
        // Motions blend in, except one that should be at its end already.
        animator.CrossFade(key.Hash, normalizedTime >= 1 ? 0 : Math.Max(blendTime, Softness), key.LayerIndex, normalizedTime);
        // A step of no time lets the animator take up the change now, without moving the motion
        // on.
        animator.Update(0);
    }

    private void PlayAndImmediatelyComplete(AnimationLookupKey key)
    {
        // Nothing to do if this very motion already stands at its end.
        if (animator is null || !key.IsValid || animator.GetCurrentState(key.LayerIndex) is { NormalizedTime: >= 1 } now && now.FullPathHash == key.Hash)
            return;
        animator.Play(key.Hash, key.LayerIndex, 1);
        animator.Update(0);
    }

    private void UpdateQueues()
    {
        for (var i = 0; i < queuedAnimationLayers.Length; i++)
        {
            // Time is added after the check, so a pause starts from 0. With 0.2 seconds a frame, a
            // pause of 0.5 is checked at 0, 0.2, 0.4 and 0.6 and ends in the fourth update. A
            // finished step frees the slot, and the next item is taken in the next update.
            if (!Advance(i) && processing[i] is { } step)
                step.Elapsed += Host.Time.Delta;
            else
                processing[i] = null;
        }
    }

    /// <summary>True when the step in progress is done.</summary>
    private bool Advance(int layer)
    {
        var queue = queuedAnimationLayers[layer];
        // The last clearing item counts. In a line of four whose third item clears, the index is 2
        // and the first two go. At index 0 nothing stands before it.
        if (queue.FindLastIndex(static x => x.Clear) is > 0 and var clearing)
            queue.RemoveRange(0, clearing);
        // A clearing item also takes the slot from a step in progress, so it cuts a pause short.
        // Other items wait for a free slot.
        if (queue.Count > 0 && (processing[layer] is null || queue[0].Clear))
        {
            processing[layer] = new(queue[0]);
            queue.RemoveAt(0);
        }
        if (processing[layer] is not { } step)
            return false;
        if (step.Item.WaitTime > 0)
            return step.Elapsed >= step.Item.WaitTime;

        var (wanted, current) = (step.Item.Animation, GetCurrentAnimation(layer));
        // Dropped as done: there is nothing to play, the present state is unknown, or the motion
        // plays already and may be skipped.
        if (!wanted.IsValid || !current.IsValid || step.Item.Skippable && wanted.Hash == current.Hash)
            return true;
        var isOver = animator!.GetCurrentState(layer).NormalizedTime >= 1;
        switch (wanted.Type)
        {
            case AnimationStateType.State:
                // A motion may start from the default state at any time; anything else must have
                // reached its end.
                if (current.Type != AnimationStateType.Default && !isOver)
                {
                    // Only an ordinary motion is pushed to its end; a return runs out by itself.
                    // The mark keeps this to one push, and the new motion starts in a later
                    // update, once the end is seen.
                    if (current.Type == AnimationStateType.State && step is { Item.Clear: true, SetWasUsed: false })
                    {
                        step.SetWasUsed = true;
                        CompleteCurrentAnimation(layer, forced: false);
                    }
                    return false;
                }
                PlayAnimationAndUpdateState(wanted, clearMotions: false, step.Item.NormalizedTime, 0, step.Item.Skippable);
                return true;
            case AnimationStateType.Default:
                // Breaks off an ordinary motion without waiting and blends over slowly. A return
                // is on its way to the default state anyway, so it is interrupted only when the
                // end pose is wanted at once.
                if (step.Item.NormalizedTime >= 1 || current.Type == AnimationStateType.State)
                    PlayAnimationAndUpdateState(wanted, clearMotions: true, step.Item.NormalizedTime, BlendToDefault, skippable: false);
                return true;
            default:
                // From the default state there is nothing to return from.
                if (current.Type == AnimationStateType.Default)
                    return true;
                if (!isOver)
                    return false;
                if (current.Type == AnimationStateType.State)
                {
                    // Looked up afresh, because the item's own key was made for the motion that
                    // played when it was queued. If there is no return state, nothing is played
                    // and the step still counts as done.
                    var back = AnimatorData!.FindAnimationLayerData(layer)!.CreateReturnLookup(current.Name!);
                    PlayAnimationAndUpdateState(back, clearMotions: true, step.Item.NormalizedTime, 0, skippable: false);
                }
                return true;
        }
    }
}

/// <summary>
/// Delay counts only in SetAnimation with an empty name, where it is the length of the pause.
/// </summary>
public sealed class DialogueActorLayeredModelAnimationOptions : DialogueActorAnimationOptions
{
    /// <summary>Where in the motion it starts, from 0 to 1.</summary>
    public float NormalizedTime { get; set; }
    public bool Skippable { get; set; }
    /// <summary>
    /// Matters for queueing only, since setting a motion empties the line in any case.
    /// </summary>
    public bool Clear { get; set; }
}

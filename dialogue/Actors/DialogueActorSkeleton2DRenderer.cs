/*
 * Plays an actor's motions on a skeleton, with the layer index as the track index. SetAnimation
 * replaces what the track plays and QueueAnimation lines up behind it; both set the speed on the
 * play that they get back. Drawing, sorting and fading come from DialogueActorBody through the
 * same skeleton renderer.
 */
using Nightlore.Engine;

namespace Nightlore;

public sealed class DialogueActorSkeleton2DAnimationOptions : DialogueActorAnimationOptions
{
    public float Speed { get; set; } = 1;

    /// <summary>How long the figure takes to come to rest.</summary>
    public float MixDuration { get; set; } = 0.2f;

    /// <summary>
    /// A new object each time, since the options can be changed and a shared one would carry
    /// changes over.
    /// </summary>
    public static DialogueActorSkeleton2DAnimationOptions Default => new();
}

/// <summary>An actor that is a small figure. Its layers of motions are the tracks of the skeleton.</summary>
public sealed class DialogueActorSkeleton2DRenderer : DialogueActorBody, IDialogueActorAnimator
{
    [Authored] private SkeletonRenderer skeletonRenderer = null!;

    protected override WorldRenderer Renderer => skeletonRenderer;

    public void SetAnimation(int layerIndex, string animationName, object? options)
    {
        var wanted = Read(options);
        skeletonRenderer.Player.Play(NameOf(animationName), wanted.Loop, wanted.MixDuration, layerIndex).Speed = wanted.Speed;
    }

    public void QueueAnimation(int layerIndex, string animationName, object? options)
    {
        var wanted = Read(options);
        skeletonRenderer.Player.Queue(NameOf(animationName), wanted.Loop, wanted.MixDuration, wanted.Delay, layerIndex).Speed = wanted.Speed;
    }

    public void SetAnimationLayerWeight(int layerIndex, float weight)
    {
        // The weight belongs to the motion playing now, not to the track, so an empty track
        // ignores it.
        if (layerIndex > 0 && skeletonRenderer.Player.CurrentOn(layerIndex) is { } play)
            play.Weight = weight;
    }

    /// <summary>
    /// Null or options of another type give the defaults: no loop, speed 1 and 0.2 seconds of
    /// mixing.
    /// </summary>
    private static DialogueActorSkeleton2DAnimationOptions Read(object? options) =>
        options as DialogueActorSkeleton2DAnimationOptions ?? DialogueActorSkeleton2DAnimationOptions.Default;

    private static string? NameOf(string animationName) => animationName.Length > 0 ? animationName : null;
}

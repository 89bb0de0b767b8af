using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A small figure that plays the move that is bound.</summary>
public class ChibiEvent : ChibiEventBase
{
    [Authored] private PropertyBindingReference<string> m_AnimationBinding = new();

    /// <summary>A move is played once; then the figure goes back to what it did before.</summary>
    [Authored] private bool resetToIdle;

    /// <summary>The usual animation, at first and after each move.</summary>
    [Authored] private string idleAnimationNameOverride = "";
    private string requested = "";
    private string usual = "";

    public void OnChangedAnimation(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return;
        requested = name;
        if (Figure is not null)
            Play(Figure);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_AnimationBinding.Bind(this, OnChangedAnimation);
    }

    protected override void OnDisabled()
    {
        m_AnimationBinding.Unbind(OnChangedAnimation);
        base.OnDisabled();
    }

    protected override void OnArrived(SkeletonAnimation figure)
    {
        usual = idleAnimationNameOverride.Length > 0 ? idleAnimationNameOverride : figure.Current.Move?.Name ?? "";
        if (usual.Length > 0 && figure.Current.Move?.Name != usual)
            figure.Play(usual, loops: true);
        if (requested.Length > 0)
            Play(figure);
    }

    private void Play(SkeletonAnimation figure)
    {
        var play = figure.Play(requested, loops: !resetToIdle, mixSeconds: 0.12f);
        if (resetToIdle && !play.IsComplete)
            figure.Queue(usual, loops: true, mixSeconds: 0.12f);
    }
}

/// <summary>A figure that is never removed, only replaced: it fades in, ready to fight, in a size of its own.</summary>
public sealed class ChibiRenderTextureEvent : ChibiEvent
{
    [Authored] private bool doOverrideScale;
    [Authored] private Vector3 overridedScale = new(0.7f, 0.7f, 0.7f);
    [Authored] private bool doOverridePosition;
    [Authored] private Vector3 overridedPosition;

    protected override string DefaultSuffix => "_Battle";
    protected override bool EmptiesPlace => false;

    protected override void OnArrived(SkeletonAnimation figure)
    {
        if (doOverrideScale)
            figure.Transform.LocalScale = overridedScale;
        if (doOverridePosition)
            figure.Transform.LocalPosition = overridedPosition;
        base.OnArrived(figure);
        figure.Color = figure.Color with { A = 0 };
        Tween.Alpha(figure, 1, 0.3f);
    }
}

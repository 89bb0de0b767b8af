/*
 * Starts and ends an exercise on a small figure as a bound bool changes. The value is kept even
 * while no figure is there, and OnArrived starts the exercise when one comes or takes another's
 * place. Beginning cuts in with Play, while ending only queues, so the motion under way isn't
 * broken off.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A small figure that exercises as long as the bound value says so. It ends what it has begun before it rests.</summary>
public sealed class TrainingChibiRenderTextureEvent : ChibiEventBase
{
    [Authored] private PropertyBindingReference<bool> m_TrainingStatusBinding = new();
    [Authored] private string preAnimation = "ability1_pre";
    [Authored] private string animation = "ability1";
    [Authored] private string postAnimation = "ability1_post";
    [Authored] private string idleAnimation = "battleidle";
    [Authored] private bool doOverrideScale;
    [Authored] private Vector3 overridedScale = new(0.7f, 0.7f, 0.7f);
    private bool isTraining;

    protected override string DefaultSuffix => "_Battle";
    protected override bool EmptiesPlace => false;

    public void OnChangedAnimation(bool trains)
    {
        // A repeated value is ignored, so a running loop isn't started over from preAnimation.
        if (trains == isTraining)
            return;
        isTraining = trains;
        if (Figure is not { } figure)
            return;
        if (trains)
        {
            Begin(figure);
            return;
        }
        // The order of the two calls matters: postAnimation leads out of the exercise, then
        // idleAnimation loops.
        figure.Queue(postAnimation, mixSeconds: 0.1f);
        figure.Queue(idleAnimation, loops: true, mixSeconds: 0.1f);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_TrainingStatusBinding.Bind(this, OnChangedAnimation);
    }

    protected override void OnDisabled()
    {
        m_TrainingStatusBinding.Unbind(OnChangedAnimation);
        base.OnDisabled();
    }

    protected override void OnArrived(SkeletonAnimation figure)
    {
        if (doOverrideScale)
            figure.Transform.LocalScale = overridedScale;
        // A figure that arrives while isTraining is false keeps whatever it plays by itself.
        if (isTraining)
            Begin(figure);
    }

    private void Begin(SkeletonAnimation figure)
    {
        figure.Play(preAnimation, mixSeconds: 0.1f);
        figure.Queue(animation, loops: true, mixSeconds: 0.1f);
    }
}

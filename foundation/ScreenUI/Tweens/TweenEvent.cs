using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Makes its object grow, once or again and again, while a bound value is true.</summary>
public sealed class TweenEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_DoBinding = new();
    [Authored] private bool scale;
    [Authored] private Vector2 toScale = Vector2.One;
    [Authored] private float scaleTime = 0.5f;
    [Authored] private bool loop;
    private Vector2 startScale;
    private bool showing;

    protected override PropertyBindingReference<bool> Reference => m_DoBinding;

    protected override void OnCreated()
    {
        startScale = new(Transform.LocalScale.X, Transform.LocalScale.Y);
        base.OnCreated();
    }

    protected override void OnValue(bool show)
    {
        if (show == showing)
            return;
        showing = show;
        Tween.CancelAll(SceneObject);
        if (!scale)
            return;

        Transform.LocalScale = new(startScale, 0);
        if (!show)
            return;
        var growing = Tween.Scale(Transform, new(toScale, 0), scaleTime);
        if (loop)
            growing.PingPong();
    }
}

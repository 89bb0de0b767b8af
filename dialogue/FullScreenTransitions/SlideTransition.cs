using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A colour that moves over the screen, and on out of it.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class SlideTransition : DialogueFullScreenTransitionBase
{
    private const float Still = 0.00001f;

    [Authored] private EffectCover cover = null!;

    /// <summary>Where it moves to; each part is -1, 0 or 1.</summary>
    [Authored] private Vector2 axisDirection = new(1, 0);

    /// <summary>How soft its edge is, as a part of the way.</summary>
    [Authored] private float falloff = 0.001f;
    private float blend;

    public override float Value
    {
        get => blend;
        set
        {
            blend = value;
            cover.Properties.SetFloat("_Blend", value);
        }
    }

    protected override void OnBeforePlayStart()
    {
        base.OnBeforePlayStart();
        Apply();
    }

    protected override void OnPlayOptions(IReadOnlyDictionary<string, object> options)
    {
        if (options.GetValueOrDefault(ColorOption) is Color color)
            cover.Color = color;
        if (options.GetValueOrDefault(DirectionOption) is Vector2 direction)
            axisDirection = new(SignOf(direction.X), SignOf(direction.Y));
        if (options.GetValueOrDefault(FalloffOption) is float soft)
            falloff = soft;
        Apply();
    }

    private void Apply()
    {
        cover.Properties.SetVector("_Axis", axisDirection);
        cover.Properties.SetFloat("_Falloff", falloff);
        cover.Properties.SetFloat("_In", To);
    }

    private static float SignOf(float value) => value > Still ? 1 : value < -Still ? -1 : 0;
}

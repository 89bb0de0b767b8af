using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

[Requires(typeof(CanvasGroup))]
public sealed class FadeDialogueTransition : DialogueFullScreenTransitionBase
{
    /// <summary>For a start that gives none.</summary>
    [Authored] private float m_Duration = 0.5f;

    public override float Value { get => Group.Alpha; set => Group.Alpha = value; }
    public Color Color { get => GetComponent<Graphic>()!.Color; set => GetComponent<Graphic>()!.Color = value; }

    protected override void OnBeforePlayStart()
    {
        base.OnBeforePlayStart();
        if (Duration <= 0)
            Duration = m_Duration;
    }

    protected override void OnPlayOptions(IReadOnlyDictionary<string, object> options)
    {
        if (options.GetValueOrDefault(ColorOption) is Color color)
            Color = color;
    }
}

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

/// <summary>Lids that close and open again. It takes its own time, and leaves the screen as it was.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class EyeBlinkTransition : DialogueFullScreenTransitionBase
{
    [Authored] private EffectCover cover = null!;

    /// <summary>How far the lids are closed, over the seconds that the blink takes.</summary>
    [Authored] private AnimationCurve blink = null!;
    private float value;

    public override float Value
    {
        get => value;
        set
        {
            this.value = value;
            cover.Properties.SetFloat("_Blink", blink.Evaluate(Elapsed));
        }
    }

    protected override void OnCreated() => cover.Enabled = false;

    protected override void OnBeforePlayStart()
    {
        base.OnBeforePlayStart();
        Duration = blink.Length;
        (cover.Color, cover.Enabled) = (Color.Black, true);
    }

    protected override void OnPlayOptions(IReadOnlyDictionary<string, object> options)
    {
        if (options.GetValueOrDefault(ColorOption) is Color color)
            cover.Color = color;
    }

    protected override void OnComplete()
    {
        cover.Enabled = false;
        Group.BlocksRaycasts = false;
    }
}

/// <summary>Fills its rect with an effect, in its colour.</summary>
public sealed class EffectCover : Graphic
{
    [Authored] private string effect = "";
    private Material? material;

    public PropertyBlock Properties { get; } = new();

    protected override void Draw(Painter painter) =>
        painter.DrawMaterial(material ??= Host.Part<EffectLibrary>().Make(effect), Rect.Rect, null, Color, Properties);
}

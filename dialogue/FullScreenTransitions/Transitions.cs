/*
 * Holds a fade, which plays by changing its canvas group's alpha, and a graphic that paints an
 * effect's material over its rect.
 */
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
        // Zero or less means that the start gave no duration.
        if (Duration <= 0)
            Duration = m_Duration;
    }

    protected override void OnPlayOptions(IReadOnlyDictionary<string, object> options)
    {
        // A missing option or one of another type leaves the colour as it is.
        if (options.GetValueOrDefault(ColorOption) is Color color)
            Color = color;
    }
}

/// <summary>Fills its rect with an effect, in its colour.</summary>
public sealed class EffectCover : Graphic
{
    [Authored] private string effect = "";
    private Material? material;

    public PropertyBlock Properties { get; } = new();

    /// <summary>
    /// The material is made at the first draw and kept, while Color and Properties are read again
    /// at each draw.
    /// </summary>
    protected override void Draw(Painter painter) =>
        painter.DrawMaterial(material ??= Host.Part<EffectLibrary>().Make(effect), Rect.Rect, null, Color, Properties);
}

using Nightlore.Engine;

namespace Nightlore;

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

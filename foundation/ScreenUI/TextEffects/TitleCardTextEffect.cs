using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Animates the letters of a title until they are in their places.</summary>
public sealed class TitleCardTextEffect : Component
{
    [Authored] public Label? Label;

    /// <summary>How far the letters are folded at first, in degrees.</summary>
    [Authored] public float Orbit = 60;
    [Authored] public float Duration = 3;

    private Routine? playing;

    public ITypewriterStyle? Style { get; set; }

    /// <param name="optionsJson">Passed by stories, but not used.</param>
    public void SetTitle(string localizedTitle, string optionsJson)
    {
        _ = optionsJson;
        if (Label == null)
            return;
        Label.Text = localizedTitle;
        Style = new SlicedDriftStyle(Label, Orbit);
    }

    [Wired]
    public void Play() => this.StartRoutine(PlayRoutine(), ref playing);

    /// <summary>Shows one moment of the effect, for animations that control its time themselves.</summary>
    [Wired]
    public void OnTweenText(float elapsed)
    {
        if (Label == null)
            return;
        Style ??= new SlicedDriftStyle(Label, Orbit);
        Style.OnUpdateStyle(new(0, Label.Layout.CharacterCount, elapsed, Duration));
    }

    private IEnumerator PlayRoutine()
    {
        if (Label == null)
            yield break;
        Label.Restore();
        Style = new SlicedDriftStyle(Label, Orbit);
        for (var elapsed = 0f; ; elapsed += Host.Time.Delta)
        {
            OnTweenText(Math.Min(elapsed, Duration));
            yield return null;
            if (elapsed >= Duration)
                yield break;
        }
    }
}

using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The letters of a title unfold one after another, over the time that the card gives its text.</summary>
[Requires(typeof(DialogueTextTitle))]
public sealed class TitleCard_Prologue : Component, ISubLinePresenterReceiver
{
    [Authored] public Label Label = null!;

    /// <summary>How far the letters are folded at first, in degrees.</summary>
    [Authored] public float Orbit = 60;

    public ITypewriterStyle? Style { get; set; }

    /// <param name="optionsJson">Written by stories; no title needs it.</param>
    public void SetTitle(string localizedTitle, string optionsJson)
    {
        _ = optionsJson;
        Label.Text = localizedTitle;
        Style = new SlicedDriftStyle(Label, Orbit);
    }

    public IEnumerator OnPresentLine(RoutineCancellationToken token)
    {
        var card = GetComponent<DialogueTextTitle>()!;
        card.LineTextTweenAlpha(1);
        Label.Restore();
        Style = new SlicedDriftStyle(Label, Orbit);
        var duration = card.TextLineDuration * card.DurationScale;
        for (var elapsed = 0f; ; elapsed = token.IsCancellationRequested ? duration : elapsed + Host.Time.Delta)
        {
            Style.OnUpdateStyle(new(0, Label.Layout.CharacterCount, Math.Min(elapsed, duration), duration));
            if (elapsed >= duration)
                yield break;
            yield return null;
        }
    }
}

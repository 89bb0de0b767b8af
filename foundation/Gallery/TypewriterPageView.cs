/*
 * Feeds sample letters to a typewriter effect and reports its progress in a label. WriteNext
 * changes the text, while Use swaps the styles and plays the effect again on the text already
 * there.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows letters with the typewriter effect, in the selected style.</summary>
public sealed class TypewriterPageView : Component
{
    private static readonly string[] letters =
    [
        "The east tower struck thirteen again. I have written to the clock.",
        "Somebody left the stairs unlocked. They went down to the harbour by themselves and came back wet.",
        "All quiet, apart from the choir in the cellar. There is no choir. There is hardly a cellar.",
    ];

    [Authored] private RichTextTypewriterEffect letter = null!;
    [Authored] private Label told = null!;
    private int next;

    /// <summary>
    /// The remainder wraps the index, so the first letter follows the third.
    /// </summary>
    [Wired]
    public void WriteNext() => letter.GetComponent<Label>()!.Text = letters[next++ % letters.Length];

    [Wired]
    public void Use(string style)
    {
        var label = letter.GetComponent<Label>()!;
        // Styles add up, so the former choice has to be cleared before another is added.
        letter.ClearStyles();
        if (style == "grow")
            letter.AddStyle(new SimpleScaleStyle(label));
        else if (style == "drop")
            letter.AddStyle(new SimpleYDropInStyle(label));
        if (style != "fade")
            letter.AddStyle(new SimpleAlphaFadeStyle(label));
        letter.PlayEffect();
    }

    protected override void OnCreated()
    {
        // Both callbacks are set before WriteNext, so that they are in place for the first letter.
        letter.OnDone = wasStopped => told.Text = wasStopped ? "Stopped" : "Done";
        letter.CharacterPositionChanged = _ => told.Text = "Writing...";
        WriteNext();
    }
}

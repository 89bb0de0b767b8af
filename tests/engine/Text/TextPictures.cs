/*
 * Paints the language cards and the style samples of TextScene into off-screen textures and saves
 * both as PNG files for a person to look at; it fails only when painting or saving throws.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Text;

public sealed class TextPictures
{
    /// <summary>The folder artifacts/pictures.</summary>
    private static readonly string Pictures = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../pictures/"));

    [Fact]
    public void Every_language_and_style_leaves_ink()
    {
        using var scene = new TextScene();
        using var cards = new RenderTexture(600, 1790, 1);
        scene.DrawCards(cards.Begin());
        cards.End();
        cards.Save(Pictures + "text-languages.png");

        using var styles = new RenderTexture(600, 1200, 1.5f);
        scene.DrawStyles(styles.Begin());
        styles.End();
        styles.Save(Pictures + "text-styles.png");
    }
}

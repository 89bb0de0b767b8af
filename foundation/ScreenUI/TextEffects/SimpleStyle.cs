using Nightlore.Engine;

namespace Brindle;

/// <summary>Animates one character after another, each in the time for one character. Every change starts from the character's place in the layout.</summary>
public abstract class SimpleStyle(Label text) : ITypewriterStyle
{
    private static readonly Func<TypeWriterStyleInputs, int, float> atStart = static (_, _) => 0;
    private static readonly Func<TypeWriterStyleInputs, int, float> atEnd = static (_, _) => 1;
    private static readonly Func<TypeWriterStyleInputs, int, float> onTheWay = static (it, k) =>
        it.Duration > 0 ? Math.Clamp((it.Elapsed - it.Duration * k) / it.Duration, 0, 1) : 0;

    public abstract VertexDataUpdateFlags VertexDataUpdateFlags { get; }

    public void OnStartStyle(TypeWriterStyleInputs IN) => ForEachCharacter(IN, atStart);

    public void OnUpdateStyle(TypeWriterStyleInputs IN) => ForEachCharacter(IN, onTheWay);

    public void OnCompleteStyle(TypeWriterStyleInputs IN) => ForEachCharacter(IN, atEnd);

    private protected abstract void Show(Span<TextQuad> quads, int index, TextLayout layout, float progress);

    private void ForEachCharacter(TypeWriterStyleInputs IN, Func<TypeWriterStyleInputs, int, float> progressOf)
    {
        var layout = text.Layout;
        var quads = layout.Alter();
        var characters = layout.Characters;
        for (var k = 0; k < IN.CharLength && IN.CharStartIndex + k < quads.Length; k++)
        {
            var index = IN.CharStartIndex + k;
            if (!characters[index].IsSpace && !characters[index].IsNewLine)
                Show(quads, index, layout, progressOf(IN, k));
        }
    }
}

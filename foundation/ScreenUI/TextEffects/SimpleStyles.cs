using System.Numerics;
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

public sealed class SimpleAlphaFadeStyle(Label text) : SimpleStyle(text)
{
    public override VertexDataUpdateFlags VertexDataUpdateFlags => VertexDataUpdateFlags.Colors;

    private protected override void Show(Span<TextQuad> quads, int index, TextLayout layout, float progress) =>
        TypewriterStyleUtility.SetAlpha(quads, index, (byte)(progress * 255));
}

/// <summary>Characters grow from half their size.</summary>
public sealed class SimpleScaleStyle(Label text) : SimpleStyle(text)
{
    public override VertexDataUpdateFlags VertexDataUpdateFlags => VertexDataUpdateFlags.Positions;

    private protected override void Show(Span<TextQuad> quads, int index, TextLayout layout, float progress)
    {
        var place = layout.QuadOf(index);
        var (scale, middle) = (0.5f + 0.5f * progress, place.Center);
        ref var quad = ref quads[index];
        quad.BottomLeft = middle + (place.BottomLeft - middle) * scale;
        quad.TopLeft = middle + (place.TopLeft - middle) * scale;
        quad.TopRight = middle + (place.TopRight - middle) * scale;
        quad.BottomRight = middle + (place.BottomRight - middle) * scale;
    }
}

/// <summary>Characters drop to their places from half their height above.</summary>
public sealed class SimpleYDropInStyle(Label text) : SimpleStyle(text)
{
    public override VertexDataUpdateFlags VertexDataUpdateFlags => VertexDataUpdateFlags.Positions;

    private protected override void Show(Span<TextQuad> quads, int index, TextLayout layout, float progress)
    {
        var place = layout.QuadOf(index);
        TypewriterStyleUtility.ResetVerticesToInfo(quads, index, place);
        quads[index].Move(new Vector2(0, place.TopRight.Y - place.BottomLeft.Y) * (0.5f - 0.5f * progress));
    }
}

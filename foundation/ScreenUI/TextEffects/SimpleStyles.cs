using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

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

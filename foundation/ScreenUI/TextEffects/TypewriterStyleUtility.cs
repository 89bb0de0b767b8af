using Nightlore.Engine;

namespace Brindle;

/// <summary>Changes the drawn quads of a text, by the index of the character.</summary>
public static class TypewriterStyleUtility
{
    public static void SetAlpha(Span<TextQuad> quads, int index, byte alpha) => quads[index].Alpha = alpha / 255f;

    public static byte GetAlpha(ReadOnlySpan<TextQuad> quads, int index) => (byte)MathF.Round(quads[index].Alpha * 255);

    public static void SetColor(Span<TextQuad> quads, int index, Color color) => quads[index].SetColor(color);

    /// <summary>The order of the colours is lower left, upper left, upper right, lower right.</summary>
    public static void SetColorArray(Span<TextQuad> quads, int index, ReadOnlySpan<Color> colors)
    {
        ref var quad = ref quads[index];
        (quad.BottomLeftColor, quad.TopLeftColor, quad.TopRightColor, quad.BottomRightColor) = (colors[0], colors[1], colors[2], colors[3]);
    }

    /// <summary>Returns a character to its place in the layout.</summary>
    public static void ResetVerticesToInfo(Span<TextQuad> quads, int index, in TextQuad laidOut) => quads[index].TakeCorners(laidOut);
}

/*
 * Packs a colour's four parts into one number, alpha in the top byte, then red, green and blue,
 * and unpacks them again.
 */
using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>A colour in four bytes, as meshes store it.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct VertexColor(uint Argb)
{
    public static readonly VertexColor White = new(0xFFFFFFFF);

    public static implicit operator VertexColor(Color color) =>
        new(ToByte(color.A) << 24 | ToByte(color.R) << 16 | ToByte(color.G) << 8 | ToByte(color.B));

    public static implicit operator Color(VertexColor color) => new(
        (color.Argb >> 16 & 0xFF) / 255f, (color.Argb >> 8 & 0xFF) / 255f, (color.Argb & 0xFF) / 255f, (color.Argb >> 24) / 255f);

    /// <summary>
    /// Adding a half makes the cast, which cuts off, round to the nearest: 0.5 gives 127.5, then
    /// 128.
    /// </summary>
    private static uint ToByte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}

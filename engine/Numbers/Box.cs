/*
 * Stores a centre and half the size, from which the corners are worked out; FromMinMax doesn't
 * swap reversed corners, so they give negative extents.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A box along the axes.</summary>
public readonly record struct Box(Vector3 Center, Vector3 Extents)
{
    public Vector3 Min => Center - Extents;
    public Vector3 Max => Center + Extents;
    public Vector3 Size => Extents * 2;

    public static Box FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);
}

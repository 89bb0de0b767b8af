using System.Numerics;

namespace Nightlore.Engine;

/// <summary>The steps in which a virtual camera calculates its view. Extensions act after each of them.</summary>
public enum CameraStage
{
    /// <summary>The camera has its place.</summary>
    Body,

    /// <summary>The camera has its direction.</summary>
    Aim,

    /// <summary>The camera shakes.</summary>
    Noise,

    /// <summary>Zoom and roll are applied.</summary>
    Finalize,
}

/// <summary>The place of a virtual camera in a frame, and what it sees from there.</summary>
public struct CameraState
{
    public Lens Lens;
    public Vector3 RawPosition;
    public Quaternion RawRotation;

    /// <summary>Added to the raw position, to keep the camera in bounds and to shake it.</summary>
    public Vector3 PositionCorrection;

    /// <summary>Degrees around the line of sight.</summary>
    public float Roll;

    /// <summary>The farthest that noise and impulses may move the camera from its place at present.</summary>
    public Vector2 Tremble;

    public readonly Vector3 Position => RawPosition + PositionCorrection;
    public readonly Quaternion Rotation => Roll == 0 ? RawRotation : RawRotation * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, Roll * MathF.PI / 180);

    public static CameraState Lerp(in CameraState a, in CameraState b, float t) => new()
    {
        Lens = Lens.Lerp(a.Lens, b.Lens, t),
        RawPosition = Vector3.Lerp(a.Position, b.Position, t),
        RawRotation = Quaternion.Slerp(a.Rotation, b.Rotation, t),
    };
}

namespace Brindle;

/// <summary>A number on its way from an old value to a new one; its owner drives the interpolation.</summary>
public struct FloatAnim(float value, float from, float interpolation) : IEquatable<FloatAnim>
{
    public float value = value;
    public float from = from;
    public float interpolation = interpolation;

    /// <summary>Free for use by the code that drives the interpolation.</summary>
    public float velocity;

    public FloatAnim(float value) : this(value, value, 0) { }

    public FloatAnim(FloatAnim other, float interpolation, float velocity) : this(other.value, other.from, interpolation) => this.velocity = velocity;

    public readonly float Evaluate() => from + (value - from) * Math.Clamp(interpolation, 0, 1);

    public static implicit operator FloatAnim(float value) => new(value);

    /// <summary>Returns the target, not the current value.</summary>
    public static implicit operator float(FloatAnim anim) => anim.value;

    public static bool operator ==(FloatAnim a, FloatAnim b) => a.Equals(b);

    public static bool operator !=(FloatAnim a, FloatAnim b) => !a.Equals(b);

    public readonly bool Equals(FloatAnim other) => (value, from, interpolation) == (other.value, other.from, other.interpolation);

    public override readonly bool Equals(object? other) => other is FloatAnim anim && Equals(anim);

    public override readonly int GetHashCode() => HashCode.Combine(value, from, interpolation);
}

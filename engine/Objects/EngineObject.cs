namespace Nightlore.Engine;

/// <summary>
/// An object that the engine can destroy: once destroyed, it equals null.
/// `is null`, `?.`, `??` and references held as interfaces don't see that: there write <c>x.Live()</c>.
/// </summary>
public abstract class EngineObject
{
    private static int lastId;

    public int InstanceId { get; } = Interlocked.Increment(ref lastId);

    public bool IsDestroyed { get; private protected set; }

    public static bool operator ==(EngineObject? a, EngineObject? b) => ReferenceEquals(a, b) || IsGone(a) && IsGone(b);

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public override bool Equals(object? other) => other is null ? IsDestroyed : ReferenceEquals(this, other);

    public override int GetHashCode() => InstanceId;

    private static bool IsGone(EngineObject? x) => x is null || x.IsDestroyed;
}

public static class EngineObjectExtensions
{
    /// <summary>The object, or null once it is destroyed; works through interfaces too.</summary>
    public static T? Live<T>(this T? x) where T : class => x is EngineObject { IsDestroyed: true } ? null : x;
}

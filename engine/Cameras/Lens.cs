namespace Nightlore.Engine;

/// <summary>What a virtual camera sees. Aspect and kind are those of the engine camera that it drives.</summary>
public record struct Lens(float OrthographicSize, float FieldOfView, float Aspect = 1, bool Orthographic = true, float Near = 0.3f, float Far = 10_000)
{
    public static readonly Lens Usual = new(11.7f, 60);

    public static Lens Lerp(in Lens a, in Lens b, float t) => b with
    {
        OrthographicSize = float.Lerp(a.OrthographicSize, b.OrthographicSize, t),
        FieldOfView = float.Lerp(a.FieldOfView, b.FieldOfView, t),
        Near = float.Lerp(a.Near, b.Near, t),
        Far = float.Lerp(a.Far, b.Far, t),
    };
}

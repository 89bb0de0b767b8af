using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A few fish of one kind on their way from one end of the tank to the other.</summary>
public sealed class HouseFishTankSchool
{
    private const int SCHOOL_MAX_SIZE = 5;
    private const float Spread = 40;
    private const float Beyond = 80;

    private readonly Action onFinish;
    private readonly Random random;
    private int swimming;

    public HouseFishTankSchool(string kind, int count, Func<SceneObject> make, RectTransform tank, Random random, Action onFinish)
    {
        (this.onFinish, this.random) = (onFinish, random);
        var toRight = random.Next(2) == 0;
        var (width, height) = (tank.Width, tank.Height);
        var start = new Vector2(toRight ? -width / 2 - Beyond : width / 2 + Beyond, height * (random.NextSingle() - 0.5f) * 0.6f);
        var seconds = 6 + 6 * random.NextSingle();
        swimming = random.Next(1, Math.Clamp(count, 1, SCHOOL_MAX_SIZE) + 1);
        for (var i = swimming; i > 0; i--)
            Swim(make(), kind, start, toRight, width + 2 * Beyond, seconds);
    }

    private void Swim(SceneObject one, string kind, Vector2 start, bool toRight, float way, float seconds)
    {
        one.SetActive(true);
        one.GetComponent<AssetImageEvent>()?.ChangeImageForAddress("TN" + kind);
        var size = 0.9f + 0.2f * random.NextSingle();
        one.Rect.LocalScale = new(toRight ? -size : size, size, 1);
        var from = start + Spread * new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f);
        var (phase, sway) = (random.NextSingle() * MathF.Tau, 8 + 8 * random.NextSingle());
        Tween.Value(one, 0, 1, seconds * (0.9f + 0.2f * random.NextSingle()), x =>
            one.Rect.AnchoredPosition = from + new Vector2((toRight ? way : -way) * x, sway * MathF.Sin(phase + x * 3 * MathF.Tau))).Then(() => Leave(one));
    }

    private void Leave(SceneObject one)
    {
        one.Destroy();
        if (--swimming == 0)
            onFinish();
    }
}

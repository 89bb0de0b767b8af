using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A few fish of one kind that cross the tank in strokes, rising or sinking together.</summary>
public sealed class HouseFishTankSchool
{
    private const int SCHOOL_MAX_SIZE = 5;
    private const int MostRests = 5;
    private const float Beyond = 110;
    private const float Spread = 40;
    private const float Jitter = 8;
    private const float Rise = 26;
    private const float Floor = 44;

    private readonly List<SceneObject> fish = [];
    private readonly RectTransform tank;
    private readonly Random random;
    private readonly Action onFinish;
    private readonly int direction;
    private readonly float step;
    private readonly float seconds;
    private int stepsLeft;

    /// <param name="make">Creates one fish.</param>
    public HouseFishTankSchool(string kind, int count, Func<SceneObject> make, RectTransform tank, Random random, Action onFinish)
    {
        (this.tank, this.random, this.onFinish) = (tank, random, onFinish);
        direction = random.Next(2) == 0 ? 1 : -1;
        stepsLeft = random.Next(MostRests) + 1;
        var way = tank.Width + 2 * Beyond;
        (step, seconds) = (way / stepsLeft * direction, (5 + 5 * random.NextSingle()) / stepsLeft);
        var start = new Vector2(-direction * way / 2, float.Lerp(Floor - tank.Height / 2, tank.Height / 2 - Floor, random.NextSingle()));
        for (var i = random.Next(1, Math.Clamp(count, 1, SCHOOL_MAX_SIZE) + 1); i > 0; i--)
            fish.Add(Show(make(), kind, fish.Count == 0 ? start : start + Spread * PointInCircle()));
        Swim();
    }

    private SceneObject Show(SceneObject one, string kind, Vector2 place)
    {
        one.SetActive(true);
        one.GetComponent<AssetImageEvent>()?.ChangeImageForAddress("TN" + kind);
        var size = float.Lerp(0.9f, 1.1f, random.NextSingle());
        one.Rect.LocalScale = new(-direction * size, size, 1);
        one.Rect.AnchoredPosition = place;
        return one;
    }

    /// <summary>Moves all fish by one stroke; the next one begins when the first fish has finished.</summary>
    private void Swim()
    {
        if (stepsLeft-- == 0)
        {
            fish.ForEach(static x => x.Destroy());
            onFinish();
            return;
        }
        var rise = Rise * random.Next(-1, 2);
        for (var i = fish.Count - 1; i >= 0; i--)
        {
            var to = fish[i].Rect.AnchoredPosition + new Vector2(step, rise) + Jitter * PointInCircle();
            var stroke = Tween.MoveAnchored(fish[i].Rect, to with { Y = Math.Max(to.Y, Floor - tank.Height / 2) }, seconds).Ease("OutSine");
            if (i == 0)
                stroke.Then(Swim);
        }
    }

    private Vector2 PointInCircle()
    {
        var (turn, far) = (random.NextSingle() * MathF.Tau, MathF.Sqrt(random.NextSingle()));
        return far * new Vector2(MathF.Cos(turn), MathF.Sin(turn));
    }
}

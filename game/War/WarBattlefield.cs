using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>In front of a castle: one fighter of each side, and those who come next behind. Whoever is new walks in from the edge.</summary>
public sealed class WarBattlefield : Component
{
    private const int MostShown = 4;
    private const float SizeBehind = 0.55f;
    private const float SecondsToWalk = 0.5f;
    private const float SecondsToBlow = 0.45f;
    private const float SecondsToFall = 0.5f;
    private const float SecondsOfResult = 1.4f;

    /// <summary>From the middle to the sides: the one in front, those behind, and the edge from where people come.</summary>
    private static readonly float[] places = [225, 335, 395, 450, 620];

    [Authored] private SceneObject fighterTemplate = null!;
    [Authored] private Image spark = null!;
    [Authored] private AudioClip blow = null!;
    [Inject] private IAssetCatalogService assets = null!;
    [Inject] private IAudioManager audio = null!;

    private readonly Dictionary<string, WarFighter> fighters = [];

    /// <param name="figureOf">Who stands for a team; nothing while nobody knows.</param>
    public void Arrange(List<string> attackers, List<string> defenders, Func<string, string?> figureOf, bool atOnce)
    {
        var (left, right) = (attackers.Take(MostShown).ToArray(), defenders.Take(MostShown).ToArray());
        foreach (var (team, fighter) in fighters.Where(x => !left.Contains(x.Key) && !right.Contains(x.Key)).ToArray())
        {
            fighters.Remove(team);
            fighter.Leave(atOnce ? 0 : SecondsToWalk);
        }
        Arrange(left, -1, figureOf, atOnce);
        Arrange(right, 1, figureOf, atOnce);
    }

    /// <summary>Both strike; one is hit. Who wins has been decided elsewhere.</summary>
    /// <param name="loser">Nobody where the gate stood open.</param>
    public async Task FightAsync(string? winner, string? loser, float speed, Action struck, CancellationToken cancel)
    {
        await Wait.Seconds(SecondsToWalk / speed, cancel);
        var (first, second) = (fighters.GetValueOrDefault(winner ?? ""), fighters.GetValueOrDefault(loser ?? ""));
        first?.Play(speed, "attack1");
        if (second is not null)
        {
            second.Play(speed, "attack1");
            await Wait.Seconds(SecondsToBlow / speed, cancel);
            second.Play(speed, "hurt");
            Flash(speed);
            struck();
            await Wait.Seconds(SecondsToFall / speed, cancel);
            second.Play(speed, "fall", staysThere: true);
        }
        first?.Play(speed, "battleidle_win", staysThere: true);
        await Wait.Seconds(SecondsOfResult / speed, cancel);
    }

    private void Arrange(string[] teams, int side, Func<string, string?> figureOf, bool atOnce)
    {
        // Whoever stands in front is drawn last.
        for (var place = teams.Length - 1; place >= 0; place--)
        {
            var team = teams[place];
            if (!fighters.TryGetValue(team, out var fighter))
            {
                fighters.Add(team, fighter = ObjectCopier.Copy(fighterTemplate, Transform).GetComponent<WarFighter>()!);
                fighter.SceneObject.Name = side < 0 ? $"Attacker {team}" : $"Defender {team}";
                fighter.WalkTo(side * places[^1], SizeBehind, side > 0, 0);
            }
            if (!fighter.HasFigure && figureOf(team) is { } figure && assets.GetScope(SceneObject) is { } scope)
                fighter.ShowAsync(figure, scope).Forget();
            fighter.WalkTo(side * places[place], place == 0 ? 1 : SizeBehind, side > 0, atOnce ? 0 : SecondsToWalk);
            fighter.Transform.SetAsLastSibling();
        }
    }

    private void Flash(float speed)
    {
        audio.PlayOneShotClip(blow);
        spark.Transform.SetAsLastSibling();
        spark.SceneObject.SetActive(true);
        var ground = (RectTransform)Transform;
        Tween.Value(SceneObject, 0, 1, 0.5f / speed, x =>
        {
            spark.Transform.LocalScale = Vector3.One * (0.5f + x * 0.7f);
            spark.Color = spark.Color with { A = 1 - x * x };
            ground.AnchoredPosition = ground.AnchoredPosition with { X = MathF.Sin(x * 40) * 12 * (1 - x) };
        }).Ended += () => spark.SceneObject.SetActive(false);
    }
}

/// <summary>Somebody who stands for a team.</summary>
public sealed class WarFighter : Component
{
    [Authored] private SkeletonAnimation figure = null!;
    [Authored] private CanvasGroup group = null!;

    private float? place;

    public bool HasFigure { get; private set; }

    public async Task ShowAsync(string name, IAssetScope scope)
    {
        HasFigure = true;
        var skeleton = await scope.LoadAssetAssetAsync<Skeleton>("Small" + name);
        if (skeleton is null || IsDestroyed)
            return;
        figure.Skeleton = skeleton;
        figure.Play("battleidle", loops: true);
    }

    /// <param name="staysThere">Else the fighter is ready again afterwards.</param>
    public void Play(float speed, string move, bool staysThere = false)
    {
        figure.Speed = speed;
        figure.Play(move, loops: staysThere && move != "fall", mixSeconds: 0.1f);
        if (!staysThere)
            figure.Queue("battleidle", loops: true, mixSeconds: 0.2f);
    }

    public void WalkTo(float x, float size, bool looksLeft, float seconds)
    {
        // Figures are drawn looking to the left.
        figure.Transform.LocalScale = new(looksLeft ? 1 : -1, 1, 1);
        if (place == x)
            return;
        place = x;
        var rect = (RectTransform)Transform;
        Tween.CancelAll(SceneObject);
        if (seconds == 0)
        {
            (rect.AnchoredPosition, rect.LocalScale) = (new(x, 0), new(size, size, 1));
            return;
        }
        Tween.MoveAnchored(rect, new(x, 0), seconds);
        Tween.Scale(rect, new(size, size, 1), seconds);
        if (figure.Skeleton is not null)
            figure.Play("battleidle", loops: true, mixSeconds: 0.2f);
    }

    public void Leave(float seconds)
    {
        if (seconds == 0)
            SceneObject.Destroy();
        else
            Tween.Alpha(group, 0, seconds).Ended += () => SceneObject.Destroy();
    }
}

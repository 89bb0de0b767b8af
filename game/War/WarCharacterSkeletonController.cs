using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The figure of a character who stands for a team, on the field or large above it.</summary>
public sealed class WarCharacterSkeletonController : Component
{
    public const string Ready = "battleidle";
    public const string Winning = "battleidle_win";
    public const string Losing = "battleidle_lose";

    private const float SecondsToFall = 0.5f;
    private const float SecondsDrivenBack = 0.35f;

    /// <summary>The attack of characters for whom the catalogue has none.</summary>
    private static readonly string[] plainAttack = ["attack1_pre", "attack1", "attack1_post"];

    [Authored] private SkeletonAnimation figure = null!;
    [Authored] private CanvasGroup group = null!;

    /// <summary>The figure's middle, where effects appear.</summary>
    [Authored] private Transform middle = null!;

    private readonly LatestTask load = new();
    private string pose = Ready;
    private float? place;

    /// <summary>The name of the model.</summary>
    public string? Who { get; private set; }

    public async Task ShowAsync(string? who, IAssetScope scope)
    {
        if (who == Who)
            return;
        (Who, figure.Skeleton, pose) = (who, null, Ready);
        var cancel = load.Begin(DestroyToken);
        if (who is null || await scope.LoadAssetAssetAsync<Skeleton>("Small" + who) is not { } skeleton || cancel.IsCancellationRequested)
            return;
        figure.Skeleton = skeleton;
        figure.Play(pose, loops: true);
    }

    /// <summary>Sets the movement that repeats once the present one is over.</summary>
    public void Rest(string next)
    {
        if (next == pose && figure.Current.Loops)
            return;
        pose = next;
        if (figure.Skeleton is null)
            return;
        if (figure.Current.Loops)
            figure.Play(next, loops: true, mixSeconds: 0.2f);
        else
            figure.Queue(next, loops: true, mixSeconds: 0.2f);
    }

    public void Attack(BattleAnimation? moves, float speed)
    {
        if (figure.Skeleton is null)
            return;
        figure.Speed = speed;
        IReadOnlyList<string> chain = moves?.AnimationChain is { Count: > 0 } known ? known : plainAttack;
        figure.Play(chain[0], mixSeconds: 0.1f);
        for (var i = 1; i < chain.Count; i++)
            figure.Queue(chain[i]);
    }

    public void PlayHurt()
    {
        if (figure.Skeleton is null)
            return;
        figure.Speed = 1;
        figure.Play("hurt", mixSeconds: 0.05f);
        figure.Queue(pose, loops: true, mixSeconds: 0.2f);
    }

    /// <param name="audio">Null plays without sound.</param>
    public async Task ShowEffectAsync(string address, float speed, IAssetScope scope, IAudioManager? audio)
    {
        if (await scope.LoadAssetAssetAsync<SceneObject>(address) is not { } template || IsDestroyed)
            return;
        var shown = scope.InstantiatorBuild(template).SetParent(middle).Instantiate()!;
        // Placed among the fighters, so that effects don't cover the screen.
        if (shown.GetComponent<Canvas>() is { } canvas)
            canvas.OverrideSorting = false;
        FightEffects.Play(shown, speed, flip: LooksRight, audio);
    }

    /// <summary>Pushes the figure outwards after a hit and lets it return.</summary>
    public void DriveBack(float distance)
    {
        var rect = (RectTransform)figure.Transform;
        Tween.Value(figure.SceneObject, 0, 1, SecondsDrivenBack,
            x => rect.AnchoredPosition = rect.AnchoredPosition with { X = (LooksRight ? -1 : 1) * distance * MathF.Sin(x * MathF.PI) });
    }

    /// <summary>Pictures of figures look to the left.</summary>
    public bool LooksRight
    {
        get => figure.Transform.LocalScale.X < 0;
        set => figure.Transform.LocalScale = new(value ? -1 : 1, 1, 1);
    }

    /// <summary>The area that the figure's head covers now, measured from the upper middle of the figure's place.</summary>
    public Rect Head
    {
        get
        {
            var (head, stage) = (figure.DrawnBoundsOf("Head"), figure.SceneObject.Rect.Rect);
            return head with { X = LooksRight ? stage.Center.X - head.XMax : head.X - stage.Center.X, Y = head.Y - stage.YMax };
        }
    }

    public void WalkTo(float x, float size, float seconds)
    {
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
        Tween.MoveAnchored(rect, new(x, 0), seconds).Ease("OutCubic");
        Tween.Scale(rect, new(size, size, 1), seconds);
    }

    public void Leave(float seconds, bool isBeaten)
    {
        if (seconds == 0)
        {
            SceneObject.Destroy();
            return;
        }
        if (isBeaten && figure.Skeleton is not null)
            figure.Play("fall", mixSeconds: 0.1f);
        Tween.Alpha(group, 0, seconds).After(isBeaten ? SecondsToFall : 0).Ended += () => SceneObject.Destroy();
    }
}

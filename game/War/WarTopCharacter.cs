using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One side's fighter, shown large above the field, with the result of the fight.</summary>
public sealed class WarTopCharacter : Component
{
    private const float Away = 200;
    private const float SecondsToLeave = 0.1f;
    private const float SecondsToEnter = 0.25f;
    private const float SecondsOfBadge = 0.5f;
    private const float AlphaBeaten = 0.5f;

    /// <summary>How far the head may move from the middle before the picture follows, and the room above it for raised arms.</summary>
    private const float Aside = 24;
    private const float Above = 30;
    private const float Haste = 9;

    /// <summary>How far a quick head may run ahead of the picture.</summary>
    private static readonly Vector2 ahead = new(36, 30);

    [Authored] private WarCharacterSkeletonController character = null!;
    [Authored] private CanvasGroup group = null!;
    [Authored] private CanvasGroup picture = null!;
    [Authored] private Panel frame = null!;
    [Authored] private RectTransform won = null!;
    [Authored] private RectTransform beaten = null!;

    /// <summary>The shape shown while the side has no team.</summary>
    [Authored] private SceneObject nobody = null!;

    [Authored] private bool isAttacker;

    private bool isFramed;

    public string? Team { get; private set; }
    public WarCharacterSkeletonController Character => character;

    private RectTransform Rect => (RectTransform)Transform;

    public void Show(WarSide? side, string? figure, IAssetScope scope)
    {
        isFramed &= Team == side?.Key;
        Team = side?.Key;
        nobody.SetActive(figure is null);
        frame.Color = Host.Part<Theme>().ColorOf(side is { Icon.Length: > 0 } ? "of" + side.Icon : "night600");
        character.LooksRight = isAttacker;
        character.ShowAsync(figure, scope).Forget();
    }

    public Task LeaveAsync(float speed) => Tween.Alpha(group, 0, SecondsToLeave / speed).WhenEnded;

    public Task EnterAsync(float speed)
    {
        var there = Rect.AnchoredPosition;
        Rect.AnchoredPosition = there with { X = there.X + (isAttacker ? -Away : Away) };
        group.Alpha = 0;
        Tween.Alpha(group, 1, SecondsToEnter / speed);
        return Tween.MoveAnchored(Rect, there, SecondsToEnter).Ease("OutSine").WhenEnded;
    }

    /// <param name="isWon">Null until the fight is decided.</param>
    public void ShowResult(bool? isWon, bool atOnce)
    {
        Show(won, isWon == true, from: -50, atOnce);
        Show(beaten, isWon == false, from: 50, atOnce);
        character.Rest(isWon switch
        {
            true => WarCharacterSkeletonController.Winning,
            false => WarCharacterSkeletonController.Losing,
            null => WarCharacterSkeletonController.Ready
        });
        var alpha = isWon == false ? AlphaBeaten : 1;
        Tween.CancelAll(picture.SceneObject);
        if (atOnce)
            picture.Alpha = alpha;
        else
            Tween.Alpha(picture, alpha, SecondsOfBadge);
    }

    /// <summary>The picture follows the figure, so that whoever leaps, bows or kneels stays in it.</summary>
    protected override void OnLateUpdate()
    {
        if (character.Head is not { Height: > 0 } head)
            return;
        var (rect, middle) = ((RectTransform)character.Transform, head.Center.X);
        var there = new Vector2(Math.Clamp(middle, -Aside, Aside) - middle, -head.YMax - Above);
        var next = isFramed ? Vector2.Lerp(rect.AnchoredPosition, there, Math.Min(1, Host.Time.Delta * Haste)) : there;
        (rect.AnchoredPosition, isFramed) = (Vector2.Clamp(next, there - ahead, there + ahead), true);
    }

    private static void Show(RectTransform badge, bool isShown, float from, bool atOnce)
    {
        var isNew = isShown && !badge.SceneObject.ActiveSelf;
        badge.SceneObject.SetActive(isShown);
        if (!isNew || atOnce)
            return;
        var there = badge.AnchoredPosition;
        badge.AnchoredPosition = there with { Y = there.Y + from };
        badge.LocalScale = new(0, 0, 1);
        Tween.Scale(badge, Vector3.One, SecondsOfBadge).Ease("OutBack");
        Tween.MoveAnchored(badge, there, SecondsOfBadge).Ease("OutQuad");
    }
}

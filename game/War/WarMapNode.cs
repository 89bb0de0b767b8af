using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The rows of a castle's sign. Zoomed out, it is one line with numbers; zoomed in, a card that also names the houses.</summary>
/// <param name="IsOver">The fights of the day are over.</param>
/// <param name="IsFree">No house owns the castle.</param>
public sealed record WarSign(bool IsOver, bool IsAttacked, bool IsHeld, bool IsFree, bool IsProtected, bool IsWon, bool CountsAttackers, bool CountsDefenders)
{
    public bool ShowsAttackFromAfar => IsAttacked && !IsProtected;
    public bool ShowsDefenceFromAfar => IsHeld && !IsProtected;
    public bool IsFreeFromAfar => IsFree && !IsAttacked && !IsProtected;

    public static WarSign Of(WarCastleDetails castle)
    {
        var phase = castle.ViewModel.WarDetails.State;
        var isOver = phase is WarPhase.PostPhase or WarPhase.OverPhase;
        return new(
            isOver, castle.IsAttacked && !isOver, !castle.Vacant && !isOver, castle.Vacant, castle.HasProtectionTime && !isOver, !castle.Vacant && isOver,
            CountsAttackers: phase == WarPhase.FightPhase, CountsDefenders: phase is WarPhase.DeclarePhase or WarPhase.PreFightPhase or WarPhase.FightPhase);
    }
}

/// <summary>One castle on the map: its walls, its owner's colour on roof and flag, and the sign below it, which binds to <see cref="CastleDetails"/>.</summary>
public sealed class WarMapNode : ObservableComponent, IPointerClick, ISubmit
{
    private const float SignScale = 0.0088f;
    private const string Free = "moon500";
    private const float SecondsOfCat = 0.5f;
    private const float SecondsOfTap = 0.3f;
    private const float SecondsOfSign = 0.3f;

    /// <summary>Castles that fight in the same turn play their effect at random moments within this time.</summary>
    private const float SecondsUntilBlow = 0.5f;

    /// <summary>Position of the flag's pole on the highest roof, by kind of castle.</summary>
    private static readonly Vector3[] peaks = [new(0, 1.2f, 0), new(0.3f, 1.3f, 0), new(0, 1.93f, 0)];

    [Authored] private List<Sprite> walls = [];
    [Authored] private List<Sprite> roofs = [];
    [Authored] private SpriteRenderer wall = null!;
    [Authored] private SpriteRenderer roof = null!;
    [Authored] private SpriteRenderer flag = null!;
    [Authored] private SceneObject blow = null!;
    [Authored] private Canvas sign = null!;

    /// <summary>The sign's two forms, for a far and a near view.</summary>
    [Authored] private RectTransform far = null!;
    [Authored] private RectTransform near = null!;
    [Authored] private List<SceneObject> orders = [];
    [Authored] private SkeletonRenderer cat = null!;

    private WarMap map = null!;
    private WarCastleDetails? castleDetails;
    private WarSign? says;
    private bool? isNear;
    private Vector3 signPlace;

    public WarCastleDetails? CastleDetails { get => castleDetails; private set => SetProperty(ref castleDetails, value); }
    public bool HasCat { get; private set; }
    public WarSign? Says { get => says; private set => SetProperty(ref says, value); }

    public void Show(WarMap on, WarViewModel war, string castle, int points)
    {
        (map, sign.WorldCamera, signPlace) = (on, on.Camera, sign.Transform.LocalPosition);
        (wall.Sprite, roof.Sprite) = (walls[points - 1], roofs[points - 1]);
        flag.Transform.LocalPosition = peaks[points - 1];
        Follow(war.GetCastleDetails(castle));
    }

    /// <param name="owner">The icon of the house that owns it; null or empty without a known one.</param>
    public static Color ColourOf(string? owner, Host host) => host.Part<Theme>().ColorOf(string.IsNullOrEmpty(owner) ? Free : "of" + owner);

    public void Follow(WarCastleDetails? castle)
    {
        CastleDetails = castle;
        Says = castle is null ? null : WarSign.Of(castle);
        roof.Color = flag.Color = ColourOf(castle is { Vacant: false } ? castle.OwnerIcon : null, Host);
        flag.SceneObject.SetActive(castle is { Vacant: false });
    }

    /// <param name="isNear">Shows the sign's large form.</param>
    public void ShowZoom(float zoom, bool isNear)
    {
        // Signs keep their size on the screen.
        sign.Transform.LocalScale = Vector3.One * SignScale / zoom;
        if (this.isNear == isNear)
            return;
        this.isNear = isNear;
        Fade(near, isNear);
        Fade(far, !isNear);
    }

    /// <summary>The area that the sign covers at its own place, in map units.</summary>
    public (Vector2 Centre, Vector2 Half) MeasureSign()
    {
        var (lines, width, height) = (isNear == true ? near : far, 0f, 0f);
        for (var i = 0; i < lines.ChildCount; i++)
        {
            var line = (RectTransform)lines.GetChild(i);
            if (!line.SceneObject.ActiveSelf || line.Rect.Height == 0)
                continue;
            (width, height) = (Math.Max(width, line.Rect.Width), height + line.Rect.Height);
        }
        var scale = sign.Transform.LocalScale.X;
        var top = signPlace.Y + lines.AnchoredPosition.Y * scale + ((RectTransform)sign.Transform).Rect.Height / 2 * scale;
        var place = Transform.LocalPosition;
        return (new(place.X + signPlace.X, place.Y + top - height * scale / 2), new(width * scale / 2, height * scale / 2));
    }

    /// <summary>Offset of the sign from its own place, so that it covers no other sign.</summary>
    public Vector2 SignAside
    {
        get => new(sign.Transform.LocalPosition.X - signPlace.X, sign.Transform.LocalPosition.Y - signPlace.Y);
        set => sign.Transform.LocalPosition = signPlace + new Vector3(value, 0);
    }

    public async Task PlayAttackFxAsync()
    {
        await Wait.Seconds(Host.Random.NextSingle() * SecondsUntilBlow);
        if (IsDestroyed)
            return;
        blow.SetActive(true);
        Tween.Value(SceneObject, 0, 1, 0.5f, x =>
        {
            blow.Transform.LocalScale = Vector3.One * (0.4f + x);
            wall.Transform.LocalPosition = wall.Transform.LocalPosition with { X = MathF.Sin(x * 40) * 0.05f * (1 - x) };
        }).Ended += () => blow.SetActive(false);
    }

    public async Task ShowCatAsync(string name, IAssetScope scope)
    {
        HasCat = true;
        cat.Player.Skeleton = await scope.LoadAssetAssetAsync<Skeleton>(name);
        if (IsDestroyed)
            return;
        cat.SceneObject.SetActive(true);
        cat.Player.Play("sitidle_sw", loops: true);
        _ = Grow(cat.Transform, 0, 1, SecondsOfCat, "OutBack");
    }

    public void OnPointerClick(PointerEvent e) => Open();

    public void OnSubmit() => Open();

    /// <returns>False when the press ended a drag.</returns>
    public bool Open()
    {
        if (!map.Click(this))
            return false;
        if (cat.SceneObject.ActiveSelf)
            Grow(cat.Transform, 0.5f, 1, SecondsOfCat, "OutBack");
        return true;
    }

    /// <summary>The sign was pressed.</summary>
    [Wired]
    public void OpenBySign()
    {
        if (Open())
            Grow(isNear == true ? near : far, 0.5f, 1, SecondsOfTap, "OutBack");
    }

    [Wired]
    public void Order()
    {
        if (map.ClickOrder(SceneObject.Name))
        {
            foreach (var order in orders)
                Grow(order.Transform, 0, 1, SecondsOfTap, "OutBack");
        }
    }

    /// <summary>The protection after a conquest has ended: the castle can be attacked.</summary>
    [Wired]
    public void EndProtection() => CastleDetails?.ViewModel.WarLateUpdate();

    private static void Fade(RectTransform form, bool isShown)
    {
        var group = form.SceneObject.GetComponent<CanvasGroup>()!;
        Tween.CancelAll(form.SceneObject);
        group.BlocksRaycasts = false;
        _ = Tween.Alpha(group, isShown ? 1 : 0, SecondsOfSign).Then(() => group.BlocksRaycasts = isShown);
    }

    private static Tween Grow(Transform shown, float from, float to, float seconds, string easing)
    {
        Tween.CancelAll(shown.SceneObject);
        shown.LocalScale = Vector3.One * from;
        return Tween.Scale(shown, Vector3.One * to, seconds).Ease(easing);
    }
}

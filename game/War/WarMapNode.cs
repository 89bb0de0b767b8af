using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One castle on the map: its walls, its owner's colour on roof and flag, and the sign below it, which binds to <see cref="CastleDetails"/>.</summary>
public sealed class WarMapNode : ObservableComponent, IPointerClick
{
    private const float SignScale = 0.01f;
    private const string Free = "moon500";
    private const float SecondsOfCat = 0.5f;

    /// <summary>Where the flag's pole stands: on the highest roof of each kind of castle.</summary>
    private static readonly Vector3[] peaks = [new(0, 1.2f, 0), new(0.3f, 1.3f, 0), new(0, 1.93f, 0)];

    [Authored] private List<Sprite> walls = [];
    [Authored] private List<Sprite> roofs = [];
    [Authored] private SpriteRenderer wall = null!;
    [Authored] private SpriteRenderer roof = null!;
    [Authored] private SpriteRenderer flag = null!;
    [Authored] private SceneObject blow = null!;
    [Authored] private Canvas sign = null!;
    [Authored] private SkeletonRenderer cat = null!;

    private WarMap map = null!;
    private WarCastleDetails? castleDetails;
    private bool isNear;

    public WarCastleDetails? CastleDetails { get => castleDetails; private set => SetProperty(ref castleDetails, value); }

    /// <summary>There is room for more than the name.</summary>
    public bool IsNear { get => isNear; private set => SetProperty(ref isNear, value); }

    public void Show(WarMap on, WarViewModel war, string castle, int points)
    {
        (map, sign.WorldCamera) = (on, on.Camera);
        (wall.Sprite, roof.Sprite) = (walls[points - 1], roofs[points - 1]);
        flag.Transform.LocalPosition = peaks[points - 1];
        Follow(war.GetCastleDetails(castle));
    }

    public static Color ColourOf(WarCastleDetails? castle, Host host) => host.Part<Theme>().ColorOf(castle is { Vacant: false, OwnerIcon: { } icon } ? "of" + icon : Free);

    public void Follow(WarCastleDetails? castle)
    {
        CastleDetails = castle;
        roof.Color = flag.Color = ColourOf(castle, Host);
        flag.SceneObject.SetActive(castle is { Vacant: false });
    }

    public void ShowZoom(float zoom, bool isNear)
    {
        // Signs grow a little slower than the map shrinks, or they would cover it.
        sign.Transform.LocalScale = Vector3.One * SignScale * MathF.Pow(zoom, -0.72f);
        IsNear = isNear;
    }

    public void PlayAttackFx()
    {
        blow.SetActive(true);
        Tween.Value(SceneObject, 0, 1, 0.5f, x =>
        {
            blow.Transform.LocalScale = Vector3.One * (0.4f + x);
            wall.Transform.LocalPosition = wall.Transform.LocalPosition with { X = MathF.Sin(x * 40) * 0.05f * (1 - x) };
        }).Ended += () => blow.SetActive(false);
    }

    public async Task ShowCatAsync(string name, IAssetScope scope)
    {
        cat.Player.Skeleton ??= await scope.LoadAssetAssetAsync<Skeleton>(name);
        if (IsDestroyed)
            return;
        cat.SceneObject.SetActive(true);
        cat.Player.Play("sitidle_sw", loops: true);
        ScaleCat(1, "OutBack");
    }

    public void HideCat() => ScaleCat(0, "InSine");

    private void ScaleCat(float to, string easing)
    {
        Tween.CancelAll(cat.SceneObject);
        Tween.Scale(cat.Transform, Vector3.One * to, SecondsOfCat).Ease(easing);
    }

    public void OnPointerClick(PointerEvent e) => map.Click(SceneObject.Name);

    [Wired]
    public void Open() => map.Click(SceneObject.Name);

    [Wired]
    public void Order() => map.ClickOrder(SceneObject.Name);
}

/*
 * Draws coins in screen coordinates over places given in island coordinates. ShowCoin lets one
 * rise and fade on the spot, while AnimateFlyingCoin sends one along a curve to its target and
 * updates the time simulation on landing. Both borrow a coin with Take and give it back with
 * Release, so coins are reused by type. Initialize must come first, since placing needs the campus
 * camera; OnLateUpdate then fits coin size, drawing order and the coins' parents to screen and
 * camera.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

public enum CoinType
{
    Capital,
    Inspiration,
    RankExp,
}

/// <summary>
/// The small coins of the campus. They rise from desks and fly to the player's purse. They are drawn on the screen, but move along with the island when
/// its camera moves.
/// </summary>
public sealed class CampusCoinController : Component
{
    private const int CoinsOfAPayout = 5;

    private const int OrderBelowScreen = 5;

    [Authored] private Canvas flying = null!;
    [Authored] private Canvas belowUi = null!;
    [Authored] private Transform flyingCoinParent = null!;
    [Authored] private Transform belowUiCoinParent = null!;
    [Authored] private SceneObject capitalCoinTemplate = null!;
    [Authored] private SceneObject inspirationCoinTemplate = null!;
    [Authored] private SceneObject xpCoinTemplate = null!;

    private readonly List<SceneObject> capitalCoinPool = [];
    private readonly List<SceneObject> inspirationCoinPool = [];
    private readonly List<SceneObject> xpCoinPool = [];
    /// <summary>
    /// Holds active and pooled coins alike. Nothing is taken out, so Count is the number ever
    /// copied, not the number in flight.
    /// </summary>
    private readonly List<SceneObject> allCoins = [];
    private CampusController? controller;
    private CanvasGroup canvasGroup = null!;
    private Transform? capitalTarget;
    private Transform? inspirationTarget;
    private Transform? xpTarget;
    private Canvas? screen;
    private float startZoom;
    private Vector3 lastCameraPosition;

    public int Count => allCoins.Count;

    private Camera Camera => controller!.CampusCamera;

    /// <param name="capital">Where capital coins fly to; the others likewise. Null means the top of the screen.</param>
    public void Initialize(CampusController campus, Transform? capital, Transform? inspiration, Transform? xp)
    {
        (controller, capitalTarget, inspirationTarget, xpTarget) = (campus, capital, inspiration, xp);
        // Looked up from the capital target alone; if that gives no canvas, OnLateUpdate leaves
        // the drawing order untouched.
        screen = capital?.SceneObject.GetComponentInParent<Canvas>()?.Root;
        startZoom = Camera.OrthographicSize;
        lastCameraPosition = Camera.Transform.Position;
    }

    /// <summary>Shows or hides the coins. Hidden coins go on flying, and are counted when they land.</summary>
    public void HideShowCoins(bool show) => canvasGroup.Alpha = show ? 1 : 0;

    /// <summary>Lets one coin rise over a place and fade.</summary>
    public void ShowCoin(Vector2 world, CoinType type)
    {
        var coin = Take(type, belowUiCoinParent);
        var group = coin.GetComponent<CanvasGroup>()!;
        Place(coin, world);
        // The coin climbs 0.5 in the first quarter and then drifts on, ending 0.575 up. It is
        // placed from island coordinates at each step, so it stays over its spot while the camera
        // moves.
        Tween.Value(coin, 0, 1, 1, x => Place(coin, world + new Vector2(0, 0.5f * Math.Clamp(x * 4, 0, 1) + 0.1f * Math.Max(x - 0.25f, 0))));
        // The two half-second fades fill the same second as the rise, and the coin is released
        // once it is invisible.
        Tween.Alpha(group, 1, 0.5f).Ease("OutExpo").Then(() => Tween.Alpha(group, 0, 0.5f).Ease("InExpo").Then(() => Release(coin, type)));
    }

    /// <summary>Shows a building's earnings: five capital coins and five experience coins.</summary>
    public void AnimateEarnings(Vector2 world, AudioClip? sound)
    {
        for (var i = 0; i < CoinsOfAPayout; i++)
        {
            // One coin of the ten carries the sound, so a payout is heard once, when that coin
            // lands.
            AnimateFlyingCoin(world, i * 0.1f, CoinType.Capital, i == 0 ? sound : null);
            AnimateFlyingCoin(world, i * 0.1f, CoinType.RankExp, null);
        }
    }

    public void AnimateFlyingCoin(Vector2 world, float delay, CoinType type, AudioClip? finishedClip) => Tween.Delay(SceneObject, delay, () =>
    {
        var coin = Take(type, flyingCoinParent);
        var group = coin.GetComponent<CanvasGroup>()!;
        Place(coin, world);
        group.Alpha = 1;
        // Read after Place, which has turned the island place into screen coordinates.
        var from = coin.Transform.Position;
        var to = TargetOf(type);
        var sideways = from.X + (Host.Random.NextSingle() * 2 - 1) * 100;
        var (first, second) = (new Vector3(sideways, float.Lerp(from.Y, to.Y, 0.33f), 0), new Vector3(sideways, float.Lerp(from.Y, to.Y, 0.66f), 0));
        Tween.Value(coin, 0, 1, 1, t =>
        {
            var rest = 1 - t;
            // A cubic Bézier curve. Its two control points share a random shift of up to 100 to
            // either side and lie about one and two thirds of the way up: between heights 100 and
            // 1000 they are at 397 and 694.
            coin.Transform.Position = rest * rest * rest * from + 3 * rest * rest * t * first + 3 * rest * t * t * second + t * t * t * to;
            if (t > 0.8f)
                group.Alpha = (t - 0.8f) / 0.2f;
        }).Ease("InOutSine").Then(() =>
        {
            Release(coin, type);
            controller!.DoTimeSimulationUpdate();
            controller.PlayAudioClip(finishedClip);
        });
    });

    protected override void OnCreated()
    {
        canvasGroup = GetComponent<CanvasGroup>()!;
        capitalCoinTemplate.SetActive(false);
        inspirationCoinTemplate.SetActive(false);
        xpCoinTemplate.SetActive(false);
    }

    protected override void OnLateUpdate()
    {
        if (controller is null)
            return;
        // Compared at each update, so a changed screen order is followed: at order 10, flying
        // coins get 11 and rising ones 5.
        if (screen != null && belowUi.SortingOrder != screen.SortingOrder - OrderBelowScreen)
            (flying.SortingOrder, belowUi.SortingOrder) = (screen.SortingOrder + 1, screen.SortingOrder - OrderBelowScreen);
        // Keeps coins in proportion to the island: at twice the starting orthographic size they
        // are drawn half as large.
        var scale = new Vector3(startZoom / Camera.OrthographicSize);
        foreach (var coin in allCoins)
        {
            if (coin.ActiveSelf && coin.Transform.LocalScale != scale)
                coin.Transform.LocalScale = scale;
        }
        // How far the camera's former place now lies from its present one on the screen: when the
        // camera goes right, this points left. Tiny shifts return before lastCameraPosition is
        // updated, so slow movement adds up instead of being lost.
        var shift = Camera.WorldToScreenPoint(lastCameraPosition) - Camera.WorldToScreenPoint(Camera.Transform.Position);
        if (shift.LengthSquared() < 1e-10f)
            return;
        flyingCoinParent.Position += new Vector3(shift, 0);
        belowUiCoinParent.Position += new Vector3(shift, 0);
        lastCameraPosition = Camera.Transform.Position;
    }

    private void Place(SceneObject coin, Vector2 world) => coin.Transform.Position = new(Camera.WorldToScreenPoint(new(world, 0)), 0);

    /// <summary>
    /// Without a live target, the coin flies to 80% of the screen's width and 96% of its height.
    /// </summary>
    private Vector3 TargetOf(CoinType type) =>
        (type switch { CoinType.RankExp => xpTarget, CoinType.Inspiration => inspirationTarget, _ => capitalTarget }).Live()?.Position
        ?? new(Host.Part<GameScreen>().Size * new Vector2(0.8f, 0.96f), 0);

    private SceneObject Take(CoinType type, Transform parent)
    {
        var pool = PoolOf(type);
        SceneObject coin;
        if (pool.Count > 0)
        {
            coin = pool[0];
            pool.RemoveAt(0);
        }
        else
        {
            coin = ObjectCopier.Copy(TemplateOf(type), parent);
            allCoins.Add(coin);
        }
        // A reused coin may still hang under the other parent. Its world place isn't kept, so
        // callers must place it after Take. As last sibling it is drawn over the older coins
        // there.
        coin.Transform.SetParent(parent, worldPositionStays: false);
        coin.Transform.SetAsLastSibling();
        coin.SetActive(true);
        return coin;
    }

    /// <summary>
    /// The type must be the one given to Take, or the coin would later turn up as another kind.
    /// Alpha 0 lets a reused coin fade in again in ShowCoin.
    /// </summary>
    private void Release(SceneObject coin, CoinType type)
    {
        coin.SetActive(false);
        coin.GetComponent<CanvasGroup>()!.Alpha = 0;
        PoolOf(type).Add(coin);
    }

    private List<SceneObject> PoolOf(CoinType type) =>
        type switch { CoinType.Inspiration => inspirationCoinPool, CoinType.Capital => capitalCoinPool, _ => xpCoinPool };

    private SceneObject TemplateOf(CoinType type) =>
        type switch { CoinType.Inspiration => inspirationCoinTemplate, CoinType.Capital => capitalCoinTemplate, _ => xpCoinTemplate };
}

using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A cat that drifts across the campus in a balloon. Each tap makes it throw coins; after the fifth it flies away. The server decides when a cat comes
/// and what it throws.
/// </summary>
public sealed class CampusFlyingCatController : Component, IPointerClick, ISubmit
{
    private const int Clicks = 5;
    private const float FarSide = 100;
    private const float CrossingTime = 100;
    private const long AskAfter = 181;

    /// <summary>Seconds that must pass before the server is asked for a cat again.</summary>
    private const double ShortestWait = 5;

    [Authored] private SkeletonRenderer flyingCatAnimation = null!;
    [Authored] private ParticleSystem coinParticles = null!;
    [Authored] private WorldTaps campusRaycaster = null!;
    [Authored] private AudioClip? coinClip;

    private CampusController? controller;
    private CampusCameraController? cameraController;
    private ICampusSchool school = null!;
    private int clicksRemaining;
    private long catSecondsAccumulated;
    private bool suppressCat;

    public bool HasClicksRemaining => clicksRemaining > 0;

    public bool IsInSight => cameraController is { CameraViewBounds: var view } && MathF.Abs(Transform.Position.X - view.Center.X) < view.Width / 4;

    public void Initialize(CampusController campus, CampusCameraController camera, ICampusSchool asked, bool wasSpawned, long secondsAccumulated)
    {
        (controller, cameraController, school, catSecondsAccumulated) = (campus, camera, asked, secondsAccumulated);
        if (wasSpawned)
            SpawnFlyingCat();
        AskNowAndThenAsync(campus.DestroyToken).Forget();
    }

    public void ReceiveCampusData(CampusResponse response)
    {
        catSecondsAccumulated = response.CatSecondsAccumulated ?? 0;
        if (response.CatWasSpawned)
            SpawnFlyingCat();
    }

    public void StartSuppressCat() => suppressCat = true;

    public void EndSuppressCat() => suppressCat = false;

    public void SpawnFlyingCat()
    {
        if (cameraController is null || suppressCat)
            return;
        var way = Math.Clamp(catSecondsAccumulated / CrossingTime, 0, 1);
        Appear(float.Lerp(LeftEdge, FarSide, way));
        if (way < 1)
            Tween.MoveLocalX(Transform, FarSide, CrossingTime - catSecondsAccumulated);
    }

    /// <summary>Sends a cat for the lesson, even if the server wouldn't.</summary>
    public void SpawnTutorialFlyingCat(CampusController campus, CampusCameraController camera, ICampusSchool asked)
    {
        (controller, cameraController, school) = (campus, camera, asked);
        Appear(LeftEdge);
        Tween.MoveLocalX(Transform, 10, 10);
    }

    public void OnPointerClick(PointerEvent e) => ThrowCoins();

    public void OnSubmit() => ThrowCoins();

    public void ThrowCoins()
    {
        if (clicksRemaining < 1 || controller is not { IsCampusActivePopup: true })
            return;
        controller.OnCatTap();
        clicksRemaining--;
        var coins = ObjectCopier.Copy(coinParticles.SceneObject, coinParticles.Transform.Parent!);
        coins.SetActive(true);
        coins.GetComponent<ParticleSystem>()!.StopAction = ParticleStopAction.Destroy;
        controller.PlayAudioClip(coinClip);
        Play(clicksRemaining > 3 ? "spittingCoins_full" : "spittingCoins_halfFull", loops: false).Ended +=
            () => Play(clicksRemaining > 3 ? "float_full" : clicksRemaining > 0 ? "float_halfFull" : "float_empty", loops: true);
        if (clicksRemaining == 0)
            FlyAway();
    }

    private float LeftEdge => cameraController!.CameraViewBounds.X - 5;

    /// <summary>Starts the cat at this side of the island, in place of one that still drifts.</summary>
    private void Appear(float x)
    {
        Tween.CancelAll(SceneObject);
        SceneObject.SetActive(true);
        Transform.Position = new(x, cameraController!.MapCamera.Transform.Position.Y, Transform.Position.Z);
        clicksRemaining = Clicks;
        Play("float_full", loops: true);
    }

    /// <summary>Dips and then flies up. The cat takes no more taps.</summary>
    private void FlyAway()
    {
        campusRaycaster.Enabled = false;
        Tween.CancelAll(SceneObject);
        var height = Transform.Position.Y;
        Tween.MoveLocalY(Transform, height - 1, 0.5f).After(0.5f).Ease("OutSine").Then(() =>
        {
            campusRaycaster.Enabled = true;
            Tween.MoveLocalY(Transform, height + 110, 3).Ease("InCubic").Then(() => SceneObject.SetActive(false));
        });
    }

    protected override void OnDisabled()
    {
        if (campusRaycaster != null)
            campusRaycaster.Enabled = true;
    }

    private FigurePlay Play(string move, bool loops) => flyingCatAnimation.Player.Play(move, loops, 0.1f);

    private async Task AskNowAndThenAsync(CancellationToken cancel)
    {
        while (true)
        {
            await Wait.Seconds(Math.Max(ShortestWait, AskAfter - catSecondsAccumulated), cancel);
            await Wait.Until(() => !suppressCat, cancel);
            if (!await school.AskForCatAsync())
                catSecondsAccumulated = 0;
        }
    }
}

using Nightlore.Engine;

namespace Nightlore;

public sealed partial class CampusController
{
    private const float FlyingCatZoom = 2;

    /// <summary>Seconds after which the lesson about the cat ends if the player doesn't tap it.</summary>
    private const double TutorialCatPatience = 40;

    private Task catFollowed = Task.CompletedTask;

    public void EnableMovementInput() => BlockMovementInput = false;

    public void DisableMovementInput() => BlockMovementInput = true;

    /// <returns>The camera's movement; null when no such building stands on the campus.</returns>
    public Tween? LookAt(string building) => LookAt(building, cameraController.CameraCurrentZoom);

    public Tween? LookAt(string building, float targetZoom) =>
        activeBuildings.Find(x => x.Name == building || x.RoomName == building) is { } found ? LookAt(found.Transform, targetZoom) : null;

    /// <summary>Moves the map only if the building can't be seen.</summary>
    public void BringIntoView(string building)
    {
        if (activeBuildings.Find(x => x.RoomName == building) is { } found && !FreeView.Contains(new(found.Transform.Position.X, found.Transform.Position.Y)))
            LookAt(found.Transform, cameraController.CameraCurrentZoom);
    }

    /// <summary>The building, or null while it is out of view.</summary>
    public SceneObject? FindInView(string? building) =>
        activeBuildings.Find(x => x.RoomName == building && FreeView.Contains(new(x.Transform.Position.X, x.Transform.Position.Y)))?.SceneObject;

    /// <summary>Moves the map to a character with a story, unless one is in view.</summary>
    public void BringTalkIntoView()
    {
        var talkers = allCampusBoys.Values.Where(static x => x.CurrentBubble == BubbleState.Talk).ToList();
        if (talkers.Count > 0 && !talkers.Exists(x => FreeView.Contains(x.BubblePlace)))
            LookAt(talkers[0].Transform, cameraController.CameraCurrentZoom);
    }

    /// <summary>Moves the camera to something. The movement ends early when the camera is sent elsewhere.</summary>
    public Tween LookAt(Transform target, float targetZoom)
    {
        cameraController.StopMoveTo();
        Tween.CancelAll(cameraController.MapCamera.SceneObject);
        var (from, zoom) = (campusCamera.Transform.Position, cameraController.CameraCurrentZoom);
        var to = target.Position;
        return Tween.Value(campusCamera.SceneObject, 0, 1, 1, x =>
        {
            SetZoom(float.Lerp(zoom, targetZoom, x));
            cameraController.LookAt(float.Lerp(from.X, to.X, x), float.Lerp(from.Y, to.Y, x));
        }).Ease("InOutSine");
    }

    /// <param name="wasSpawned">Whether a cat is on its way.</param>
    public void InitializeFlyingCat(bool wasSpawned, long secondsAccumulated)
    {
        if (!school!.DoneFlyingCatTutorial())
            flyingCatController.StartSuppressCat();
        flyingCatController.Initialize(this, cameraController, school, wasSpawned, secondsAccumulated);
    }

    /// <summary>Sends the lesson's cat, and completes when it can be seen well. The camera goes on following it.</summary>
    public Task BringTutorialFlyingCatAsync()
    {
        flyingCatController.SpawnTutorialFlyingCat(this, cameraController, school!);
        Tween.Value(SceneObject, cameraController.CameraCurrentZoom, FlyingCatZoom, 0.5f, SetZoom);
        catFollowed = FollowFlyingCatAsync();
        return Wait.Until(() => catFollowed.IsCompleted || flyingCatController.IsInSight, DestroyToken);
    }

    /// <summary>Completes when the player has emptied the cat's basket.</summary>
    public Task DoTutorialFlyingCatAsync() => catFollowed.IsCompleted ? catFollowed = FollowFlyingCatAsync() : catFollowed;

    private async Task FollowFlyingCatAsync()
    {
        var former = TargetBulding;
        TargetBulding = "FlyingCat";
        try
        {
            var end = Host.Time.Seconds + TutorialCatPatience;
            while (flyingCatController.HasClicksRemaining && Host.Time.Seconds < end)
            {
                var (at, cat) = (campusCamera.Transform.Position, flyingCatController.Transform.Position);
                var near = 1 - MathF.Exp(-4 * Host.Time.Delta);
                cameraController.LookAt(float.Lerp(at.X, cat.X, near), float.Lerp(at.Y, cat.Y, near));
                await Wait.NextFrame(DestroyToken);
            }
        }
        finally
        {
            TargetBulding = former;
        }
    }

    private void SetZoom(float zoom)
    {
        cameraController.SetCameraZoom(zoom);
        cameraController.MouseWheelZoom = zoom;
    }
}

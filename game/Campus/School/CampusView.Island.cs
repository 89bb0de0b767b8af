using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Loads the island behind the screen's buttons, and moves its camera for stories.</summary>
public sealed partial class CampusView
{
    private const int CoinWaves = 10;
    private const int BuildingsPerFrame = 3;
    private const string Tag = nameof(CampusView);

    /// <summary>Height of the middle of a house or a balloon above the ground.</summary>
    private static readonly Vector3 TouchHeight = new(0, 1.5f, 0);

    /// <summary>The part of the screen where no button covers the island.</summary>
    [Authored] private RectTransform? freePart;
    [Authored] private Transform? capitalCoinTarget;
    [Authored] private Transform? inspCoinTarget;
    [Authored] private Transform? xpCoinTarget;
    [Authored] private SceneObject? pointer;
    [Authored] private AudioClip? builtSoundClip;
    [Authored] private AudioClip? coinSoundClip;

    /// <summary>An invisible button above the building that a story wants tapped, so that the keyboard and the guide's light reach it as well.</summary>
    [Authored] private Button? touch;

    private Transform? pointedAt;
    private bool isCovered;
    private (Transform Place, Action Press)? offered;

    /// <summary>Whether a screen is open whose attention the island's talk would disturb.</summary>
    private bool IsConquestCampArenaOpen =>
        popups.FindTopPopup<IVisualBase>(static x => x is CampusCampView || x.PopupCreationSettings?.Name is "Conquest" or "Arena" or "ArenaEntry") is not null;

    /// <summary>The island; null until it has been loaded.</summary>
    public CampusController? Controller { get; private set; }

    public void LookAt(string name) => Controller?.LookAt(name);

    public void LookAt(string name, float zoomTarget) => Controller?.LookAt(name, zoomTarget);

    /// <summary>Moves the camera to a building. Completes when the camera rests, or at once if there is no such building.</summary>
    public Task LookAtAsync(string name) => Controller?.LookAt(name)?.WhenEnded ?? Task.CompletedTask;

    /// <summary>Lets only this building open, until the target is cleared.</summary>
    public void SetTarget(string name)
    {
        Controller?.TargetBulding = name;
        if (Controller?.GetCampusClassroom(name) is { } classroom)
            OfferTouch(classroom.Transform, classroom.DoOpenBuildingView);
        else
            WithdrawTouch();
    }

    public void ClearTarget() => SetTarget("");

    public Button? OfferTouch(Transform place, Action press)
    {
        offered = (place, press);
        touch?.SceneObject.SetActive(true);
        return touch;
    }

    public void WithdrawTouch()
    {
        offered = null;
        touch?.SceneObject.SetActive(false);
    }

    public void PointAtClassroomm(string? name)
    {
        if (string.IsNullOrEmpty(name))
        {
            Logger.LogError(Tag, "No classroom name given");
            return;
        }
        if (Controller?.GetCampusClassroom(name) is not { } classroom)
        {
            Logger.LogError(Tag, $"Could not find {name}");
            return;
        }
        pointedAt = classroom.Transform;
        pointer?.SetActive(true);
    }

    public void HidePointer()
    {
        pointedAt = null;
        pointer?.SetActive(false);
    }

    public void EnableMovementInput() => Controller?.EnableMovementInput();

    public void DisableMovementInput() => Controller?.DisableMovementInput();

    public Task BringTutorialFlyingCatAsync() => Controller?.BringTutorialFlyingCatAsync() ?? Task.CompletedTask;

    public Task DoTutorialFlyingCatAsync() => Controller?.DoTutorialFlyingCatAsync() ?? Task.CompletedTask;

    protected override void OnCreated()
    {
        base.OnCreated();
        pointer?.SetActive(false);
        touch?.OnClick.AddListener(() => offered?.Press());
        WithdrawTouch();
    }

    protected override void OnUpdate()
    {
        if (Controller is not { } campus)
            return;
        ViewModel.GoOnWithoutCoins();
        var events = Host.Part<EventSystem>();
        ViewModel.Mark(events.ShowsFocus ? events.Selected?.GetComponent<CampusBuildingController>()?.RoomName : null);
        if (pointedAt.Live() is { } target)
            pointer!.Transform.Position = new(campus.CampusCamera.WorldToScreenPoint(target.Position), 0);
        if (offered is { Place: var place } && place.Live() is not null)
            touch!.Transform.Position = new(campus.CampusCamera.WorldToScreenPoint(place.Position + TouchHeight), 0);
        if (!IsConquestCampArenaOpen)
            return;
        campus.FlyingCat.StartSuppressCat();
        campus.HideShowCoins(false);
    }

    protected override void OnViewReturn()
    {
        base.OnViewReturn();
        if (Controller is not { } campus)
            return;
        campus.ReassignCharacters();
        campus.HideShowCoins(true);
        if (ViewModel.DoneFlyingCatTutorial())
            campus.FlyingCat.EndSuppressCat();
    }

    /// <summary>Stops drawing the island while another screen covers it.</summary>
    public override void OnHideUnderViewChanged(bool isHidden)
    {
        base.OnHideUnderViewChanged(isHidden);
        isCovered = isHidden;
        Controller?.CampusCamera.Enabled = !isHidden;
        Controller?.HideShowCoins(!isHidden);
    }

    /// <summary>Loads the buildings one by one while the server is asked, so that the first visit doesn't stutter.</summary>
    private async Task ReadIslandAsync(CancellationToken cancel)
    {
        var templates = Host.Part<TemplateLibrary>();
        foreach (var names in ViewModel.BuildingNames.Prepend("Island").Select(static x => "Island/" + x)
            .Where(x => !templates.IsRead(x)).Chunk(BuildingsPerFrame).ToArray())
        {
            foreach (var name in names)
                await ViewModel.LoadAssetAssetAsync<SceneObject>(name);
            await Wait.NextFrame();
            if (cancel.IsCancellationRequested)
                return;
        }
    }

    /// <summary>Adds the island beside the screen. It has a camera of its own, which draws below all buttons.</summary>
    private async Task OpenIslandAsync(CampusResponse response, Task reading, CancellationToken cancel)
    {
        await reading;
        var template = await ViewModel.LoadAssetAssetAsync<SceneObject>("Island/Island");
        if (template is null || cancel.IsCancellationRequested)
            return;
        Controller = ViewModel.InstantiatorBuild(template).Instantiate()!.GetComponent<CampusController>();
        Controller!.FreePart = freePart;
        Controller.CameraController.Entrance = () => Controller.Live()?.FindInView(ViewModel.RecommendedUpgrade?.Building.Name);
        // The player may have opened another screen meanwhile.
        Controller.CampusCamera.Enabled = !isCovered;
        await Controller.InitializeAsync(ViewModel, capitalCoinTarget, inspCoinTarget, xpCoinTarget, cancel);
    }

    /// <summary>Removes the island, which belongs to no screen and so doesn't fade with one.</summary>
    private void CloseIsland()
    {
        if (Controller.Live() is not { } campus)
            return;
        Host.Part<Display>().Dissolve();
        campus.SceneObject.Destroy();
    }

    private void OnBuildingBuilt(string name) => Controller?.OnBuildingBuilt(name, builtSoundClip).Forget();

    /// <param name="hasRead">Whether the player has just read what was earned, so that nothing else opens.</param>
    private void HandleInitialCampusResponse(CampusResponse response, bool hasRead)
    {
        if (Controller is not { } campus)
            return;
        if (response.Payout is { TimePassed: > LongAbsence } && ViewModel.DoneInitialTutorial())
            ShowerCoins(campus);
        campus.InitializeFlyingCat(response.CatWasSpawned || ViewModel.CanSpawnLingeringCat, response.CatSecondsAccumulated ?? 0);
        campus.ReceiveCampusData(response);
        if (!hasRead && ViewModel.DoneInitialTutorial())
            campus.BringTalkIntoView();
    }

    /// <summary>Lets coins rain for what was earned while the player was away.</summary>
    private void ShowerCoins(CampusController campus)
    {
        var middle = campus.CampusCamera.Transform.Position;
        for (var i = 0; i < CoinWaves; i++)
        {
            foreach (var type in Enum.GetValues<CoinType>())
            {
                var (sin, cos) = MathF.SinCos(Host.Random.NextSingle() * MathF.Tau);
                var place = new Vector2(middle.X, middle.Y) + new Vector2(cos, sin) * 2 * MathF.Sqrt(Host.Random.NextSingle());
                campus.CoinController.AnimateFlyingCoin(place, i * 0.01f, type, i == 0 && type == CoinType.Capital ? coinSoundClip : null);
            }
        }
    }

    private void ShowLoot(CampusLootViewModel loot)
    {
        Controller?.SetCampusCharacterBubbleState(loot.Character, BubbleState.Item);
        Controller?.SetCampusCharacterTextBubble(loot.Character, chibis.GetTextKeyForTiming(loot.Character, ChibiVoiceTiming.Outing));
    }
}

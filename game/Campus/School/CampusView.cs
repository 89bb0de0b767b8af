using System.Numerics;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: "Arena" or "CampusCamp" leads on to that screen.</remarks>
public sealed partial class CampusView : UICanvasView<CampusViewModel>
{
    private const int LongAbsence = 29;
    private const float WayOfLoot = 50;
    private const float HeightOfNotice = 0.75f;
    private const float NoticeSeconds = 0.5f;
    private const float PressSeconds = 0.05f;

    [Authored] private CanvasGroup? lootTemplate;
    [Authored] private RectTransform? levelUpNotificationBox;
    [Authored] private Transform? upgradeButton;
    [Authored] private string campLockedWarningKey = "CampLockedWarning";
    [Authored] private string arenaLockedWarningKey = "ArenaLockedWarning";

    private readonly Queue<CampusLootViewModel> lootQueue = new();
    private readonly CancellationTokenSource campusInitTokenSource = new();
    private IPopupFactory popups = null!;
    private ChibiService chibis = null!;
    private Tween? notice;
    private bool holding;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public string GetCapital => ViewModel.Capital;

    [Inject]
    public void Constructor(IPopupFactory popupFactory, ChibiService chibiService) => (popups, chibis) = (popupFactory, chibiService);

    [Wired]
    public void DoOpenBuildView() => ViewModel.OpenBuildView();

    [Wired]
    public void DoOpenClassFacilityView() => ViewModel.OpenClassFacilityView();

    [Wired]
    public void DoOpenReportListView() => ViewModel.OpenReportListView();

    [Wired]
    public void DoOpenMilestoneView() => ViewModel.OpenMilestoneView();

    [Wired]
    public void DoOpenCampView()
    {
        if (ViewModel.IsCampAvailable)
            ViewModel.OpenCampView();
        else
            DoCampLocked();
    }

    [Wired]
    public void DoOpenArenaView()
    {
        if (ViewModel.IsArenaAvailable)
            ViewModel.OpenArenaView();
        else
            DoArenaLocked();
    }

    public void DoCampLocked() => Messenger!.Send(new WarningNotificationMessage(campLockedWarningKey));

    public void DoArenaLocked() => Messenger!.Send(new WarningNotificationMessage(arenaLockedWarningKey));

    [Wired]
    public void DoOpenRecommended()
    {
        if (ViewModel.RecommendedUpgrade is { } recommended)
            ViewModel.OpenBuildingView(new() { Name = recommended.Building.Name });
    }

    [Wired]
    public void DoRecommendedUpgrade() => ViewModel.UpgradeRecommended(OnRecommendedUpgrade);

    [Wired]
    public void OnRecommendedHoldStart()
    {
        ViewModel.StartBulkUpgrade();
        holding = true;
    }

    [Wired]
    public void OnRecommendedInterval()
    {
        if (!holding)
            return;
        ViewModel.UpgradeRecommendedBulk(OnRecommendedUpgrade);
    }

    [Wired]
    public void OnRecommendedHoldEnd()
    {
        if (!holding)
            return;
        holding = false;
        ViewModel.ExecuteBulkUpgrade(OnRecommendedUpgrade);
    }

    public void SetInvisibleLockRecommendededButton(bool locked) => ViewModel.InvisibleLockRecommendededButton = locked;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(OnBuildingBuilt, OnCampusLootAdded);
        InitializeCampusAsync(ViewModel.ShouldShowEarningsPopup).Forget();
    }

    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (userObjects is ["Arena", ..])
            ViewModel.OpenArenaView();
        else if (userObjects is ["CampusCamp", ..])
            ViewModel.OpenCampView();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        campusInitTokenSource.Cancel();
        CloseIsland();
    }

    /// <summary>Shows first what the campus has earned, then loads the island. If the server doesn't answer, the player can try again.</summary>
    private async Task InitializeCampusAsync(bool showEarnings)
    {
        var cancel = campusInitTokenSource.Token;
        var reading = ReadIslandAsync(cancel);
        var earnings = showEarnings ? await popups.ShowPopupOnTopAsync<CampusEarningsView>() : null;
        CampusResponse? response;
        while ((response = await ViewModel.AdvanceCampusTimeAsync(showErrors: false)) is null)
        {
            if (cancel.IsCancellationRequested)
                return;
            if (await popups.ShowConfirmationPopupOnTopForKeyAsync("UI/CampusUnreachable", "UI/CampusUnreachable"))
                continue;
            if (earnings is not null)
                await popups.CloseThisPopupAsync(earnings);
            Messenger!.Send(new GoBackMessage());
            return;
        }
        if (cancel.IsCancellationRequested)
            return;
        var island = OpenIslandAsync(response, reading, cancel);
        if (earnings is not null)
        {
            earnings.Initialize(response.Payout ?? new());
            await earnings.WaitForExitAsync();
        }
        await island;
        if (cancel.IsCancellationRequested)
            return;
        ViewModel.RankXpUpdater(cancel).Forget();
        HandleInitialCampusResponse(response, hasRead: earnings is not null);
    }

    private void OnRecommendedUpgrade()
    {
        if (ViewModel.UpgradeNotification is { } upgrade)
        {
            Controller?.PlayLevelUpEffectOnBuilding(upgrade.Name);
            if (!holding && !ViewModel.IsCampusTutorialRunning)
                Controller?.BringIntoView(upgrade.Name);
        }
        if (upgradeButton is not null)
            _ = Tween.Scale(upgradeButton, new(1.05f, 1.05f, 1), PressSeconds).Then(() => Tween.Scale(upgradeButton, Vector3.One, PressSeconds));
        if (levelUpNotificationBox is not null)
            ShowNotice(levelUpNotificationBox);
    }

    /// <summary>Lifts the notice from below the screen, and lets it drop a second after the last level.</summary>
    private void ShowNotice(RectTransform box)
    {
        notice?.Cancel();
        var (below, above) = (-box.Height, HeightOfNotice * SceneObject.Rect.Height);
        notice = Move(above, NoticeSeconds * (above - box.AnchoredPosition.Y) / (above - below)).Then(() =>
            notice = Tween.Delay(box.SceneObject, 1, () => notice = Move(below, NoticeSeconds)));

        Tween Move(float to, float seconds) => Tween.MoveAnchored(box, box.AnchoredPosition with { Y = to }, seconds);
    }

    private static void Rise(CanvasGroup shown)
    {
        var rect = shown.SceneObject.Rect;
        rect.AnchoredPosition -= new Vector2(0, WayOfLoot);
        Tween.MoveAnchored(rect, rect.AnchoredPosition + new Vector2(0, WayOfLoot), 1).Ease("OutExpo");
    }

    /// <summary>Shows what a student has found, one find at a time.</summary>
    private void OnCampusLootAdded(CampusLootViewModel loot, CancellationToken cancel)
    {
        if (cancel.IsCancellationRequested || IsExited)
            return;
        if (ViewModel.ActiveLoot is not null)
            lootQueue.Enqueue(loot);
        else
            ShowLootAsync(loot, cancel).Forget();
    }

    private async Task ShowLootAsync(CampusLootViewModel loot, CancellationToken cancel)
    {
        for (CampusLootViewModel? next = loot; next is not null; next = lootQueue.Count > 0 ? lootQueue.Dequeue() : null)
        {
            ViewModel.ActiveLoot = next;
            ShowLoot(next);
            if (ViewModel is { IsCurrentPopup: true, IsCampusTutorialRunning: false })
                chibis.PlayRandomVoiceForTimingAsync(next.Character, ChibiVoiceTiming.Outing, ViewModel, stopExistingVoices: true).Forget();
            if (lootTemplate is not null)
                Rise(lootTemplate);
            await FadeAsync(1);
            await Wait.Seconds(2);
            await FadeAsync(0);
            if (cancel.IsCancellationRequested || IsExited)
                return;
        }
        ViewModel.ActiveLoot = null;

        async Task FadeAsync(float to)
        {
            if (lootTemplate is not null && !IsExited)
                await Tween.Alpha(lootTemplate, to, 0.6f);
        }
    }
}

using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a number of points earns.</summary>
/// <param name="Description">The key of the text that describes the reward's state.</param>
public sealed record EventRewardRow(PackagePayout Payout, string Description, long CurrentPoints, long RequirementPts, bool IsClaimed)
{
    public bool IsUnlocked => CurrentPoints >= RequirementPts;
    public bool IsLocked => !IsUnlocked;
    public bool IsClaimable => IsUnlocked && !IsClaimed;

    /// <summary>The first that is still ahead.</summary>
    public bool IsNext { get; init; }
}

public sealed class EventRewardElement : ListElementT<EventRewardRow>;

/// <summary>Fades a station before the upper edge of the lake cuts it off.</summary>
public sealed class FadesAtTop : Component
{
    private const float Depth = 48;

    private ScrollViewBase? lake;
    private CanvasGroup group = null!;

    protected override void OnCreated() => group = GetComponent<CanvasGroup>()!;

    protected override void OnLateUpdate()
    {
        lake ??= SceneObject.GetComponentInParent<ScrollViewBase>();
        if (lake is null)
            return;
        var station = SceneObject.Rect;
        var room = lake.ViewBounds.YMax - lake.ContentBounds.YMin - station.AnchoredPosition.Y - station.Height;
        group.Alpha = Math.Clamp(room / Depth, 0, 1);
    }
}

[DefaultListElement(typeof(EventRewardElement))]
public sealed class EventRewardRowListContentProvider : ListContentProviderAsync<EventRewardRow>;

public sealed class EventRewardsView : UICanvasComponentView<EventRewardsViewModel>
{
    [Authored] private string UnlockedKey = "EventRewardReached";
    [Authored] private string LockedKey = "EventRewardLocked";
    [Authored] private string ClaimedKey = "EventRewardTaken";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(ActiveEventFamilyDetails details, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<EventRewardsView>(details).Forget();

    [Wired]
    public void ClaimAll() => ViewModel.ClaimAllAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(UnlockedKey, LockedKey, ClaimedKey);
}

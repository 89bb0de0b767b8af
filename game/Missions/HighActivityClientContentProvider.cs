/*
 * Lists the rewards for busy days by their index and controls the chest button beside them.
 * Whether the chest can be claimed comes from the service and is applied to the button at each
 * list change. The progress track is separate: it follows a bound value from OnCreated until
 * OnDestroyed.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The rewards for busy days, and the chest that opens the next one.</summary>
[DefaultListElement(typeof(HighActivityClientElement))]
public sealed class HighActivityClientContentProvider : MissionsClientContentProviderT<PackagePayout>
{
    [Authored] private MissionClientElementProgress? ActivityTrackProgressElement;
    [Authored] private PropertyBindingReference<float> ActivityTrackProgressNormalized = new();
    [Authored] private CanvasGroup? ChestButtonCanvasGroup;
    [Authored] private NotificationDot? ChestButtonNotificationDot;

    public string LoginItemGetKey => "UI/LoginItemGet";
    public string LoginItemGetTomorrowKey => "UI/LoginItemGetTmorrow";
    public bool CanClaimHighActivityNotificationBubble => MissionService.CanClaimHighActivity;

    /// <summary>
    /// The rewards are payouts without a key here; IsClaimed goes by the index alone.
    /// </summary>
    public override string? GetKey(int index) => null;
    public override bool IsClaimed(int index) => MissionService.IsClaimedHighActivity(index);

    [Wired]
    public void ClaimHighActivityChest() => GuardAsync(MissionService.ClaimHighActivityAsync()).Forget();

    protected override void OnCreated()
    {
        base.OnCreated();
        ActivityTrackProgressNormalized.Bind(this, ShowProgress);
    }

    protected override void OnDestroyed()
    {
        ActivityTrackProgressNormalized.Unbind(ShowProgress);
        base.OnDestroyed();
    }

    protected override void OnListChanged()
    {
        base.OnListChanged();
        var canClaim = MissionService.CanClaimHighActivity;
        // When nothing can be claimed the button stays visible at half opacity but takes no input.
        if (ChestButtonCanvasGroup != null)
            (ChestButtonCanvasGroup.Alpha, ChestButtonCanvasGroup.Interactable) = (canClaim ? 1 : 0.5f, canClaim);
        if (ChestButtonNotificationDot != null)
            ChestButtonNotificationDot.OverrideVisible = canClaim;
    }

    /// <summary>
    /// Called by the binding with the new value, which is passed on unchanged as the fill amount.
    /// </summary>
    private void ShowProgress(float value)
    {
        if (ActivityTrackProgressElement != null)
            ActivityTrackProgressElement.UpdateProgressTrackFillAmount(value);
    }
}

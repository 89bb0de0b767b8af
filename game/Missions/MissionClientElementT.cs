using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What every row in a list of missions offers.</summary>
public interface IMissionClientElement
{
    bool IsClaimed { get; }
    bool IsNextClaimable { get; }
    bool IsClaimable { get; }
    bool CanGoto { get; }
    void Claim();
    void Goto();
    void OnDisplayReward(PackagePayout? payout);
    void OnDisplayRewardClear();
    float ProgressNormalized { get; }
    bool CanDisplayReward { get; }
}

public interface IMissionClientProgressElement
{
    void UpdateProgressTrackFillAmount(float fill);
}

/// <summary>The progress bar of a row.</summary>
public sealed class MissionClientElementProgress : Component, IMissionClientProgressElement
{
    [Authored] private Image? ProgressTrack;

    public void UpdateProgressTrackFillAmount(float fill)
    {
        if (ProgressTrack != null)
            (ProgressTrack.Enabled, ProgressTrack.FillAmount) = (true, fill);
    }
}

/// <summary>A row in a list of missions. All its answers come from the mission service.</summary>
public abstract class MissionClientElementT<T> : ListElementT<T>, IMissionClientElement where T : class
{
    [Authored] private Button? claimButton;
    [Authored] private Button? gotoButton;

    private readonly LatestTask rewardLoad = new();
    private PackagePayout? reward;

    public virtual bool IsClaimed => false;
    public virtual bool IsNextClaimable => false;
    public virtual bool IsClaimable => false;
    public virtual bool CanGoto => false;
    public virtual bool CanDisplayReward => false;
    public virtual long Progress => 0;
    public virtual long Goal => 0;
    public virtual bool ReachedGoal => Progress >= Goal;
    public virtual float ProgressNormalized => Goal == 0 ? 0 : (float)Progress / Goal;

    /// <summary>Whether the mission is still to be done.</summary>
    public bool IsOpen => !IsClaimable && !IsClaimed;

    /// <summary>The address of the screen where the mission is done.</summary>
    protected virtual string? Place => null;

    /// <summary>Whether the player can't open that screen yet.</summary>
    public bool IsPlaceClosed => MissionService?.IsPlaceClosed(Place) == true;

    /// <summary>The key of the mission's text.</summary>
    public virtual string DescriptionKey => "";

    /// <summary>The mission's reward; null while it loads.</summary>
    public PackagePayout? Reward
    {
        get => reward;
        private set
        {
            if (SetProperty(ref reward, value))
            {
                OnPropertyChanged(nameof(RewardItem));
                OnPropertyChanged(nameof(MoreRewards));
            }
        }
    }

    /// <summary>The first thing of the reward, for rows with room for only one.</summary>
    public PackageItemData? RewardItem => RewardItems.FirstOrDefault();

    /// <summary>How many more things the reward contains.</summary>
    public int MoreRewards => Math.Max(0, RewardItems.Count - 1);

    private List<PackageItemData> RewardItems =>
        MissionsContentProvider is { } list && Reward is { } payout ? PackageItemDataContentProvider.ProcessPackagePayout(payout, list.Models) : [];

    protected MissionsClientContentProviderT<T>? MissionsContentProvider => ContentProvider as MissionsClientContentProviderT<T>;
    protected MissionService? MissionService => MissionsContentProvider?.MissionService;
    protected Button? ClaimButton => claimButton;

    [Wired]
    public abstract void Claim();

    [Wired]
    public abstract void Goto();

    /// <summary>Shows everything that the mission brings.</summary>
    [Wired]
    public virtual void DisplayRewardPreview()
    {
        if (MissionsContentProvider is { } list)
            RewardsCheckView.Show(list.PopupFactory, Reward, IsClaimed ? "ActivityPointTaken" : "ConsecutivePurchaseRewardPreview", [Goal]);
    }

    public virtual void OnDisplayReward(PackagePayout? payout) => Reward = payout;

    public virtual void OnDisplayRewardClear() => Reward = null;

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (CanDisplayReward)
            LoadRewardAsync().Forget();
        UpdateClaimButton();
        UpdateGotoButton();
        OnPropertyChanged(nameof(IsClaimed));
        OnPropertyChanged(nameof(IsNextClaimable));
        OnPropertyChanged(nameof(IsClaimable));
        OnPropertyChanged(nameof(IsOpen));
        OnPropertyChanged(nameof(CanGoto));
        OnPropertyChanged(nameof(IsPlaceClosed));
        OnPropertyChanged(nameof(Progress));
        OnPropertyChanged(nameof(Goal));
        OnPropertyChanged(nameof(ProgressNormalized));
        OnPropertyChanged(nameof(ReachedGoal));
        OnPropertyChanged(nameof(DescriptionKey));
    }

    protected virtual void UpdateClaimButton() => Show(claimButton, IsClaimable, IsClaimable);

    protected virtual void UpdateGotoButton() => Show(gotoButton, IsOpen && CanGoto, true);

    protected static void Show(Button? button, bool isShown, bool isInteractable)
    {
        if (button == null)
            return;
        button.SceneObject.SetActive(isShown);
        button.Interactable = isInteractable;
    }

    private async Task LoadRewardAsync()
    {
        var cancel = rewardLoad.Begin(DestroyToken);
        OnDisplayRewardClear();
        try
        {
            var payout = await (MissionsContentProvider?.GetRewardAsync(Index) ?? Task.FromResult<PackagePayout?>(null));
            if (!cancel.IsCancellationRequested)
                OnDisplayReward(payout);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Log.Exception(e, $"The reward of {Name}");
        }
    }
}

using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The reward for one busy day.</summary>
public sealed class HighActivityClientElement : MissionClientElementT<PackagePayout>
{
    public int Day => Row;
    public override bool IsClaimed => MissionService?.IsClaimedHighActivity(Index) ?? false;
    public override bool IsNextClaimable => MissionService?.IsNextClaimableHighActivity(Index) ?? false;

    /// <summary>Whether the reward can be claimed now.</summary>
    public bool IsToday =>
        MissionService?.MissionsClient is { } known && Index == known.HighActivityClaimIndex && known.HighActivityClaimIndex < known.HighActivityProgress;

    /// <summary>Whether the next busy day brings this reward.</summary>
    public bool IsTomorrow => MissionService?.MissionsClient is { } known && !IsToday && known.HighActivityClaimIndex >= known.HighActivityProgress
        && Index == known.HighActivityProgress;

    /// <summary>The text for the next reward: until today counts as busy, it can still be earned today.</summary>
    public string NextKey =>
        MissionService is { } missions && missions.MissionPointsToday < MissionService.HighActivityGoal ? "LoginItemGet" : "LoginItemGetTmorrow";

    /// <summary>Whether it is neither today's nor tomorrow's reward; such rewards show their number.</summary>
    public bool IsAnotherDay => !IsToday && !IsTomorrow;

    public override void OnUpdated()
    {
        base.OnUpdated();
        OnPropertyChanged(nameof(Day));
        OnPropertyChanged(nameof(IsAnotherDay));
        OnPropertyChanged(nameof(IsToday));
        OnPropertyChanged(nameof(IsTomorrow));
        OnPropertyChanged(nameof(NextKey));
    }

    [Wired]
    public override void Claim() { }

    [Wired]
    public override void Goto() { }

    /// <summary>Claims the reward, or explains why it can't be claimed.</summary>
    [Wired]
    public void ShowInfoOrClaim() => ShowInfoOrClaimAsync().Forget();

    private async Task ShowInfoOrClaimAsync()
    {
        if (IsNextClaimable && MissionService is { CanClaimHighActivity: true } missions)
        {
            try
            {
                await missions.ClaimHighActivityAsync();
            }
            catch (InvalidOperationException)
            {
                // The player has seen the error; the list may be out of date.
                missions.ForceMissionsCacheInvalidation();
            }
        }
        else if (GetComponentInChildren<PackageItemDataContentProvider>() is { List: [var first, ..] } rewards)
        {
            rewards.ShowInfo(first);
        }
    }
}

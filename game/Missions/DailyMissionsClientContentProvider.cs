/*
 * Supplies the daily missions to their list and keeps the chests on the points bar in step with
 * the service. Changes of the bound points list rebuild the markers in
 * OnActivityPointsListChanged; changes of the mission list only move the bar. Marker number i
 * stands for entry i of ActivityPointsWithHighActivity, and both marker handlers rely on that.
 * Claims for rows, for the whole list and for chests all run through GuardAsync.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The missions of the day, with the bar of the points they bring. Used for both lists of the day.</summary>
[DefaultListElement(typeof(DailyMissionClientElement))]
public sealed class DailyMissionsClientContentProvider : MissionsClientContentProviderT<DailyMissionClient>
{
    /// <summary>
    /// Marks the extra chest: the handlers compare a chest's Name with it to tell that chest from
    /// the ordinary ones.
    /// </summary>
    private const string HighActivity = nameof(HighActivity);
    private const int MostMarkersRemoved = 10;

    /// <summary>
    /// Chooses which of the two daily lists CanClaimAll and ClaimAllAsync work on.
    /// </summary>
    [Authored] private bool IAP;
    [Authored] private PropertyBindingReference<List<DailyMissionClient>> DailyMissionActivityPoints = new();
    [Authored] private ProgressBarWithMarkers? ActivityPointProgress;
    [Authored] private WiredEvent OnHighActivityChestClicked = new();
    [Inject] private IPopupFactory popupFactory = null!;

    /// <summary>The chests along the bar, including the one for busy days.</summary>
    public List<DailyMissionClient> ActivityPointsWithHighActivity { get; private set; } = [];

    protected override bool CanClaimAll => IAP ? MissionService.CanClaimAllDailyIAP : MissionService.CanClaimAllDaily;

    private bool ShowHighActivityInProgressTrack =>
        !string.IsNullOrEmpty(MissionService.MissionsClient?.ActiveHighActivity) && MissionService.HasActiveHighActivity;

    public override string? GetKey(int index) => ItemAt(index)?.Name;
    public override bool IsClaimed(int index) => MissionService.IsClaimed(ItemAt(index));
    public override bool IsClaimable(int index) => MissionService.IsClaimable(ItemAt(index));
    public override float GetProgressNormalized(int index) => MissionService.ProgressNormalized(ItemAt(index));

    public override async Task<PackagePayout?> GetRewardAsync(int index) =>
        ItemAt(index) is { } mission ? await MissionService.GetRewardPackageAsync(mission) : null;

    /// <summary>
    /// The claim is passed as a delegate, so ClaimOneAsync decides when it starts. An index without
    /// a mission gives a finished task.
    /// </summary>
    public Task ClaimAsync(int index) =>
        ItemAt(index) is { } mission ? GuardAsync(ClaimOneAsync(index, () => MissionService.ClaimDailyAsync(mission))) : Task.CompletedTask;

    /// <summary>
    /// The predicate accepts every row, so none is left out of the folding.
    /// </summary>
    [Wired]
    public override void ClaimAll() => GuardAsync(FoldAndClaimAsync(static _ => true, ClaimAllAsync)).Forget();

    protected override void OnCreated()
    {
        base.OnCreated();
        if (ActivityPointProgress != null)
        {
            ActivityPointProgress.OnMarkerClicked.AddListener(OnActivityPointTrackChestClicked);
            ActivityPointProgress.OnProgressChanged.AddListener(OnActivityPointMarkerChanged);
        }
        DailyMissionActivityPoints.Bind(this, OnActivityPointsListChanged);
    }

    protected override void OnDestroyed()
    {
        DailyMissionActivityPoints.Unbind(OnActivityPointsListChanged);
        base.OnDestroyed();
    }

    /// <summary>
    /// Points can change along with the missions while the chests stay the same, so the bar is
    /// updated here too.
    /// </summary>
    protected override void OnListChanged()
    {
        base.OnListChanged();
        UpdateActivityPointProgressVisuals();
    }

    private async Task ClaimAllAsync()
    {
        await (IAP ? MissionService.ClaimAllDailyIAPMissionsAsync() : MissionService.ClaimAllDailyMissionsAsync());
        ResetAllProgressFillAnimationUnlessClaimed();
    }

    private void OnActivityPointsListChanged(List<DailyMissionClient>? points)
    {
        // Works on a copy, so that inserting the extra chest doesn't alter the bound list. Null
        // becomes an empty list.
        ActivityPointsWithHighActivity = [.. points ?? []];
        if (ShowHighActivityInProgressTrack)
        {
            // Expects goals in ascending order. With 20, 40, 60 and an extra goal of 50 the place
            // is 2; with an extra goal of 80 nothing is greater, so it goes to the end. After an
            // equal goal it comes second.
            var place = ActivityPointsWithHighActivity.FindIndex(static x => x.Goal > MissionService.HighActivityGoal);
            ActivityPointsWithHighActivity.Insert(place < 0 ? ActivityPointsWithHighActivity.Count : place,
                new() { Name = HighActivity, Goal = (int)MissionService.HighActivityGoal });
        }
        if (ActivityPointProgress is not { } track)
            return;
        // The counter ends the loop after ten removals, even if the number of markers doesn't
        // fall.
        for (var removed = 0; track.Markers.Count > ActivityPointsWithHighActivity.Count && removed < MostMarkersRemoved; removed++)
            track.RemoveMarker();
        while (track.Markers.Count < ActivityPointsWithHighActivity.Count)
            track.AddMarker();
        // Needs at least as many markers as chests, which the loop before guarantees by adding the
        // missing ones.
        for (var i = 0; i < ActivityPointsWithHighActivity.Count; i++)
        {
            (track.Markers[i].Value, track.Markers[i].SceneObject.Name) = (ActivityPointsWithHighActivity[i].Goal, ActivityPointsWithHighActivity[i].Name);
        }
        // Anchors depend on the markers' values, so this follows the loop that sets them.
        track.SetMarkerAnchorsAlongTrack();
        track.Refresh();
        UpdateActivityPointProgressVisuals();
    }

    private void UpdateActivityPointProgressVisuals()
    {
        if (ActivityPointProgress != null)
            ActivityPointProgress.SetProgress((int)MissionService.MissionPointsToday);
    }

    /// <summary>
    /// Runs for a single marker, both from OnProgressChanged and after a chest has been claimed. An
    /// index without a chest is ignored.
    /// </summary>
    private void OnActivityPointMarkerChanged(ProgressBarMarker marker)
    {
        if (ActivityPointsWithHighActivity.ElementAtOrDefault(marker.Index) is not { } chest)
            return;
        var isHighActivity = chest.Name == HighActivity;
        var isClaimed = isHighActivity ? MissionService.IsHighActivityClaimed : MissionService.IsClaimed(chest);
        // Reaching the goal is enough: with a goal of 40, progress 39 is InProgress, and 40 is
        // Claimed or Claimable.
        marker.ProgressBarMarkerState = ActivityPointProgress!.Progress < chest.Goal
            ? ProgressBarMarkerState.InProgress
            : isClaimed ? ProgressBarMarkerState.Claimed : ProgressBarMarkerState.Claimable;
        if (marker.Graphic is Icon icon)
            icon.IconName = marker.ProgressBarMarkerState == ProgressBarMarkerState.Claimed ? "check" : isHighActivity ? "moon" : "gift";
        // For the extra chest the service decides about the dot, so it can differ from the
        // marker's state.
        if (marker.NotificationDot is { } dot)
            dot.OverrideVisible = isHighActivity ? MissionService.CanClaimHighActivity : marker.ProgressBarMarkerState == ProgressBarMarkerState.Claimable;
    }

    /// <summary>
    /// The order matters: the extra chest is handed to the event before progress is looked at, and
    /// a claim is tried only when the goal is reached and the chest not yet taken.
    /// </summary>
    private void OnActivityPointTrackChestClicked(int index)
    {
        if (ActivityPointsWithHighActivity.ElementAtOrDefault(index) is not { } chest)
            return;
        if (chest.Name == HighActivity)
            OnHighActivityChestClicked.Invoke();
        else if (ActivityPointProgress!.Progress < chest.Goal)
            ShowContentAsync(chest, "ActivityPointWaits").Forget();
        else if (MissionService.IsClaimed(chest))
            ShowContentAsync(chest, "ActivityPointTaken").Forget();
        else
            GuardAsync(ClaimAndUpdateVisualsAsync(chest)).Forget();
    }

    private async Task ShowContentAsync(DailyMissionClient chest, string remark) =>
        RewardsCheckView.Show(popupFactory, await MissionService.GetRewardPackageAsync(chest), remark, [chest.Goal]);

    private async Task ClaimAndUpdateVisualsAsync(DailyMissionClient chest)
    {
        // ClaimDailyAsync reports failure as false, which is only logged; on success all markers
        // are evaluated again, so the chest's icon and dot change without a new list.
        if (await MissionService.ClaimDailyAsync(chest))
            ActivityPointProgress?.Markers.ForEach(OnActivityPointMarkerChanged);
        else
            Logger?.LogError(nameof(DailyMissionsClientContentProvider), "Failed to claim reward for " + chest.Name);
    }
}

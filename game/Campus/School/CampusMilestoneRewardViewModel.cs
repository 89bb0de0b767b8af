/*
 * Loads the next building level rewards and claims those that are reached. InitializeAsync picks
 * the chibis and starts the first load, and ClaimReward starts another once the server has
 * answered. The task property carries the load itself, with null for failure, while the list holds
 * the last successful result and decides CanClaim.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class CampusMilestoneRewardViewModel(
    NetworkService networkService, IPopupFactory popupFactory, ChibiService chibiService, CampusService campusService,
    PackageService packageService) : VisualViewModelBase
{
    private const int MILESTONE_CHIBI_COUNT = 3;

    /// <summary>
    /// Makes further presses do nothing while a claim is under way.
    /// </summary>
    private bool isClaiming;

    [ObservableProperty] private Task<List<CampusMilestoneViewModel>?>? milestoneRewardsTask;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanClaim))] private List<CampusMilestoneViewModel> milestoneRewards = [];
    [ObservableProperty] private List<string> chibis = [];

    public bool CanClaim => MilestoneRewards.Exists(static x => x.Completed);

    public Task<List<CampusMilestoneViewModel>?> InitializeAsync()
    {
        var teachers = campusService.GetCharactersInClassrooms().Keys.ToArray();
        Host.Current.Random.Shuffle(teachers);
        // Teachers come first, in shuffled order, and random chibis fill the places left. Twice
        // the number is asked for because Distinct may drop some that are already among the
        // teachers.
        Chibis = [.. teachers.Concat(chibiService.GetRandomChibis(2 * MILESTONE_CHIBI_COUNT)).Distinct().Take(MILESTONE_CHIBI_COUNT)];
        return UpdateRewards();
    }

    /// <returns>Nothing when the goals can't be had. Only an empty list says that all are reached.</returns>
    public async Task<List<CampusMilestoneViewModel>?> UpdateRewards()
    {
        var (next, level) = (campusService.NextCampusMilestonePayouts(), campusService.TotalBuildingLevel());
        // With no goals left the server isn't asked, and the result is an empty list rather than
        // null.
        var packages = next.Count == 0 ? [] : await packageService.GetPackagesDictAsync(next.ConvertAll(static x => x.Package));
        // MilestoneRewards keeps its earlier content here, and so does CanClaim.
        if (packages is null)
            return null;
        // Goals without a package are left out. The level is capped at the goal, so level 50 for a
        // goal of 40 shows 40 of 40.
        return MilestoneRewards = [.. next.Where(x => packages.ContainsKey(x.Package))
            .Select(x => new CampusMilestoneViewModel(packages[x.Package], Math.Min(level, x.Level), x.Level))];
    }

    public async Task ClaimReward()
    {
        if (isClaiming)
            return;
        isClaiming = true;
        try
        {
            var response = await networkService.Do(new CampusRequest { ClaimBuildingLevelPayout = true }).FetchGoodAsync<CampusResponse>();
            // If only the answer was lost, the reward has been collected.
            if (response is null && await networkService.Do(new CampusRequest { AdvanceTime = true }).AskQuietly().FetchGoodAsync<CampusResponse>() is null)
                return;
            // After a lost answer there is nothing to show, but the list is still loaded again
            // below.
            if (response is not null)
                RewardsLootView.Show(popupFactory, response.ClaimedBuildingLevelPayout);
            MilestoneRewardsTask = UpdateRewards();
        }
        finally
        {
            // Also runs after the early return and after an exception, so that the player can try
            // again.
            isClaiming = false;
        }
    }
}

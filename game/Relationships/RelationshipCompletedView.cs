/*
 * Presents a completed relationship with the resulting bonus, has one of its characters speak, and
 * opens the rewards on exit. Show passes the answer and the relationship as user objects,
 * OnViewInitialize unpacks them for the view model, and the payout waits there until OnViewExit
 * reads it.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RelationshipCompletedViewModel(PlayerProfile player, ChibiService chibiService) : VisualViewModelBase
{
    [ObservableProperty] private RelationshipDetails? details;
    [ObservableProperty] private PackagePayout? payout;
    [ObservableProperty] private RelationshipsBonus bonus = new();

    public void InitializeFromPlayerData(RelationshipsResponse? response, RelationshipDetails completed)
    {
        Details = completed;
        // Without an answer the bonus stays empty and Payout null, so no rewards open on exit.
        if (response is null)
            return;
        (Bonus, Payout) = (new(response.Buffs, player.Rank), response.Payout);
        // Drops items that aren't characters and characters without a voice name, which is why the
        // name can be taken as non-null below.
        Monster[] people = [.. completed.Items.Select(static x => x.Model).OfType<Monster>().Where(static x => x.SystemVoiceName is not null)];
        // Indexing an empty array would throw.
        if (people.Length > 0)
        {
            var speaker = people[Host.Current.Random.Next(people.Length)];
            chibiService.PlayRandomVoiceForTimingAsync(speaker.SystemVoiceName!, ChibiVoiceTiming.RerationBuffGained, this, stopExistingVoices: true).Forget();
        }
    }
}

/// <summary>Celebrates a completed relationship. Its reward is shown when the popup closes.</summary>
/// <remarks>User objects: the server's answer, and the relationship.</remarks>
public sealed class RelationshipCompletedView : UICanvasComponentView<RelationshipCompletedViewModel>
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(RelationshipsResponse? response, RelationshipDetails relationship, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<RelationshipCompletedView>(response, relationship).Forget();

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    /// <summary>
    /// The order must match Show. The answer may be null, but the relationship is required.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.InitializeFromPlayerData(userObjects![0] as RelationshipsResponse, (RelationshipDetails)userObjects[1]!);

    protected override void OnViewExit()
    {
        base.OnViewExit();
        if (ViewModel.Payout is { } payout)
            RewardsLootView.Show(popupFactory, payout);
    }
}

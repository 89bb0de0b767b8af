/*
 * Lets the player draw a first invitation again or keep it. Initialize shows the first response,
 * DoReroll fetches and shows another, and DoConfirm closes the popup and calls the callback given
 * to Initialize. Responses pass through ShowRoll, which adds up their payouts and hands the guests
 * to the base class.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

public sealed partial class SummonResultsTutorialViewModel(
    IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, INetworkService networkService, INLInventoryProvider inventory)
    : SummonResultsViewModel(catalogue, popupFactory, inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanInteract))] private bool isDoingRequest;

    private Action? onTutorialFinished;

    public bool CanInteract => !IsDoingRequest;
    public string ChoosenCharacter { get; private set; } = "";

    /// <summary>The text for guests who came twice in the first invitation.</summary>
    public override string AlreadyHereKey => "FirstSummonAlreadyHere";

    /// <summary>
    /// The pattern always matches and only names the payout. Characters come before postcards,
    /// however the payouts were ordered.
    /// </summary>
    public static List<string> GuestsOf(RerollableSummonResponse? response) => PayoutOf(response) is var all ? [.. all.Mobs ?? [], .. all.PostCards ?? []] : [];

    public void Initialize(string character, RerollableSummonResponse? response, Action? finished)
    {
        (ChoosenCharacter, onTutorialFinished) = (character, finished);
        ShowRoll(response);
    }

    [RelayCommand]
    private async Task DoReroll()
    {
        // The generated command holds back only its own second run; the shared flag also keeps a
        // reroll and a confirmation apart.
        if (IsDoingRequest)
            return;
        IsDoingRequest = true;
        try
        {
            // Clears the old guests while the request runs. If the answer is null, the list stays
            // empty.
            ShowRoll(null);
            ShowRoll(await networkService.Do(new RerollableSummonRequest()).FetchAsync<RerollableSummonResponse>());
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    /// <summary>Keeps the guests. The server has saved the last invitation, so nothing is sent.</summary>
    [RelayCommand]
    private async Task DoConfirm()
    {
        if (IsDoingRequest)
            return;
        // Not reset afterwards, so both commands stay locked while the popup closes.
        IsDoingRequest = true;
        // The letter below closes at the same time, and mustn't be seen once more.
        PopupFactory.FindTopPopup<SummonTutorialView>()?.RootCanvasGroup?.Alpha = 0;
        var closing = PopupFactory.ClosePopupOnTopAsync();
        onTutorialFinished?.Invoke();
        await closing;
    }

    private void ShowRoll(RerollableSummonResponse? response)
    {
        PackagePayout = PayoutOf(response);
        ShowGuests(GuestsOf(response));
    }

    /// <summary>
    /// A null response or roll gives an empty payout, not null, which is what lets ShowRoll(null)
    /// clear the screen.
    /// </summary>
    private static PackagePayout PayoutOf(RerollableSummonResponse? response)
    {
        var all = new PackagePayout();
        foreach (var payout in response?.Roll ?? [])
            all.AddPayout(payout);
        return all;
    }
}

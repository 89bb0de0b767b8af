/*
 * Runs a fountain whose steps each cost stones and give a package. Initialize takes the fountain
 * from SpecialsService, subscribes to changes and starts loading the rewards; the displayed values
 * are computed on demand from the fountain, those rewards and the player's stones.
 * DoFountainClaimAsync pays for one step, raises CurrentStep in place and then shows the payout. A
 * change inside the Fountain object passes no setter, so TellSteps and TellStones announce the
 * computed values by hand.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class FountainShopViewModel(
    NetworkService networkService, IPopupFactory popupFactory, OwnedThings owned, SpecialsService specialsService, PackageService packages)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    private const string NotEnoughStones = "FountainNotEnoughStones";

    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(CurrentCost), nameof(HasStepsRemaining), nameof(ThrowKey), nameof(HeldStones),
        nameof(MissingStones), nameof(CanDoFountain), nameof(ShowHint), nameof(Steps))]
    private Fountain? fountain;
    [ObservableProperty] private bool isDoingRequest;
    /// <summary>
    /// Arrives after the fountain, so the rows are built first without rewards and again once this
    /// is assigned.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Steps))] private Dictionary<string, PackagePayout> rewards = [];
    private SpecialViewModel? specialViewModel;

    /// <summary>
    /// CurrentStep counts the finished steps and is also the index of the next: with three costs, 0
    /// to 2 leave something to pay and 3 means full.
    /// </summary>
    public bool HasStepsRemaining => Fountain is { } it && it.CurrentStep < it.InvestmentSteps.Count;
    public string ThrowKey => HasStepsRemaining ? "FountainThrow" : "FountainFull";
    /// <summary>
    /// Gives 0 for a full or absent fountain, which makes MissingStones 0 as well. ShowHint and
    /// CanDoFountain therefore test HasStepsRemaining themselves.
    /// </summary>
    public int CurrentCost => HasStepsRemaining ? Fountain!.InvestmentSteps[Fountain.CurrentStep] : 0;
    public long HeldStones => owned.TotalStones;

    /// <summary>Stones that the player still needs for the next step.</summary>
    public long MissingStones => Math.Max(0, CurrentCost - HeldStones);
    /// <summary>
    /// With a cost of 50 and 30 stones held, 20 are missing and this is false; from 50 held it is
    /// true.
    /// </summary>
    public bool ShowHint => HasStepsRemaining && MissingStones == 0;
    public bool CanDoFountain => HasStepsRemaining && HeldStones >= CurrentCost;

    /// <summary>All steps with their rewards.</summary>
    public List<FountainStepRow> Steps => [.. (Fountain?.InvestmentSteps ?? []).Select(
        (cost, i) => new FountainStepRow(cost, i < Fountain!.CurrentStep, i == Fountain.CurrentStep, Rewards.GetValueOrDefault(RewardOf(Fountain, i))))];

    public void Initialize(string name, SpecialViewModel? screen)
    {
        (Fountain, specialViewModel) = (specialsService.GetFountain(name), screen);
        viewMessenger.Register(this);
        // Paired with the removal in OnExited, without which the service would go on holding and
        // calling this view model.
        specialsService.OnSpecialsUpdated += TellSteps;
        LoadRewardsAsync().Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        specialsService.OnSpecialsUpdated -= TellSteps;
    }

    public async Task DoFountainClaimAsync()
    {
        // Past this test a fountain with an open step exists, so the next one can only stop the
        // claim for want of stones.
        if (IsDoingRequest || !HasStepsRemaining)
            return;
        if (Fountain is not { } paid || !CanDoFountain)
        {
            if (await popupFactory.ShowConfirmationPopupOnTopAsync(
                $"{NotEnoughStones}Title", MissingStones > 0 ? "FountainMissing" : $"{NotEnoughStones}Message", $"{NotEnoughStones}Confirm",
                $"{NotEnoughStones}Cancel", args: [MissingStones]))
            {
                FindItemView.Show(Constants.FSTONES, 1, popupFactory);
            }
            return;
        }

        FountainResponse? response;
        // Read before the request, because CurrentStep may move while it runs. After paying at
        // step 2 the result is at least 3, and it stays 3 if it was raised to 3 in the meantime.
        var step = paid.CurrentStep;
        IsDoingRequest = true;
        try
        {
            response = await networkService.Do(new FountainRequest { Fountain = paid.Name }).FetchGoodAsync<FountainResponse>();
        }
        finally
        {
            // Also runs when the request throws; otherwise the page would refuse further claims.
            IsDoingRequest = false;
        }
        if (response is null)
            return;

        // A list that came meanwhile may count it already.
        paid.CurrentStep = Math.Max(paid.CurrentStep, step + 1);
        TellSteps();
        // True when the stones do not reach for the next step and also when the fountain is full.
        if (!CanDoFountain)
        {
            specialsService.RemoveNotification(paid.Name);
            specialViewModel?.RefreshSpecialsList();
        }
        // The server's next list no longer contains the finished fountain.
        if (!HasStepsRemaining)
            specialsService.RemoveSpecialFromListByName(paid.Name);
        // Comes last, so that the page and the list of specials are already up to date while the
        // loot is open.
        await RewardsLootView.ShowAsync(popupFactory, response.Payout);
    }

    public void Receive(OwnedChangedMessage message) => TellStones();

    /// <summary>The name of a step's package.</summary>
    private static string RewardOf(Fountain fountain, int step) => $"{fountain.Name}{step + 1}";

    private async Task LoadRewardsAsync()
    {
        // Steps count from 0 but package names from 1: a fountain named X with three steps asks
        // for X1, X2 and X3. A null answer becomes an empty dictionary, so the rows keep their
        // costs and only lack rewards.
        if (Fountain is { } shown)
            Rewards = await packages.GetPackagesDictAsync([.. shown.InvestmentSteps.Select((_, i) => RewardOf(shown, i))], ResponseHandling.None) ?? [];
    }

    private void TellSteps()
    {
        OnPropertyChanged(nameof(Fountain));
        OnPropertyChanged(nameof(CurrentCost));
        OnPropertyChanged(nameof(HasStepsRemaining));
        OnPropertyChanged(nameof(ThrowKey));
        OnPropertyChanged(nameof(Steps));
        TellStones();
    }

    /// <summary>
    /// These are the values that depend on the stones held; costs and rows do not, so a change of
    /// stones needs no more than this.
    /// </summary>
    private void TellStones()
    {
        OnPropertyChanged(nameof(HeldStones));
        OnPropertyChanged(nameof(MissingStones));
        OnPropertyChanged(nameof(ShowHint));
        OnPropertyChanged(nameof(CanDoFountain));
    }
}

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SummonTutorialViewModel(
    INetworkService networkService, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, PlayerProfile player, HomeChoice homeChoice, JsonInvalidationService content)
    : VisualViewModelBase
{
    private const string Guide = "CharWesAcademy";

    /// <summary>The character on the home screen.</summary>
    [ObservableProperty] private string choosenCharacter = "";

    /// <summary>The character who advertises the first invitation.</summary>
    [ObservableProperty] private MonsterInstanceDetails? details;
    [ObservableProperty] private MonsterInstanceDetails? srDetails;
    [ObservableProperty] private bool isDoingRequest;

    public Action? OnTutorialFinished { get; set; }

    /// <summary>Chooses a character that the player hasn't met: neither the one at home nor the one who brought the paper.</summary>
    public static string? PickRandomCharacter(PlayerProfile player, HomeChoice homeChoice, IReadOnlyList<IntroCharacter>? choices) =>
        IntroGuest.Pick(player.Uid ?? "", homeChoice.LayeredModel, choices?.Where(static x => x.Name != Guide).ToList());

    public void Initialize()
    {
        ChoosenCharacter = homeChoice.FavoriteMobNameShort ?? "";
        if (PickRandomCharacter(player, homeChoice, content.ClientConfig.IntroSummonChoices) is { } name)
            Details = SrDetails = MonsterInstanceDetails.Get(MonsterInstance.GetMaxedMonsterInstance(name, catalogue), catalogue, 0);
    }

    /// <summary>Leads straight to all guests.</summary>
    [RelayCommand]
    private async Task DoSummon()
    {
        if (IsDoingRequest)
            return;
        IsDoingRequest = true;
        try
        {
            var response = await networkService.Do(new RerollableSummonRequest()).FetchAsync<RerollableSummonResponse>();
            if (response is { ExpectedErrorKey: APIExceptionConstants.ALREADY_CLAIMED })
                TutorialFinished();
            else if (response is { IsErroredOrMaintenance: false })
                SummonResultsTutorialView.Show(popupFactory, ChoosenCharacter, response, TutorialFinished);
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    private void TutorialFinished()
    {
        OnTutorialFinished?.Invoke();
        popupFactory.ClosePopupOnTopAsync().Forget();
    }
}

/// <summary>A new player's first invitation, which can be repeated as often as the player likes.</summary>
public sealed class SummonTutorialView : UICanvasComponentView<SummonTutorialViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <param name="popupFactory">Opens the screen.</param>
    /// <param name="chosenCharacter">The character on the home screen.</param>
    /// <param name="finished">Called when the player keeps the guests.</param>
    public static void Show(IPopupFactory popupFactory, string chosenCharacter, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter, finished).Forget();

    public static Task<SummonTutorialView?> ShowAsync(IPopupFactory popupFactory, string chosenCharacter) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter);

    /// <summary>There is no way back, since this invitation comes only once.</summary>
    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.OnTutorialFinished = GetUserObjectOrDefault<Action>(userObjects, 1);
        ViewModel.Initialize();
    }
}

public sealed partial class SummonResultsTutorialViewModel(IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, INetworkService networkService, INLInventoryProvider inventory)
    : SummonResultsViewModel(catalogue, popupFactory, inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanInteract))] private bool isDoingRequest;

    private Action? onTutorialFinished;

    public bool CanInteract => !IsDoingRequest;
    public string ChoosenCharacter { get; private set; } = "";

    /// <summary>The text for guests who came twice in the first invitation.</summary>
    public override string AlreadyHereKey => "FirstSummonAlreadyHere";

    public static List<string> GuestsOf(RerollableSummonResponse? response) => PayoutOf(response) is var all ? [.. all.Mobs ?? [], .. all.PostCards ?? []] : [];

    public void Initialize(string character, RerollableSummonResponse? response, Action? finished)
    {
        (ChoosenCharacter, onTutorialFinished) = (character, finished);
        ShowRoll(response);
    }

    [RelayCommand]
    private async Task DoReroll()
    {
        if (IsDoingRequest)
            return;
        IsDoingRequest = true;
        try
        {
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

    private static PackagePayout PayoutOf(RerollableSummonResponse? response)
    {
        var all = new PackagePayout();
        foreach (var payout in response?.Roll ?? [])
            all.AddPayout(payout);
        return all;
    }
}

/// <summary>Shows the guests of the first invitation, and offers to repeat it.</summary>
/// <remarks>User objects: the character on the home screen, the server's answer, and a callback for when the player keeps the guests.</remarks>
public sealed class SummonResultsTutorialView : UICanvasComponentView<SummonResultsTutorialViewModel>, IOnlyWay
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>There is no way back; the player has to keep the guests or repeat the invitation.</summary>
    public override bool PreventGlobalBackInput() => true;

    public static void Show(IPopupFactory popupFactory, string chosenCharacter, RerollableSummonResponse response, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonResultsTutorialView>(chosenCharacter, response, finished).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserStringOrDefault(userObjects, 0, "CharGarHouse")!,
        GetUserObjectOrDefault<RerollableSummonResponse>(userObjects, 1),
        GetUserObjectOrDefault<Action>(userObjects, 2));
}

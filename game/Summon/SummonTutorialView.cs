using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SummonTutorialViewModel(
    INetworkService networkService, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, IAudioManager audioManager, INLInventoryProvider inventory,
    PlayerProfile player, HomeChoice homeChoice, JsonInvalidationService content)
    : GuestShowViewModel(catalogue, popupFactory, audioManager, inventory)
{
    private const string Guide = "CharWesAcademy";

    /// <summary>Who waits at home.</summary>
    [ObservableProperty] private string choosenCharacter = "";

    /// <summary>Who invites to the invitation.</summary>
    [ObservableProperty] private MonsterInstanceDetails? details;
    [ObservableProperty] private MonsterInstanceDetails? srDetails;

    public Action? OnTutorialFinished { get; set; }

    /// <summary>Nobody whom the player knows already: neither the companion nor the one who has brought the paper.</summary>
    public static string? PickRandomCharacter(PlayerProfile player, HomeChoice homeChoice, IReadOnlyList<IntroCharacter>? choices) =>
        IntroGuest.Pick(player.Uid ?? "", homeChoice.LayeredModel, choices?.Where(static x => x.Name != Guide).ToList());

    public override void Initialize(SummonStaging how)
    {
        base.Initialize(how);
        ChoosenCharacter = homeChoice.FavoriteMobNameShort ?? "";
        if (PickRandomCharacter(player, homeChoice, content.ClientConfig.IntroSummonChoices) is { } name)
            Details = SrDetails = MonsterInstanceDetails.Get(MonsterInstance.GetMaxedMonsterInstance(name, Catalogue), Catalogue, 0);
    }

    [RelayCommand]
    private async Task DoSummon()
    {
        if (!CanDoSummon)
            return;
        viewMessenger.Send(NotificationBlockMessage.Block(Staging.BlockedToasts));
        CanDoSummon = CanSkipVideo = false;
        try
        {
            PlayWaitingFilm();
            var response = await RequestAsync();
            CanSkipVideo = true;
            if (response is { ExpectedErrorKey: APIExceptionConstants.ALREADY_CLAIMED })
                TutorialFinished();
            if (response is not { IsErroredOrMaintenance: false })
                return;
            var won = SummonResultsTutorialViewModel.GuestsOf(response);
            PlayResultFilms(null, won);
            await ShowGuestsAsync(won, () => SummonPreview.ShowAsync<SummonResultsTutorialView>(PopupFactory, ChoosenCharacter, response, (Action)TutorialFinished));
        }
        finally
        {
            VideoFinished();
            viewMessenger.Send(NotificationBlockMessage.Unblock(Staging.BlockedToasts));
            CanDoSummon = CanSkipVideo = true;
        }
    }

    private async Task<RerollableSummonResponse?> RequestAsync()
    {
        IsDoingSummonRequest = true;
        try
        {
            return await networkService.Do(new RerollableSummonRequest()).FetchAsync<RerollableSummonResponse>();
        }
        finally
        {
            IsDoingSummonRequest = false;
        }
    }

    private void TutorialFinished()
    {
        OnTutorialFinished?.Invoke();
        PopupFactory.ClosePopupOnTopAsync().Forget();
    }
}

/// <summary>A new player's first invitation, which can be repeated until the player is content.</summary>
public sealed class SummonTutorialView : GuestShowView<SummonTutorialViewModel>
{
    /// <param name="popupFactory">Opens it.</param>
    /// <param name="chosenCharacter">Who waits at home.</param>
    /// <param name="finished">Run once the player keeps a roll.</param>
    public static void Show(IPopupFactory popupFactory, string chosenCharacter, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter, finished).Forget();

    public static Task<SummonTutorialView?> ShowAsync(IPopupFactory popupFactory, string chosenCharacter) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter);

    /// <summary>It brings ten guests, and comes only once.</summary>
    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.OnTutorialFinished = GetUserObjectOrDefault<Action>(userObjects, 1);
        base.OnViewInitialize(userObjects);
    }
}

public sealed partial class SummonResultsTutorialViewModel(IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, INetworkService networkService, INLInventoryProvider inventory)
    : SummonResultsViewModel(catalogue, popupFactory, inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanInteract))] private bool isDoingRequest;

    private Action? onTutorialFinished;

    public bool CanInteract => !IsDoingRequest;
    public string ChoosenCharacter { get; private set; } = "";

    /// <summary>A newcomer has met few of them.</summary>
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
            // One of the rarest comes each time. Nobody sends two of them away by a quick press.
            if (Near is [{ Rarity: MonsterRarity.SSR }, ..] && !await PopupFactory.ShowConfirmationPopupOnTopForKeyAsync("FirstSummonLetGo", "FirstSummonAgain", "FirstSummonLetGoCancel"))
                return;
            ShowRoll(null);
            ShowRoll(await networkService.Do(new RerollableSummonRequest()).FetchAsync<RerollableSummonResponse>());
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    /// <summary>The server keeps the last roll, so there is nothing to send.</summary>
    [RelayCommand]
    private async Task DoConfirm()
    {
        if (IsDoingRequest)
            return;
        IsDoingRequest = true;
        await PopupFactory.ClosePopupOnTopAsync();
        onTutorialFinished?.Invoke();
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

/// <summary>Who accepted the first invitation, and the choice to send it again.</summary>
/// <remarks>User objects: who waits at home, the server's answer, and what to do once the player keeps it.</remarks>
public sealed class SummonResultsTutorialView : UICanvasComponentView<SummonResultsTutorialViewModel>, IOnlyWay
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Whoever came waits for an answer.</summary>
    public override bool PreventGlobalBackInput() => true;

    public static void Show(IPopupFactory popupFactory, string chosenCharacter, RerollableSummonResponse response, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonResultsTutorialView>(chosenCharacter, response, finished).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserStringOrDefault(userObjects, 0, "CharGarHouse")!,
        GetUserObjectOrDefault<RerollableSummonResponse>(userObjects, 1),
        GetUserObjectOrDefault<Action>(userObjects, 2));
}

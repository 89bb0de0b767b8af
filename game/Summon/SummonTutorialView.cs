using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SummonTutorialViewModel(
    INetworkService networkService, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, PlayerDataService playerData, JsonInvalidationService content)
    : VisualViewModelBase
{
    /// <summary>Who waits at home.</summary>
    [ObservableProperty] private string choosenCharacter = "";

    /// <summary>Who invites to the invitation.</summary>
    [ObservableProperty] private MonsterInstanceDetails? details;
    [ObservableProperty] private MonsterInstanceDetails? srDetails;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanInteract))] private bool isDoingRequest;

    public Action? OnTutorialFinished { get; set; }
    public bool CanInteract => !IsDoingRequest;

    public static string? PickRandomCharacter(PlayerDataService player, IReadOnlyList<IntroCharacter>? choices) =>
        IntroGuest.Pick(player.Uid ?? "", player.HomeScreenLayeredModel, choices);

    public void Initialize()
    {
        ChoosenCharacter = playerData.FavoriteMobNameShort ?? "";
        if (PickRandomCharacter(playerData, content.ClientConfig.IntroSummonChoices) is { } name)
            Details = SrDetails = MonsterInstanceDetails.Get(MonsterInstance.GetMaxedMonsterInstance(name, catalogue), catalogue, 0);
    }

    [RelayCommand]
    private async Task DoSummon()
    {
        if (IsDoingRequest)
            return;
        IsDoingRequest = true;
        try
        {
            var response = await networkService.Do(new RerollableSummonRequest()).FetchAsync<RerollableSummonResponse>();
            if (response is { IsErroredOrMaintenance: false })
                await popupFactory.ShowPopupOnTopAsync<SummonResultsTutorialView>(ChoosenCharacter, response, (Action)TutorialFinished);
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

/// <summary>A new player's first invitation, which can be repeated until the player is content.</summary>
public sealed class SummonTutorialView : UICanvasComponentView<SummonTutorialViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <param name="popupFactory">Opens it.</param>
    /// <param name="chosenCharacter">Who waits at home.</param>
    /// <param name="finished">Run once the player keeps a roll.</param>
    public static void Show(IPopupFactory popupFactory, string chosenCharacter, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter, finished).Forget();

    public static Task<SummonTutorialView?> ShowAsync(IPopupFactory popupFactory, string chosenCharacter) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter);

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
        var all = new PackagePayout();
        foreach (var payout in response?.Roll ?? [])
            all.AddPayout(payout);
        PackagePayout = all;
        ShowGuests([.. all.Mobs ?? [], .. all.PostCards ?? []]);
    }
}

/// <summary>Who accepted the first invitation, and the choice to send it again.</summary>
/// <remarks>User objects: who waits at home, the server's answer, and what to do once the player keeps it.</remarks>
public sealed class SummonResultsTutorialView : UICanvasComponentView<SummonResultsTutorialViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, string chosenCharacter, RerollableSummonResponse response, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonResultsTutorialView>(chosenCharacter, response, finished).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserStringOrDefault(userObjects, 0, "CharGarHouse")!,
        GetUserObjectOrDefault<RerollableSummonResponse>(userObjects, 1),
        GetUserObjectOrDefault<Action>(userObjects, 2));
}

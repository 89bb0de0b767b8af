/*
 * Keeps the list of characters up to date for its screen and opens training, teams and
 * introductions from it. ShowEverybody joins the catalogue with what the player owns and replaces
 * Mobs as a whole; it runs at set-up, on return to the screen, and half a second after an owned
 * thing changes. It also notes the powers, which OnReturned compares before and after its own
 * rebuild, so that CharactersView knows whether to sort again. Total power comes from the player's
 * profile and from game responses, whose listener is registered in the constructor and removed in
 * OnExited.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lists all characters, owned or not, and leads to the training and to the teams.</summary>
public sealed partial class CharactersViewModel : VisualViewModelBase, IRecipient<PleaseProvideDefaultUserObjects_NavigateRequestMessage>, IFollowsOwned
{
    private const float TrainingPause = 0.5f;

    private readonly PlayerProfile player;
    private readonly HomeChoice homeChoice;
    private readonly OwnedThings ownedThings;
    private readonly IncidentalService? incidentalService;
    private readonly ChibiService chibiService;
    private readonly IModelContainerProviderEnumerable<Monster> catalogue;
    private readonly IModelMultiContainerProvider modelProvider;
    private readonly ILogger logger;
    /// <summary>
    /// Powers in the order of Mobs, as of the last rebuild. The list is replaced and not changed in
    /// place, so the reference that OnReturned takes beforehand keeps the old values.
    /// </summary>
    private List<long> powers = [];
    private bool waitsToShow;

    [ObservableProperty] private long totalPower;

    /// <summary>One entry for each place; some stay empty.</summary>
    [ObservableProperty] private string?[] chibis = [];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(MetCount))] private ListModel<CharacterOfCatalogue> mobs = [];

    public CharactersViewModel(
        IPopupFactory popupFactory, PopupNavigation navigation, PlayerProfile player, HomeChoice homeChoice,
        OwnedThings owned, INLInventoryProvider inventoryProvider, IncidentalService incidentalService,
        ChibiService chibiService, IModelContainerProviderEnumerable<Monster> catalogue, IModelMultiContainerProvider modelProvider, ILogger logger)
    {
        (PopupFactory, Navigation, InventoryProvider) = (popupFactory, navigation, inventoryProvider);
        (this.incidentalService, this.chibiService, this.catalogue, this.modelProvider, this.logger) =
            (incidentalService, chibiService, catalogue, modelProvider, logger);
        (this.player, this.homeChoice, this.ownedThings) = (player, homeChoice, owned);
        incidentalService.RegisterListener(ReceiveData);
        TotalPower = player.TotalPower;
    }

    public IPopupFactory PopupFactory { get; }
    public PopupNavigation Navigation { get; }
    public INLInventoryProvider InventoryProvider { get; }

    public string PlayerName => player.CustomName;
    public long StonesAmount => InventoryProvider.GetAmount(InventoryKeys.TotalStones);
    public int MetCount => Mobs.Count(static x => x.IsOwned);

    /// <summary>Whether somebody was trained while the list was covered, so that it is sorted anew. Beside it, all rows stay where they are.</summary>
    public bool WasTrainedAbove { get; private set; }

    /// <summary>
    /// Computed at each read from homeChoice: a short name of Abc gives BTNSDAbcHouse, and no menu
    /// character gives an empty address. A new choice reaches the bindings when OnReturned
    /// announces it.
    /// </summary>
    public string ButtonTrainingImageAddress => homeChoice.MenuCharacter is not null ? $"BTNSD{homeChoice.FavoriteMobNameShort}House" : "";
    public string ButtonTeamImageAddress => homeChoice.MenuCharacter is not null ? $"BTNSD{homeChoice.FavoriteTeamName}" : "";

    [RelayCommand(CanExecute = nameof(CanOpenTrainingView))]
    public void OpenTraining() => OpenTrainingView();

    public void OpenTrainingView() => Navigation.Navigate("Training", [player.Uid]);

    /// <summary>
    /// The generated command asks this, but its buttons ask again just when NotifyCanExecuteChanged
    /// is called, as in OnReturned.
    /// </summary>
    public bool CanOpenTrainingView() => HasCharacters && !IsOnTop("Training");

    public void OpenTeamManagementView()
    {
        if (PopupFactory.CanShowPopupOnTop<TeamManagementView>())
            Navigation.Navigate("TeamManagement");
    }

    public bool CanOpenTeam() => HasCharacters && PopupFactory.CanShowPopupOnTop<TeamManagementView>();

    /// <summary>Who was met is trained, the others are introduced.</summary>
    [RelayCommand]
    public void OpenCharacter(int index)
    {
        if (Mobs.ElementAtOrDefault(index) is not { } chosen)
            return;
        if (chosen.IsOwned)
            Navigation.Navigate("Training", [player.Uid, chosen.Details.ModelType]);
        else
            InfoPopups.ShowCharacter(chosen.Details.Monster, PopupFactory);
    }

    public void ReceiveData(GameResponse? response)
    {
        // A missing response, missing incidentals and a power of 0 fail this pattern, and the
        // total already shown stays.
        if (response?.Incidentals?.TotalPower is >= 1 and var power)
            TotalPower = power;
    }

    /// <summary>Without a player, these routes mean the player's own characters.</summary>
    public void Receive(PleaseProvideDefaultUserObjects_NavigateRequestMessage message)
    {
        logger.Log($"CharacterView is responding to user object request, req:{message.DesiredNavigateTo}, uid:{player.Uid}");
        // Another recipient may have answered first, and its reply is kept. The pattern covers
        // both routes, so the check for a former reply holds for Team as well.
        if (!message.HasReceivedResponse && message.DesiredNavigateTo is "Training" or "Team")
            message.Reply([player.Uid!]);
    }

    /// <summary>A character may be trained beside this list, which changes levels, power and red dots.</summary>
    public void OnOwnedChanged()
    {
        OnPropertyChanged(nameof(StonesAmount));
        // Twenty changes within half a second start one task: the first sets waitsToShow, the
        // other nineteen find it set. The rebuild reads the inventory when the pause is over, so
        // it takes in all twenty.
        if (!waitsToShow)
            ShowTrainedAsync().Forget();
    }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
        Chibis = chibiService.GetChibisForScreen(ChibiAssignedScreen.Character);
        ShowEverybody();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        OnPropertyChanged(nameof(PlayerName));
        OnPropertyChanged(nameof(StonesAmount));
        OnPropertyChanged(nameof(ButtonTrainingImageAddress));
        OnPropertyChanged(nameof(ButtonTeamImageAddress));
        OpenTrainingCommand.NotifyCanExecuteChanged();
        TotalPower = player.TotalPower;
        var former = powers;
        ShowEverybody();
        // Compared by position, so a changed power counts, and so does a hidden character that was
        // won and adds a row. While a pause is running the answer is no, whatever the powers say.
        WasTrainedAbove = !waitsToShow && !powers.SequenceEqual(former);
    }

    public override void OnExited()
    {
        base.OnExited();
        incidentalService?.UnregisterListener(ReceiveData);
    }

    private bool HasCharacters => player.Uid is { Length: > 0 } && ownedThings.Monsters.Count > 0;

    private bool IsOnTop(string route) => PopupFactory.GetCurrentPopupCreationSetting()?.Name == route;

    /// <summary>Waits, since a held button trains many times a second.</summary>
    private async Task ShowTrainedAsync()
    {
        waitsToShow = true;
        await Wait.Seconds(TrainingPause);
        // Cleared before the rebuild, so that a change reported from here on starts a pause of its
        // own.
        waitsToShow = false;
        ShowEverybody();
    }

    /// <summary>
    /// Rows follow the catalogue's order. With A visible, B hidden but owned and C hidden and not
    /// owned, the rows are A and B. Owned characters show their own details, the others details
    /// made from the catalogue record. Two owned characters of one ModelType would make
    /// ToDictionary throw.
    /// </summary>
    private void ShowEverybody()
    {
        var rank = player.Rank;
        var owned = InventoryProvider.GetMonsters().Select(x => new MonsterInstanceDetails(rank, x, modelProvider)).ToDictionary(static x => x.ModelType);
        Mobs = [.. catalogue.AllModels().Where(x => x.Visible || owned.ContainsKey(x.Name))
            .Select(x => owned.TryGetValue(x.Name, out var met)
                ? new CharacterOfCatalogue(met, true)
                : new(MonsterInstanceDetails.Get(x, modelProvider, rank), false))];
        powers = [.. Mobs.Select(static x => x.Details.Power)];
    }
}

/// <summary>All characters, and the buttons to the training and to the teams.</summary>
public sealed class CharactersView : UICanvasView<CharactersViewModel>
{
    [Authored] private CharacterOfCatalogueList people = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void DoTrainingView() => ViewModel.OpenTrainingView();

    [Wired]
    public void DoTeamManagementView() => ViewModel.OpenTeamManagementView();

    /// <summary>
    /// Relies on the view model's OnReturned having run before for the same return; WasTrainedAbove
    /// otherwise still holds the former answer.
    /// </summary>
    protected override void OnViewReturn()
    {
        if (ViewModel.WasTrainedAbove)
            people.ApplySort();
    }
}

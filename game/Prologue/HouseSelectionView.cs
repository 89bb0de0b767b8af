using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The last boat is met by a few houses, and one of them is going to be the player's.</summary>
public sealed partial class HouseSelectionViewModel(
    JsonInvalidationService content, AccountVariables variables, IPopupFactory popups, IModelContainerProvider<Monster> people) : VisualViewModelBase
{
    [ObservableProperty] private List<InitialHouseDetails> houses = [];

    /// <summary>Whose people are met next.</summary>
    [ObservableProperty] private InitialHouseDetails? chosen;

    /// <summary>Whoever is at home on several servers may have meant another one.</summary>
    [ObservableProperty] private bool hasMultipleAccounts;

    /// <param name="templateNameSuffix">Behind the name of a house, this is its banner.</param>
    public void Initialize(string templateNameSuffix)
    {
        viewMessenger.Register<HouseSelectionMessage>(this, (_, message) => ReceiveHouseSelectionMessage(message));
        CheckForMultipleAccountsAsync().Forget();
        Houses = [.. (content.ClientConfig.IntroHouseChoices ?? []).Select(x => new InitialHouseDetails(x, x + templateNameSuffix, content.ClientConfig))];
        Chosen = Houses.FirstOrDefault();
    }

    public void ReceiveHouseSelectionMessage(HouseSelectionMessage message) => DoPickHouse(message.House, message.CharacterIndex);

    /// <summary>Shows who lives there. A banner that offers somebody whom the world doesn't know leads nowhere.</summary>
    public void DoPickHouse(string house, int characterIndex)
    {
        var names = (content.ClientConfig.IntroSummonChoices ?? []).Select(static x => x.Name!).Where(x => HouseOf(x) == house).ToList();
        if (names.ElementAtOrDefault(characterIndex) is { } first)
            InitialCharacterSelectionView.Show(popups, house, names, first, Close);
    }

    private string? HouseOf(string name) =>
        people.Get(name) is { CharacterName: { } known } ? Constants.MobShortNameToTeam.GetValueOrDefault(known) : null;

    private void Close()
    {
        if (popups.FindTopPopup<HouseSelectionView>() is { } view)
            popups.CloseThisPopup(view);
    }

    private async Task CheckForMultipleAccountsAsync() => HasMultipleAccounts = await variables.GetSubAccountsAsync() is { Count: > 1 };
}

/// <summary>Where the last boat lands, houses wait with their banners. The way on leads to the people of one of them.</summary>
public sealed class HouseSelectionView : UICanvasComponentView<HouseSelectionViewModel>
{
    public const string TemplateNameSuffix = "HouseBanner";

    [Authored] private InitialHouseCarouselProvider provider = null!;

    /// <summary>In a wide window all of them stand side by side.</summary>
    [Authored] private GridView row = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public override bool PreventGlobalBackInput() => true;

    [Wired]
    public void DoPickHouse()
    {
        if (ViewModel.Chosen is { } house)
            ViewModel.DoPickHouse(house.Name!, 0);
    }

    [Wired]
    public void OnHouseChanged(int index) => ViewModel.Chosen = ViewModel.Houses.ElementAtOrDefault(index);

    [Wired]
    public void ChooseServer() => popups.ShowPopupOnTopAsync<ServerSelectionView>().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        row.ContentProvider = provider;
        provider.OnCarouselItemsChanged += row.MarkForRebuild;
        ViewModel.Initialize(TemplateNameSuffix);
    }
}

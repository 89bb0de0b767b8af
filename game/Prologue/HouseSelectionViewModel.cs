using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Offers a new player the houses to live in.</summary>
public sealed partial class HouseSelectionViewModel(
    JsonInvalidationService content, AccountVariables variables, IPopupFactory popups, IModelContainerProvider<Monster> people) : VisualViewModelBase
{
    [ObservableProperty] private List<InitialHouseDetails> houses = [];

    /// <summary>The house whose characters the button shows.</summary>
    [ObservableProperty] private InitialHouseDetails? chosen;

    /// <summary>The player has accounts on several servers, and can change to another one here.</summary>
    [ObservableProperty] private bool hasMultipleAccounts;

    /// <param name="templateNameSuffix">A house's name with this suffix is the template of its banner.</param>
    public void Initialize(string templateNameSuffix)
    {
        viewMessenger.Register<HouseSelectionMessage>(this, (_, message) => ReceiveHouseSelectionMessage(message));
        CheckForMultipleAccountsAsync().Forget();
        Houses = [.. (content.ClientConfig.IntroHouseChoices ?? []).Select(x => new InitialHouseDetails(x, x + templateNameSuffix, content.ClientConfig))];
        Chosen = Houses.FirstOrDefault();
    }

    public void ReceiveHouseSelectionMessage(HouseSelectionMessage message) => DoPickHouse(message.House, message.CharacterIndex);

    /// <summary>Shows the house's companions, this one first. Does nothing for an index that the server's content doesn't have.</summary>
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

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Offers a new player the companions of one house, and claims the chosen one.</summary>
public sealed partial class InitialCharacterSelectionViewModel(
    JsonInvalidationService content, INetworkService network, AccountVariables accountVariables, PlayerProfile player,
    IModelContainerProvider<Monster> people) : VisualViewModelBase
{
    private const double SecondsBetweenTries = 2;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(HouseBadgeAddress))] private string houseName = "";
    [ObservableProperty] private List<InitialCharacterDetails> characters = [];
    [ObservableProperty] private InitialCharacterDetails? chosen;
    [ObservableProperty] private bool isDoingRequest;

    /// <summary>The player has accounts on several servers, and can change to another one here.</summary>
    [ObservableProperty] private bool hasMultipleAccounts;

    public string HouseBadgeAddress => HouseName == "" ? "" : "DormBadge_" + HouseName;

    /// <param name="house">The companions' house.</param>
    /// <param name="names">The companions on offer.</param>
    /// <param name="first">The companion who is shown first.</param>
    public void Initialize(string house, IReadOnlyList<string> names, string first)
    {
        HouseName = house;
        Characters = [.. (content.ClientConfig.IntroSummonChoices ?? []).Where(x => names.Contains(x.Name!))
            .Select(x => new InitialCharacterDetails(x.Name!, people.Get(x.Name!)!.CharacterName!, x.LayeredModel!))];
        Chosen = Characters.Find(x => x.Name == first);
        CheckForMultipleAccountsAsync().Forget();
    }

    public void CharacterChanged(int index) => Chosen = Characters.ElementAtOrDefault(index);

    /// <summary>Claims the companion. The server gives each account one: when an earlier answer was lost, it names that one, who then counts.</summary>
    /// <returns>False when the server refuses; the player can choose again.</returns>
    public async Task<bool> PickAsync()
    {
        if (IsDoingRequest || Chosen is not { } person)
            return false;
        IsDoingRequest = true;
        try
        {
            var response = await network.Do(new UserSettingsRequest { ClaimStarter = person.Name }).FetchAsync<UserSettingsResponse>();
            if (response is null || response.IsErroredOrMaintenance && response.ExpectedErrorKey != APIExceptionConstants.STARTER_ALREADY_CLAIMED)
                return false;
            var given = player.FindCompanion(response.ExpectedErrorArgs?.FirstOrDefault() as string)?.Name ?? person.Name!;
            var variables = new Dictionary<ClientVariable, string>
            {
                [ClientVariable.MenuCharacter] = given,
                [ClientVariable.MenuShowCard] = "0",
                [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.CharacterSelected}",
            };
            while (!await accountVariables.SetAsync(variables, responseHandling: ResponseHandling.BlockInput | ResponseHandling.ShowError))
                await Wait.Seconds(SecondsBetweenTries);
            return true;
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    private async Task CheckForMultipleAccountsAsync() => HasMultipleAccounts = await accountVariables.GetSubAccountsAsync() is { Count: > 1 };
}

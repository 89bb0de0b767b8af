using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SummonTutorialViewModel(
    INetworkService networkService, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, PlayerProfile player,
    HomeChoice homeChoice, JsonInvalidationService content)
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

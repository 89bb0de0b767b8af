using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of those who could come along, and so the house in which the player will live.</summary>
public sealed record InitialCharacterDetails(string Name, string Short, string LayeredModel, bool IsChosen)
{
    public string House => Constants.MobShortNameToTeam[Short];
    public string NameKey => $"Char{Short}Name";
    public string HouseNameKey => House + "Name";
    public string HouseBadgeAddress => "GuildIcon_" + House;
    public string ProfileKey => Name + "Description";
    public string FigureAddress => "FS" + Name;
}

/// <summary>The last boat has four seats, and one of them is next to the player.</summary>
public sealed partial class InitialCharacterSelectionViewModel(
    JsonInvalidationService content, INetworkService network, PlayerDataService player, IModelContainerProvider<Monster> people) : VisualViewModelBase
{
    private const double SecondsBetweenTries = 2;

    [ObservableProperty] [NotifyPropertyChangedFor(nameof(Chosen))] private List<InitialCharacterDetails> characters = [];
    [ObservableProperty] private bool isDoingRequest;

    public InitialCharacterDetails? Chosen => Characters.Find(static x => x.IsChosen);

    public void Initialize()
    {
        var houses = content.ClientConfig.IntroHouseChoices ?? [];
        Characters = [.. (content.ClientConfig.IntroSummonChoices ?? [])
            .Select(x => new InitialCharacterDetails(x.Name!, people.Get(x.Name!)!.CharacterName!, x.LayeredModel!, IsChosen: false))
            .Where(x => houses.Contains(x.House)).OrderBy(x => houses.IndexOf(x.House))];
        Choose(0);
    }

    public void Choose(int index) => Characters = [.. Characters.Select((x, i) => x with { IsChosen = i == index })];

    /// <summary>The server lets one companion join. Whoever has one already, because the answer was lost, only goes on.</summary>
    /// <returns>False when it refuses; then the player can choose again.</returns>
    public async Task<bool> PickAsync()
    {
        if (IsDoingRequest || Chosen is not { } chosen)
            return false;
        IsDoingRequest = true;
        try
        {
            var response = await network.Do(new UserSettingsRequest { ClaimStarter = chosen.Name }).FetchAsync<UserSettingsResponse>();
            if (response is null || response.IsErroredOrMaintenance && response.ExpectedErrorKey != APIExceptionConstants.STARTER_ALREADY_CLAIMED)
                return false;
            var variables = new Dictionary<ClientVariable, string>
            {
                [ClientVariable.MenuCharacter] = chosen.Name,
                [ClientVariable.MenuShowCard] = "0",
                [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.CharacterSelected}",
            };
            while (!await player.SetSaveClientVariables(variables, responseHandling: ResponseHandling.BlockInput | ResponseHandling.ShowError))
                await Wait.Seconds(SecondsBetweenTries);
            return true;
        }
        finally
        {
            IsDoingRequest = false;
        }
    }
}

public sealed class InitialCharacterSelectionView : UICanvasComponentView<InitialCharacterSelectionViewModel>
{
    private const string PresenterPreset = "CharacterSelectPreset";

    [Authored] private DialogueScriptPlaybackLineView lineView = null!;
    [Inject] private StoryEventService stories = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    [Inject] private IPopupFactory popups = null!;
    private CharacterSelectionPresenter? presenter;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public override bool PreventGlobalBackInput() => true;

    [Wired]
    public void Choose(int index)
    {
        if (ViewModel.IsDoingRequest || ViewModel.Characters[index].IsChosen)
            return;
        ViewModel.Choose(index);
        ShowChosen();
    }

    [Wired]
    public void SayAgain()
    {
        if (ViewModel.Chosen is { } chosen)
            presenter.Live()?.StartScriptAtNode(chosen.Short);
    }

    [Wired]
    public void DoPickCharacter() => PickAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize();
        PrepareAsync().Forget();
    }

    private async Task PickAsync()
    {
        if (await ViewModel.PickAsync() && !IsDestroyed)
            await popups.CloseThisPopupAsync(this);
    }

    private async Task PrepareAsync()
    {
        var headers = new StoryEventScriptHeaders("", null);
        headers.SetStringValue(DialoguePresetDefaults.DialoguePresetHeaderKey, PresenterPreset);
        headers.ApplyPresets(await stories.GetStoryPresetsAsync());
        if (await stories.CreatePresenter(headers) is not CharacterSelectionPresenter made)
            return;
        if (IsDestroyed)
        {
            made.SceneObject.Destroy();
            return;
        }
        made.Transform.SetParent(Transform, worldPositionStays: false);
        await made.BuildAsync(lineView, instantiator.Builder(Host.Part<TemplateLibrary>().Get("CharacterSelectScene")).UseTemplateName().Instantiate()!);
        presenter = made;
        ShowChosen();
    }

    private void ShowChosen()
    {
        if (ViewModel.Chosen is { } chosen)
            presenter.Live()?.ShowAsync(chosen.Short, chosen.LayeredModel).Forget();
    }
}

[Gallery("CharacterChoice", "Screens")]
public sealed class CharacterChoicePage() : ScreenPage("CharacterChoice");

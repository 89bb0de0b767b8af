using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The last boat has a seat left, next to the player.</summary>
public sealed partial class InitialCharacterSelectionViewModel(
    JsonInvalidationService content, INetworkService network, AccountVariables accountVariables, IModelContainerProvider<Monster> people) : VisualViewModelBase
{
    private const double SecondsBetweenTries = 2;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(HouseBadgeAddress))] private string houseName = "";
    [ObservableProperty] private List<InitialCharacterDetails> characters = [];
    [ObservableProperty] private InitialCharacterDetails? chosen;
    [ObservableProperty] private bool isDoingRequest;

    /// <summary>Whoever is at home on several servers may have meant another one.</summary>
    [ObservableProperty] private bool hasMultipleAccounts;

    public string HouseBadgeAddress => HouseName == "" ? "" : "DormBadge_" + HouseName;

    /// <param name="house">Where they live.</param>
    /// <param name="names">Of those who could come along.</param>
    /// <param name="first">Whoever is seen at once.</param>
    public void Initialize(string house, IReadOnlyList<string> names, string first)
    {
        HouseName = house;
        Characters = [.. (content.ClientConfig.IntroSummonChoices ?? []).Where(x => names.Contains(x.Name!))
            .Select(x => new InitialCharacterDetails(x.Name!, people.Get(x.Name!)!.CharacterName!, x.LayeredModel!))];
        Chosen = Characters.Find(x => x.Name == first);
        CheckForMultipleAccountsAsync().Forget();
    }

    public void CharacterChanged(int index) => Chosen = Characters.ElementAtOrDefault(index);

    /// <summary>The server lets one companion join. Whoever has one already, because the answer was lost, only goes on.</summary>
    /// <returns>False when it refuses; then the player can choose again.</returns>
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
            var variables = new Dictionary<ClientVariable, string>
            {
                [ClientVariable.MenuCharacter] = person.Name!,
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

/// <summary>The people of one house. Each is seen large, and speaks.</summary>
/// <remarks>User objects: the house, the names of its people, who is seen first, and what happens once somebody comes along.</remarks>
public sealed class InitialCharacterSelectionView : UICanvasComponentView<InitialCharacterSelectionViewModel>
{
    private const string PresenterPreset = "CharacterSelectPreset";

    /// <summary>How far somebody steps aside before the next one comes.</summary>
    private const float StepAside = 420;

    [Authored] private DialogueScriptPlaybackLineView lineView = null!;
    [Authored] private RectTransform stage = null!;
    [Authored] private Carousel carousel = null!;

    /// <summary>Holds the words of whoever is there.</summary>
    [Authored] private CanvasGroup words = null!;
    [Inject] private StoryEventService stories = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    [Inject] private IPopupFactory popups = null!;
    private CharacterSelectionPresenter? presenter;
    private Action? onFinished;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public override bool PreventGlobalBackInput() => true;

    /// <summary>Who comes is loaded; until then nobody stands there, rather than somebody else.</summary>
    private bool isComing;
    private float aside;

    public static void Show(IPopupFactory popupFactory, string house, IReadOnlyList<string> characters, string character, Action? onFinished) =>
        popupFactory.ShowPopupOnTopAsync<InitialCharacterSelectionView>(house, characters, character, onFinished).Forget();

    [Wired]
    public void OnCharacterChanged(int index)
    {
        if (ViewModel.Characters.ElementAtOrDefault(index) == ViewModel.Chosen)
            return;
        ViewModel.CharacterChanged(index);
        ShowChosenAsync().Forget();
    }

    /// <summary>Between two pages nobody speaks, and in their middle one person gives way to the next.</summary>
    [Wired]
    public void OnMoved(float page)
    {
        var nearest = (int)MathF.Round(page);
        aside = page - nearest;
        OnCharacterChanged(carousel.CarouselIndexToArray(nearest));
        words.Alpha = 1 - Math.Min(6 * Math.Abs(aside), 1);
        stage.AnchoredPosition = new Vector2(-2 * aside * StepAside, stage.AnchoredPosition.Y);
        UpdateLight();
    }

    [Wired]
    public void SayAgain()
    {
        if (ViewModel.Chosen is { } chosen)
            presenter.Live()?.StartScriptAtNode(chosen.Short);
    }

    [Wired]
    public void ChooseServer() => popups.ShowPopupOnTopAsync<ServerSelectionView>().Forget();

    [Wired]
    public void DoPickCharacter() => PickAsync().Forget();

    /// <summary>Back to the other houses.</summary>
    [Wired]
    public void TutorialFinished() => popups.CloseThisPopup(this);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        onFinished = GetUserObjectOrDefault<Action>(userObjects, 3);
        ViewModel.Initialize(GetUserObjectOrDefault(userObjects, 0, "")!, GetUserObjectOrDefault<IReadOnlyList<string>>(userObjects, 1) ?? [], GetUserObjectOrDefault(userObjects, 2, "")!);
        carousel.GoToIndex(ViewModel.Characters.FindIndex(x => x == ViewModel.Chosen), immediate: true);
        PrepareAsync().Forget();
    }

    private async Task PickAsync()
    {
        if (!await ViewModel.PickAsync() || IsDestroyed)
            return;
        onFinished?.Invoke();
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
        await ShowChosenAsync();
        // Whoever walks by keys sees at once where they are.
        var events = Host.Part<EventSystem>();
        await Wait.Until(() => IsDestroyed || !events.Blocks.IsBlocked);
        if (!IsDestroyed && events is { ShowsFocus: true, Selected: null })
            events.WalkOn();
    }

    private async Task ShowChosenAsync()
    {
        if (ViewModel.Chosen is not { } chosen || presenter.Live() is not { } company)
            return;
        isComing = true;
        UpdateLight();
        await company.ShowAsync(chosen.Short, chosen.LayeredModel);
        if (IsDestroyed || ViewModel.Chosen != chosen)
            return;
        isComing = false;
        UpdateLight();
    }

    private void UpdateLight() => stage.GetComponent<CanvasGroup>()!.Alpha = isComing ? 0 : 1 - 4 * aside * aside;
}

[Gallery("CharacterChoice", "Screens")]
public sealed class CharacterChoicePage() : ScreenPage("CharacterChoice", static _ => ["Ashmere", (string[])["CharCasAcademy"], "CharCasAcademy"]);

using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The companions of one house, a page for each. The one in view speaks.</summary>
/// <remarks>User objects: the house, the names of its companions, the one to show first, and a callback for when one was claimed.</remarks>
public sealed class InitialCharacterSelectionView : UICanvasComponentView<InitialCharacterSelectionViewModel>
{
    private const string PresenterPreset = "CharacterSelectPreset";

    /// <summary>How far a companion moves aside before the next one comes.</summary>
    private const float StepAside = 420;

    [Authored] private DialogueScriptPlaybackLineView lineView = null!;
    [Authored] private RectTransform stage = null!;
    [Authored] private Carousel carousel = null!;

    /// <summary>Holds the companion's words.</summary>
    [Authored] private CanvasGroup words = null!;
    [Inject] private StoryEventService stories = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    [Inject] private IPopupFactory popups = null!;
    private CharacterSelectionPresenter? presenter;
    private Action? onFinished;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public override bool PreventGlobalBackInput() => true;

    /// <summary>The chosen companion is still loading. Until then the stage is hidden, since it would show the one before.</summary>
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

    /// <summary>Between two pages the words fade, and halfway one companion replaces the other.</summary>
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

    /// <summary>Goes back to the houses.</summary>
    [Wired]
    public void TutorialFinished() => popups.CloseThisPopup(this);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        onFinished = GetUserObjectOrDefault<Action>(userObjects, 3);
        ViewModel.Initialize(GetUserObjectOrDefault(userObjects, 0, "")!, GetUserObjectOrDefault<IReadOnlyList<string>>(userObjects, 1) ?? [],
            GetUserObjectOrDefault(userObjects, 2, "")!);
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
        // Players who use the keyboard see at once what is chosen.
        var events = Host.Part<EventSystem>();
        await Wait.Until(() => IsDestroyed || !events.Blocks.IsBlocked);
        if (!IsDestroyed && events is { ShowsFocus: true, Selected: null })
            events.Focus.WalkOn();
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

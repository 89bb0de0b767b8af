using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The character on the home screen. Speaks when the player comes, returns or taps, after a change, and after a quiet while. The panel below lets the player
/// choose the character and the place.
/// </summary>
public sealed class HomeTachie : ObservableComponent
{
    private const float TACHIE_CHECK_INTERVAL = 20;
    private const float PanelSeconds = 0.28f;

    /// <summary>How far the speech bubble moves up while the panel is open.</summary>
    private const float AbovePanel = 480;

    /// <summary>Duration of each half of a change of place: the old one fades out, then the new one in.</summary>
    private const float PlaceSeconds = 0.2f;

    /// <summary>Pause between a choice and the character's thanks.</summary>
    private const float SecondsUntilThanks = 0.5f;
    private const string StageTemplate = "HomeStoryScene";

    private static readonly HomeScreenChatType[] onEntering =
        [HomeScreenChatType.FirstHome2Days, HomeScreenChatType.FirstHomeToday, HomeScreenChatType.Set, HomeScreenChatType.Inbox, HomeScreenChatType.Tap];

    [Authored] private DialogueScriptPlaybackLineView lineView = null!;
    [Authored] private CanvasGroup hud = null!;
    [Authored] private CanvasGroup panel = null!;
    [Authored] private AssetTemplateEvent place = null!;
    [Authored] private CanvasGroup placeGroup = null!;
    [Authored] private RectTransform speech = null!;

    private HomeTachieService homeTachieService = null!;
    private StoryEventService storyEventService = null!;
    private InjectableInstantiator instantiator = null!;
    private IPopupFactory popupFactory = null!;
    private IMessenger messenger = null!;
    private readonly LatestTask placeChange = new();
    private Task? preparation;
    private float elapsedTime;
    private int choosingWords;
    private bool isAsking;

    /// <summary>The character hasn't greeted the player yet, since a popup came first.</summary>
    private bool owesGreeting;
    private int selectedCharacterIndex = -1;
    private int selectedOutfitIndex = -1;
    private int selectedCardIndex = -1;
    private int selectedBackgroundIndex = -1;

    /// <summary>Null until the stage is loaded.</summary>
    public HomeTachiePresenter? Presenter { get; private set; }

    public string? HomeScreenLayeredModel => homeTachieService.LayeredModelNameOrPreview;
    public string BackgroundName => homeTachieService.GetBackgroundOrPreview.Address;
    public ListModel<MenuMonster> LayeredModelCharacters { get; } = [];
    public ListModel<MenuMonster> LayeredModelOutfits { get; } = [];
    public ListModel<MenuMonster> Cards { get; } = [];
    public ListModel<MenuBackground> Backgrounds { get; } = [];

    /// <summary>The card's picture is shown in place of the character. It speaks, too.</summary>
    public bool ShowCard => homeTachieService.ShowCardOrPreview && MenuCardMob is not null;
    public bool HasCards => Cards.Count > 0;

    /// <summary>The character has more than one outfit.</summary>
    public bool HasOutfits => LayeredModelOutfits.Count > 1;
    public Monster? MenuCardMob => homeTachieService.GetCardOrPreview;
    public int SelectedCharacterIndex { get => selectedCharacterIndex; private set => SetProperty(ref selectedCharacterIndex, value); }
    public int SelectedOutfitIndex { get => selectedOutfitIndex; private set => SetProperty(ref selectedOutfitIndex, value); }
    public int SelectedCardIndex { get => selectedCardIndex; private set => SetProperty(ref selectedCardIndex, value); }
    public int SelectedBackgroundIndex { get => selectedBackgroundIndex; private set => SetProperty(ref selectedBackgroundIndex, value); }

    /// <summary>The panel of choices is open.</summary>
    public bool DisplayCustomization { get; private set; }

    /// <summary>The player has chosen a card, so that one press changes between character and card.</summary>
    public bool HasCardSelected => homeTachieService.HasCard;

    /// <summary>Called when the panel closes, to lead back to where it was opened.</summary>
    public Action? OnClosed { get; set; }

    /// <summary>No popup covers the screen, and no other story plays, such as the tutorial.</summary>
    private bool IsHeard => IsActiveAndEnabled && storyEventService.Presenters.All(x => x.IsDestroyed || x.GetComponent<HomeTachiePresenter>() is not null);

    [Inject]
    public void Constructor(
        HomeTachieService homeTachieService, StoryEventService storyEventService, InjectableInstantiator instantiator,
        IPopupFactory popupFactory, IMessenger messenger)
    {
        (this.homeTachieService, this.storyEventService, this.instantiator) = (homeTachieService, storyEventService, instantiator);
        (this.popupFactory, this.messenger) = (popupFactory, messenger);
    }

    /// <summary>Loads the character before the screen opens, so that it doesn't open empty.</summary>
    public Task PrepareAsync() => preparation = preparation is { IsFaulted: false } ? preparation : BuildPresenterAsync();

    public void OnViewEntered()
    {
        Enabled = true;
        owesGreeting = true;
        GreetAsync().Forget();
    }

    public void OnViewReturned()
    {
        Enabled = true;
        // Whoever is shown now may not stay.
        if (!DisplayCustomization)
            SpeakAsync(owesGreeting ? onEntering : [HomeScreenChatType.Tap]).Forget();
    }

    public void OnBackgroundView()
    {
        Enabled = false;
        Presenter.Live()?.StopScript();
    }

    /// <summary>Stops drawing the stage while another screen hides it.</summary>
    public void OnHideUnderViewChanged(bool isHidden)
    {
        if (Presenter.Live() is not { Disposed: false } presenter)
            return;
        if (isHidden)
            presenter.StopScript();
        presenter.SceneController.DialogueScene?.SceneObject.SetActive(!isHidden);
    }

    /// <summary>Asks for a line. While one is shown, a tap ends it instead.</summary>
    [Wired]
    public void UserTappedOnTachie()
    {
        if (Presenter.Live() is { IsSpeaking: true })
            lineView.UserRequestedViewAdvancement();
        else
            SpeakAsync(HomeScreenChatType.Tap).Forget();
    }

    [Wired]
    public void ShowCustomization()
    {
        Presenter.Live()?.StopScript();
        RefreshChoices();
        Display(true);
    }

    /// <summary>Each page of the panel begins with what was saved for it.</summary>
    [Wired]
    public void OnTabChanged(Tab tab)
    {
        if (!DisplayCustomization)
            return;
        switch (tab.Name)
        {
            case "Cards": BeginCardPreview(); break;
            case "Places": BeginBackgroundPreview(); break;
            default: BeginTachiePreview(); break;
        }
    }

    public void BeginTachiePreview()
    {
        if (homeTachieService.SavedCharacter is not { } saved)
            return;
        homeTachieService.SetOverrideTachiePreview(saved);
        Preview(showsCard: false);
    }

    public void BeginCardPreview()
    {
        if (homeTachieService.SavedCard is not { } saved)
            return;
        homeTachieService.SetOverrideCardPreview(saved);
        Preview(showsCard: true);
    }

    public void BeginBackgroundPreview()
    {
        ChangePlace(() => homeTachieService.SetOverrideBackground(new(homeTachieService.MenuBackgroundName)));
        Preview(showsCard: false);
    }

    /// <summary>Saves what is shown, also on the server. The panel stays open.</summary>
    [Wired]
    public void DoSaveCostumization()
    {
        homeTachieService.SaveOverrideCustomizations();
        if (homeTachieService.UploadChanges())
            messenger.Send(new WarningNotificationMessage("HomeChosen"));
        RefreshChoices();
        OnPropertyChanged(nameof(HasCardSelected));
        GiveThanksAsync(isChosen: true).Forget();
    }

    /// <summary>Shows the saved choice again. The panel stays open.</summary>
    [Wired]
    public void DoCancelCostumization()
    {
        ChangePlace(homeTachieService.ResetOverrides);
        ShowResident();
        RefreshChoices();
    }

    /// <summary>Closes the panel and drops what wasn't saved.</summary>
    [Wired]
    public void HideCustomization()
    {
        ChangePlace(homeTachieService.ResetOverrides);
        ShowResident();
        Display(false);
        OnClosed?.Invoke();
    }

    /// <summary>Changes between character and card, and saves it.</summary>
    [Wired]
    public void DoToggleHomeScreenDisplay()
    {
        Presenter.Live()?.StopScript();
        homeTachieService.SetOverrideShowCard(!ShowCard);
        homeTachieService.SaveOverrideCustomizations();
        homeTachieService.UploadChanges();
        ShowResident();
        GiveThanksAsync(isChosen: false).Forget();
    }

    [Wired]
    public void OnSelectedCharacter(int index)
    {
        (SelectedCharacterIndex, SelectedOutfitIndex, SelectedCardIndex) = (index, -1, -1);
        if (index >= 0 && index < LayeredModelCharacters.Count)
            SwapTachie(LayeredModelCharacters[index].Name);
    }

    [Wired]
    public void OnSelectedOutfit(int index)
    {
        (SelectedOutfitIndex, SelectedCharacterIndex, SelectedCardIndex) = (index, -1, -1);
        if (index >= 0 && index < LayeredModelOutfits.Count)
            SwapTachie(LayeredModelOutfits[index].Name);
    }

    [Wired]
    public void OnSelectedCard(int index)
    {
        (SelectedCardIndex, SelectedOutfitIndex, SelectedCharacterIndex) = (index, -1, -1);
        if (index >= 0 && index < Cards.Count)
            SwapCard(Cards[index].Name);
    }

    [Wired]
    public void OnSelectedBackground(int index)
    {
        SelectedBackgroundIndex = index;
        if (index >= 0 && index < Backgrounds.Count)
            SwapBackground(Backgrounds[index]);
    }

    public void SwapTachie(string name)
    {
        if (!homeTachieService.ShowCardOrPreview && homeTachieService.GetTachieOrPreview?.Name == name)
            return;
        homeTachieService.SetOverrideTachiePreviewByName(name);
        homeTachieService.SetOverrideShowCard(false);
        ShowResident();
    }

    public void SwapCard(string name)
    {
        homeTachieService.SetOverrideCardPreviewByName(name);
        homeTachieService.SetOverrideShowCard(true);
        ShowResident();
    }

    /// <summary>Previews a place. It is shown with the character, not with the card.</summary>
    public void SwapBackground(MenuBackground background)
    {
        ChangePlace(() => homeTachieService.SetOverrideBackground(new(background.Name)));
        if (!ShowCard)
            return;
        homeTachieService.SetOverrideShowCard(false);
        ShowResident();
    }

    protected override void OnUpdate()
    {
        if (Presenter.Live() is { IsSpeaking: true } interrupted && !IsHeard)
            interrupted.StopScript();
        if ((Presenter.Live()?.IsAsking == true) is var asks && asks != isAsking)
        {
            isAsking = asks;
            Fade(hud, !asks);
        }
        if (choosingWords > 0 || Presenter.Live() is not { IsSpeaking: false })
            return;
        elapsedTime += Host.Time.Delta;
        if (elapsedTime < TACHIE_CHECK_INTERVAL)
            return;
        elapsedTime = 0;
        if (homeTachieService.IsCompanyToday && !DisplayCustomization)
            SpeakAsync(HomeScreenChatType.Wait).Forget();
    }

    private async Task BuildPresenterAsync()
    {
        var headers = new StoryEventScriptHeaders("", null);
        headers.SetStringValue(DialoguePresetDefaults.DialoguePresetHeaderKey, DialoguePresetDefaults.HomeTachiePresetKey);
        headers.ApplyPresets(await storyEventService.GetStoryPresetsAsync());
        if (await storyEventService.CreatePresenter(headers) is not HomeTachiePresenter presenter)
            return;
        if (IsDestroyed)
        {
            presenter.SceneObject.Destroy();
            return;
        }
        presenter.Transform.SetParent(Transform, worldPositionStays: false);
        var stage = instantiator.Builder(Host.Part<TemplateLibrary>().Get(StageTemplate)).UseTemplateName().Instantiate()!;
        await presenter.BuildWithHomeTachieAsync(lineView, stage);
        Presenter = presenter;
        await presenter.CreateActorAsync();
    }

    private void Preview(bool showsCard)
    {
        homeTachieService.SetOverrideShowCard(showsCard);
        ShowResident();
        RefreshChoices();
    }

    private void ShowResident()
    {
        Presenter.Live()?.CreateActorAsync().Forget();
        OnPropertyChanged(nameof(HomeScreenLayeredModel));
        OnPropertyChanged(nameof(MenuCardMob));
        OnPropertyChanged(nameof(ShowCard));
    }

    private void ChangePlace(Action change)
    {
        var before = BackgroundName;
        change();
        if (BackgroundName != before)
            ShowPlaceAsync(placeChange.Begin(DestroyToken)).Forget();
    }

    private async Task ShowPlaceAsync(CancellationToken cancel)
    {
        Tween.CancelAll(placeGroup.SceneObject);
        await Tween.Alpha(placeGroup, 0, PlaceSeconds).WhenEnded;
        if (cancel.IsCancellationRequested)
            return;
        OnPropertyChanged(nameof(BackgroundName));
        await Wait.Until(() => place.CurrentObject is not null, cancel);
        _ = Tween.Alpha(placeGroup, 1, PlaceSeconds);
    }

    private void RefreshChoices()
    {
        Fill(LayeredModelCharacters, homeTachieService.GetCharacters(out var character));
        Fill(LayeredModelOutfits, homeTachieService.GetOutfits(out var outfit));
        OnPropertyChanged(nameof(HasOutfits));
        var background = selectedBackgroundIndex;
        Fill(Backgrounds, homeTachieService.GetBackgrounds(ref background));
        Fill(Cards, homeTachieService.GetCards(out var card));
        OnPropertyChanged(nameof(HasCards));
        // Only what is shown is marked: either a character or a card.
        var showsCard = ShowCard;
        (SelectedCharacterIndex, SelectedOutfitIndex, SelectedCardIndex, SelectedBackgroundIndex) = (showsCard ? -1 : character,
            showsCard ? -1 : outfit, showsCard ? card : -1, background);
    }

    private static void Fill<T>(ListModel<T> model, List<T> items)
    {
        model.Clear();
        items.ForEach(model.Add);
    }

    private async Task GreetAsync()
    {
        await homeTachieService.ResetStateTypeAsync(HomeScreenChatType.FirstHomeToday);
        await SpeakAsync(onEntering);
    }

    private async Task GiveThanksAsync(bool isChosen)
    {
        if (isChosen)
            await homeTachieService.ResetStateTypeAsync(HomeScreenChatType.Set);
        await Wait.Seconds(SecondsUntilThanks, DestroyToken);
        await SpeakAsync(HomeScreenChatType.Set);
    }

    private async Task SpeakAsync(params HomeScreenChatType[] types)
    {
        choosingWords++;
        try
        {
            await PrepareAsync();
            if (!IsHeard || Presenter.Live() is not { IsSpeaking: false } presenter || await presenter.StartScriptByType(types, () => IsHeard) is not { } said)
                return;
            (elapsedTime, owesGreeting) = (0, false);
            homeTachieService.SaveHomeScriptDialogue(said);
        }
        finally
        {
            choosingWords--;
        }
    }

    private void Display(bool customization)
    {
        if (customization != DisplayCustomization)
            speech.AnchoredPosition += new Vector2(0, customization ? AbovePanel : -AbovePanel);
        DisplayCustomization = customization;
        Fade(panel, customization);
        Fade(hud, !customization);
        // Whatever closes above the panel shows bar and header as the settings say.
        SceneObject.GetComponentInParent<NavigationBarAttachmentSettings>()?.HideNavBar = customization ? BooleanStack.On : BooleanStack.Off;
        SceneObject.GetComponentInParent<HudAttachmentOverrideSettings>()?.ShowPlayerHeader = customization ? BooleanStack.Off : BooleanStack.On;
        popupFactory.SetNavBarActive(!customization);
        messenger.Send(new HeaderVisibilityMessage(!customization));
    }

    private static void Fade(CanvasGroup group, bool show)
    {
        (group.Interactable, group.BlocksRaycasts) = (show, show);
        Tween.CancelAll(group.SceneObject);
        Tween.Alpha(group, show ? 1 : 0, PanelSeconds).Ease("OutCubic");
    }
}

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The resident of the home screen. Speaks on entering, when tapped, after a change and when it has been quiet for a while; the panel below
/// lets the player choose who waits, and where.
/// </summary>
public sealed class HomeTachie : ObservableComponent
{
    private const float TACHIE_CHECK_INTERVAL = 20;
    private const int Lines = 13;
    private const int VoiceClips = 6;
    private const float LineSeconds = 6;
    private const float PanelSeconds = 0.28f;

    private static readonly string[] looks = ["Smile", "Neutral", "Laugh", "Shy", "Smug", "Worried", "Surprised"];

    [Authored] private ActorImage resident = null!;
    [Authored] private CanvasGroup speech = null!;
    [Authored] private LocalizeTextEvent speaker = null!;
    [Authored] private LocalizeTextEvent line = null!;
    [Authored] private CanvasGroup hud = null!;
    [Authored] private CanvasGroup panel = null!;

    private HomeTachieService homeTachieService = null!;
    private PlayerDataService playerDataService = null!;
    private IAudioManager audioManager = null!;
    private IPopupFactory popupFactory = null!;
    private IMessenger messenger = null!;
    private AssetHandle<AudioClip> voice;
    private float elapsedTime;
    private int lastLine;
    private bool speaksOnArrival;
    private int selectedCharacterIndex = -1;
    private int selectedBackgroundIndex = -1;

    public string? HomeScreenLayeredModel => homeTachieService.LayeredModelNameOrPreview;
    public string BackgroundName => homeTachieService.GetBackgroundOrPreview.Address;
    public ListModel<MenuMonster> LayeredModelCharacters { get; } = [];
    public ListModel<MenuBackground> Backgrounds { get; } = [];
    public int SelectedCharacterIndex { get => selectedCharacterIndex; private set => SetProperty(ref selectedCharacterIndex, value); }
    public int SelectedBackgroundIndex { get => selectedBackgroundIndex; private set => SetProperty(ref selectedBackgroundIndex, value); }

    /// <summary>The panel of choices is open.</summary>
    public bool DisplayCustomization { get; private set; }

    [Inject]
    public void Constructor(
        HomeTachieService homeTachieService, PlayerDataService playerDataService, IAudioManager audioManager, IPopupFactory popupFactory, IMessenger messenger) =>
        (this.homeTachieService, this.playerDataService, this.audioManager, this.popupFactory, this.messenger) =
            (homeTachieService, playerDataService, audioManager, popupFactory, messenger);

    public void OnViewEntered()
    {
        Enabled = true;
        ShowResident();
        Speak();
    }

    public void OnViewReturned()
    {
        Enabled = true;
        ShowResident();
        Speak();
    }

    public void OnBackgroundView()
    {
        Enabled = false;
        FallSilent();
    }

    [Wired]
    public void UserTappedOnTachie() => Speak();

    [Wired]
    public void ShowCustomization()
    {
        RefreshChoices();
        Display(true);
    }

    /// <summary>Keeps what is shown, and tells the server.</summary>
    [Wired]
    public void DoSaveCostumization()
    {
        homeTachieService.SaveOverrideCustomizations();
        if (homeTachieService.UploadChanges())
            messenger.Send(new WarningNotificationMessage("HomeChosen"));
        Display(false);
        Speak();
    }

    [Wired]
    public void DoCancelCostumization()
    {
        homeTachieService.ResetOverrides();
        ShowResident();
        Display(false);
    }

    [Wired]
    public void OnSelectedCharacter(int index)
    {
        SelectedCharacterIndex = index;
        if (index >= 0 && index < LayeredModelCharacters.Count)
            SwapTachie(LayeredModelCharacters[index].Name);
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
        if (homeTachieService.GetActiveTachieFromCardOrCharacterOrPreview?.Name == name)
            return;
        homeTachieService.SetOverrideTachiePreviewByName(name);
        homeTachieService.SetOverrideShowCard(false);
        ShowResident();
    }

    public void SwapBackground(MenuBackground background)
    {
        homeTachieService.SetOverrideBackground(new(background.Name));
        OnPropertyChanged(nameof(BackgroundName));
    }

    /// <summary>The screen opens with the person in it, not only once it is open.</summary>
    protected override void OnAwake() => resident.Address = HomeScreenLayeredModel;

    protected override void OnUpdate()
    {
        if (speaksOnArrival && !resident.IsArriving)
            Speak();
        elapsedTime += Host.Time.Delta;
        if (elapsedTime > LineSeconds && speech.Alpha == 1)
            Fade(speech, false);
        if (elapsedTime < TACHIE_CHECK_INTERVAL)
            return;
        elapsedTime = 0;
        if (!DisplayCustomization)
            Speak();
    }

    protected override void OnBindingDestroyed() => Host.Part<AssetLibrary>().Release(voice);

    private void ShowResident()
    {
        FallSilent();
        resident.Address = HomeScreenLayeredModel;
        OnPropertyChanged(nameof(HomeScreenLayeredModel));
        OnPropertyChanged(nameof(BackgroundName));
    }

    private void RefreshChoices()
    {
        Fill(LayeredModelCharacters, homeTachieService.GetCharacters(out var character));
        var background = selectedBackgroundIndex;
        Fill(Backgrounds, homeTachieService.GetBackgrounds(ref background));
        (SelectedCharacterIndex, SelectedBackgroundIndex) = (character, background);
    }

    private static void Fill<T>(ListModel<T> model, List<T> items)
    {
        model.Clear();
        items.ForEach(model.Add);
    }

    /// <summary>Another line than the last, with a face and a voice. Whoever isn't there yet speaks on arrival.</summary>
    private void Speak()
    {
        elapsedTime = 0;
        speaksOnArrival = resident.IsArriving;
        if (speaksOnArrival)
            return;
        if (homeTachieService.GetActiveTachieFromCardOrCharacterOrPreview is not { CharacterName: { Length: > 0 } character })
            return;
        lastLine = (lastLine + Host.Random.Next(1, Lines)) % Lines;
        speaker.SetTableAndEntryFromPath($"Monsters/Char{character}Name");
        line.SetTableAndEntryFromPath($"Monsters/{character}OutingLine{lastLine + 1}");
        resident.Look = looks[Host.Random.Next(looks.Length)];
        Fade(speech, true);

        var library = Host.Part<AssetLibrary>();
        library.Release(voice);
        voice = library.Load<AudioClip>($"Line{Host.Random.Next(VoiceClips) + 1}_{character}");
        voice.WhenDone(loaded =>
        {
            if (loaded != voice || loaded.Result is not { } clip || !Enabled)
                return;
            audioManager.PlayAudioClip(clip, AudioChannelType.Voice, new() { stopExistingAudio = true });
            resident.Speak((float)clip.Length);
        });
    }

    private void FallSilent()
    {
        speaksOnArrival = false;
        Host.Part<AssetLibrary>().Release(voice);
        voice = default;
        audioManager.StopChannel(AudioChannelType.Voice);
        resident.FallSilent();
        Fade(speech, false);
    }

    private void Display(bool customization)
    {
        DisplayCustomization = customization;
        Fade(panel, customization);
        Fade(hud, !customization);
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

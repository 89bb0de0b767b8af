using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The training screen. Its routes differ in who is shown and whether anything can be changed.</summary>
/// <remarks>User objects: the owner (uid or profile), the character to show first, and a map that may hold the "TotalPower" to show.</remarks>
public sealed class TrainingView : UICanvasComponentView<TrainingViewModel>, IVisualCanvasBackButtonOverride, IComesBack
{
    private const float FacesFade = 100;

    [Authored] public bool ViewOnly;
    [Authored] private CanvasGroup defaultEquipableFrame = null!;
    [Authored] private CanvasGroup alternativeEquipableFrame = null!;
    [Authored] private SceneObject? toggleHUDOnButton;
    [Authored] private SceneObject[] hudElements = [];
    [Authored] private MonsterInstanceDetailsContentProvider? m_TrainingSelectionContentProvider;
    [Authored] private RectTransform faces = null!;

    /// <summary>Darkens the start of the row while more faces come before it.</summary>
    [Authored] private CanvasGroup facesBefore = null!;
    [Authored] private float fadeIn = 0.21f;
    [Authored] private float fadeOut = 0.09f;
    [Authored] private float fadeInDelay = 0.03f;
    [Authored] private float fadeOutDelay;
    private readonly LatestTask fades = new();
    [Inject] private FirstVisits visits = null!;
    private IPopupFactory popupFactory = null!;
    private bool showAlternativeEquipables;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public string? OwnPath => ViewModel.IsViewOnly ? null : $"Characters/Training?{ViewModel.Uid}&{ViewModel.Monster?.Name}";

    [Inject]
    public void Construct(IPopupFactory popups) => popupFactory = popups;

    public static Task<IVisualCanvasBase?> ShowViewOnlySelfAsync(
        PopupNavigation navigation, object uidOrUser, object? modelTypeOrMonster = null, Dictionary<string, object>? options = null) =>
        navigation.NavigateAsync("TrainingViewOnly", [uidOrUser, modelTypeOrMonster, options]);

    public static Task<IVisualCanvasBase?> ShowViewOnlyOtherPlayersAsync(
        PopupNavigation navigation, object uidOrUser, object? modelTypeOrMonster = null, Dictionary<string, object>? options = null) =>
        navigation.NavigateAsync("TrainingViewOnlyOthers", [uidOrUser, modelTypeOrMonster, options]);

    [Wired]
    public void OnSelectedElement(int index) => ViewModel.SelectModelType(index);

    public bool SelectModelType(int index) => ViewModel.SelectModelType(index);

    public void SetInitialIndex(int index) => ViewModel.InitialIndex = index;

    [Wired]
    public void DoShowRanking()
    {
        if (ViewModel.Monster is { } monster)
            InfoPopups.ShowRanking(monster, popupFactory);
    }

    [Wired]
    public void DoShowSkillsPopup()
    {
        if (ViewModel.Details is { } details)
            CharacterSkillsDetailsView.Show(popupFactory, details);
    }

    [Wired]
    public void DoShowStatsPopup()
    {
        if (ViewModel.Details is { } details)
            CharacterStatsDetailsView.Show(popupFactory, details);
    }

    [Wired]
    public void ShowProfile()
    {
        if (ViewModel.Details?.CharacterName is { } name)
            popupFactory.ShowPopupOnTopByAddressAsync("CharacterProfile", name).Forget();
    }

    [Wired]
    public void DoSelectCharacter() =>
        GenericCharacterSelectView.Show(popupFactory, ViewModel.Mobs, x => SelectForTraining(x.ModelType), ViewModel.CharacterSelectTitleKey);

    /// <summary>Equipment or spirits: there is room for one of them.</summary>
    [Wired]
    public void OnToggleEquipablesDisplay()
    {
        showAlternativeEquipables = !showAlternativeEquipables;
        SwapFramesAsync(fades.Begin(DestroyToken)).Forget();
    }

    private void ShowSpirits()
    {
        if (!showAlternativeEquipables)
            OnToggleEquipablesDisplay();
    }

    private void ShowEquipment()
    {
        if (toggleHUDOnButton.Live() is { ActiveSelf: true })
            OnToggleHud(true);
        showAlternativeEquipables = false;
        ShowNow(defaultEquipableFrame, true);
        ShowNow(alternativeEquipableFrame, false);
    }

    /// <summary>Shows or hides everything in front of the picture.</summary>
    [Wired]
    public void OnToggleHud(bool show)
    {
        var cancel = fades.Begin(DestroyToken);
        foreach (var element in hudElements)
        {
            if (element.GetComponent<CanvasGroup>() is not { } group)
            {
                element.SetActive(show);
                continue;
            }
            group.Interactable = group.BlocksRaycasts = show;
            FadeAsync(group, show, cancel).Forget();
        }
        toggleHUDOnButton.Live()?.SetActive(!show);
    }

    /// <summary>From the bare picture to the training, and only then out of it.</summary>
    public void GoBack()
    {
        if (toggleHUDOnButton.Live() is { ActiveSelf: true })
            OnToggleHud(true);
        else
            Messenger!.Send(new GoBackMessage());
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        toggleHUDOnButton.Live()?.SetActive(false);
        ShowEquipment();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.ReadOnlyOverride = ViewOnly;
        ViewModel.SpiritMissed += ShowSpirits;
        ViewModel.OtherShown += () => ScrollTo(ViewModel.CurrentIndex, seconds: 0.5f);
        switch (userObjects?.ElementAtOrDefault(0))
        {
            case string uid: ViewModel.InitializeUid(uid); break;
            case UserDataIncidental user: ViewModel.InitializeUserData(user); break;
        }
        switch (userObjects?.ElementAtOrDefault(1))
        {
            case string modelType: ViewModel.InitializeModelType(modelType); break;
            case Monster model: ViewModel.InitializeModel(model); break;
            case MonsterInstance character: ViewModel.InitializeMonsterInstance(character); break;
            case MonsterInstanceDetails details: ViewModel.InitializeMonsterInstance(details); break;
        }
        if ((userObjects?.ElementAtOrDefault(2) as IReadOnlyDictionary<string, object>)?.GetValueOrDefault("TotalPower") is long power)
            ViewModel.TotalPowerOverride = power;
        if (GetComponent<BesideList>() is not { } beside)
            return;
        beside.ListChanged += FollowList;
        FollowList();

        void FollowList() => ViewModel.IsBesidePeople = beside.List?.PopupCreationSettings?.Name == "Characters";
    }

    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (!ViewModel.IsViewOnly)
            visits.IntroduceAsync(this, "EquipAllTutorial", ClientVariable.TrainingExtraTutorialStatus,
                (int)TrainingExtraTutorialStatus.EquipAlldDone, ShowEquipment).Forget();
    }

    [Wired]
    public void FollowFaces() => facesBefore.Alpha = Math.Clamp(-faces.AnchoredPosition.X / FacesFade, 0, 1);

    protected override async Task OnFetchViewDataAsync()
    {
        await ViewModel.LoadAsync();
        ScrollTo(ViewModel.CurrentIndex, seconds: 0);
    }

    protected override void OnViewExit() => fades.Cancel();

    /// <summary>Another screen has led back here, with another character to show.</summary>
    protected override void OnViewReload(object?[]? userObjects)
    {
        if (!ViewModel.IsViewOnly && GetUserStringOrDefault(userObjects, 1) is { Length: > 0 } modelType)
            SelectForTraining(modelType);
    }

    private void SelectForTraining(string modelType)
    {
        for (var i = 0; i < ViewModel.Mobs.Count; i++)
        {
            if (ViewModel.Mobs[i].ModelType != modelType)
                continue;
            ViewModel.SelectModelType(i);
            ScrollTo(i, seconds: 0.5f);
            return;
        }
    }

    private void ScrollTo(int index, float seconds)
    {
        if (m_TrainingSelectionContentProvider.Live() is { ContentLayout: IContentLayoutScrollerAsync layout } list && index >= 0)
            layout.ScrollToAsync(list.SourceIndexToElementIndex(index), 0.5f, 0.5f, seconds, Maths.Easing.OutSine).Forget();
    }

    private async Task SwapFramesAsync(CancellationToken cancel)
    {
        var (current, next) = showAlternativeEquipables
            ? (defaultEquipableFrame, alternativeEquipableFrame)
            : (alternativeEquipableFrame, defaultEquipableFrame);
        current.Interactable = current.BlocksRaycasts = false;
        next.Interactable = next.BlocksRaycasts = true;
        // By keys, the focus moves on to the button that leads back, the last one.
        if (Host.Part<EventSystem>() is { ShowsFocus: true, Selected: { } pressed } events && pressed.Transform.IsChildOf(current.Transform)
            && next.SceneObject.GetComponentsInChildren<Button>() is [.., var back])
        {
            events.WalkTo(back.SceneObject);
        }
        await FadeAsync(current, false, cancel);
        await FadeAsync(next, true, DestroyToken);
    }

    private Task FadeAsync(CanvasGroup group, bool show, CancellationToken cancel) =>
        Animations.FadeVisualElementAsync(group, group.Alpha, show ? 1 : 0, show ? fadeIn : fadeOut, show ? fadeInDelay : fadeOutDelay, cancel);

    private static void ShowNow(CanvasGroup group, bool show)
    {
        group.Alpha = show ? 1 : 0;
        group.Interactable = group.BlocksRaycasts = show;
    }
}

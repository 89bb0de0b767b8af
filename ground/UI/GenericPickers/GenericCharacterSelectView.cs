using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class GenericCharacterSelectViewViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty] private ListModel<MonsterInstanceDetails> mobs = [];

    /// <summary>Of the table "UI".</summary>
    [ObservableProperty] private string titleKey = "";

    /// <summary>Somebody is looked for to take this place; cells then tell what that would bring.</summary>
    [ObservableProperty] private OpenPlace? openPlace;
    private Action<MonsterInstanceDetails>? onSelect;

    public void Initialize(ListModel<MonsterInstanceDetails> characters, Action<MonsterInstanceDetails>? selected, string title, OpenPlace? place) =>
        (Mobs, onSelect, TitleKey, OpenPlace) = (characters, selected, title, place);

    public void DoSelect(int index, Action onFinish) => OneTapSelect.ChooseAsync(Mobs.ElementAtOrDefault(index), onSelect, onFinish, popupFactory).Forget();
}

/// <summary>Lets the player choose one character, and closes.</summary>
/// <remarks>User objects: the characters, what to do with the chosen one, the key of the title if it should be another one, and the place that the chosen one takes.</remarks>
public sealed class GenericCharacterSelectView : UICanvasComponentView<GenericCharacterSelectViewViewModel>
{
    [Authored] public string defaultPopupTitleKey = "CampusCharacterSelectTitle";

    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <param name="popupFactory">Opens it.</param>
    /// <param name="characters">A ListModel is shown itself, any other list as a copy.</param>
    /// <param name="selected">Gets the chosen one, while the popup is still there.</param>
    /// <param name="titleKey">Of the table "UI".</param>
    /// <param name="place">Where the chosen one will stand, if powers shall be compared.</param>
    public static void Show(
        IPopupFactory popupFactory, IReadOnlyList<MonsterInstanceDetails> characters, Action<MonsterInstanceDetails> selected, string? titleKey = null, OpenPlace? place = null) =>
        popupFactory.ShowPopupOnTopAsync<GenericCharacterSelectView>(characters, selected, titleKey, place).Forget();

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoSelect(int index) => ViewModel.DoSelect(index, () => popupFactory.CloseThisPopupAsync(this).Forget());

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        OneTapSelect.RowsOf<MonsterInstanceDetails>(userObjects![0]),
        (Action<MonsterInstanceDetails>?)userObjects[1],
        GetUserObjectOrDefault<string>(userObjects, 2) ?? defaultPopupTitleKey,
        GetUserObjectOrDefault<OpenPlace>(userObjects, 3));
}

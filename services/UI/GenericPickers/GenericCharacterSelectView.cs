using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class GenericCharacterSelectViewViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty] private ListModel<MonsterInstanceDetails> mobs = [];

    /// <summary>Key of the string table "UI".</summary>
    [ObservableProperty] private string titleKey = "";
    private Action<MonsterInstanceDetails>? onSelect;

    public void Initialize(ListModel<MonsterInstanceDetails> characters, Action<MonsterInstanceDetails>? selected, string title) =>
        (Mobs, onSelect, TitleKey) = (characters, selected, title);

    public void DoSelect(int index, Action onFinish) => OneTapSelect.ChooseAsync(Mobs.ElementAtOrDefault(index), onSelect, onFinish, popupFactory).Forget();
}

/// <summary>Lets the player choose one character, and closes.</summary>
/// <remarks>User objects: the characters, what to do with the chosen one, and the key of the title if it should be another one.</remarks>
public sealed class GenericCharacterSelectView : UICanvasComponentView<GenericCharacterSelectViewViewModel>
{
    [Authored] public string defaultPopupTitleKey = "CampusCharacterSelectTitle";

    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <param name="popupFactory">Opens it.</param>
    /// <param name="characters">A ListModel is shown itself, any other list as a copy.</param>
    /// <param name="selected">Gets the chosen one, while the popup is still there.</param>
    /// <param name="titleKey">Of the table "UI".</param>
    public static void Show(
        IPopupFactory popupFactory, IReadOnlyList<MonsterInstanceDetails> characters, Action<MonsterInstanceDetails> selected, string? titleKey = null) =>
        popupFactory.ShowPopupOnTopAsync<GenericCharacterSelectView>(characters, selected, titleKey).Forget();

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoSelect(int index) => ViewModel.DoSelect(index, () => popupFactory.CloseThisPopupAsync(this).Forget());

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        OneTapSelect.RowsOf<MonsterInstanceDetails>(userObjects![0]),
        (Action<MonsterInstanceDetails>?)userObjects[1],
        GetUserObjectOrDefault<string>(userObjects, 2) ?? defaultPopupTitleKey);
}

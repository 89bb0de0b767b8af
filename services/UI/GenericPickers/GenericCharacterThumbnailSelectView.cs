/*
 * Shows a popup in which one tap on a character hands it to the caller. Show passes the list and
 * the callback as user objects, OnViewInitialize unpacks them into the view model, and a tap goes
 * from the view's DoSelect through the view model's to OneTapSelect.ChooseAsync, along with the
 * action that closes the popup.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class GenericCharacterThumbnailSelectViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty] private ListModel<MonsterSnapshotDetails> mobs = [];
    private Action<MonsterSnapshotDetails>? onSelect;

    public void Initialize(ListModel<MonsterSnapshotDetails> characters, Action<MonsterSnapshotDetails>? selected) => (Mobs, onSelect) = (characters, selected);

    /// <summary>
    /// An index outside the list gives the default value instead of throwing.
    /// </summary>
    public void DoSelect(int index, Action onFinish) => OneTapSelect.ChooseAsync(Mobs.ElementAtOrDefault(index), onSelect, onFinish, popupFactory).Forget();
}

/// <summary>Lets the player choose one character of a short list, and closes.</summary>
/// <remarks>User objects: the characters, and what to do with the chosen one.</remarks>
public sealed class GenericCharacterThumbnailSelectView : UICanvasComponentView<GenericCharacterThumbnailSelectViewModel>
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, IReadOnlyList<MonsterSnapshotDetails> characters, Action<MonsterSnapshotDetails> selected) =>
        popupFactory.ShowPopupOnTopAsync<GenericCharacterThumbnailSelectView>(characters, selected).Forget();

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoSelect(int index) => ViewModel.DoSelect(index, () => popupFactory.CloseThisPopupAsync(this).Forget());

    /// <summary>
    /// The positions must match those in Show: 0 is the list, 1 the callback. A null callback
    /// passes the cast, another type throws.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(OneTapSelect.RowsOf<MonsterSnapshotDetails>(userObjects![0]), (Action<MonsterSnapshotDetails>?)userObjects[1]);
}

using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class NameInputViewModel(INetworkService networkService, PopupFactory popupFactory, IShellPlayer player) : VisualViewModelBase
{
    /// <summary>The player's current name.</summary>
    public string Name => player.CustomName;

    public PopupFactory Popups => popupFactory;

    /// <summary>Sends the name as it was typed. The server checks it.</summary>
    /// <param name="onCompleted">Called when the server has taken the name. A refused name stays in the field, to be corrected.</param>
    public async Task UpdateNameRequestAsync(string name, Action onCompleted)
    {
        if (await networkService.Do(new UserSettingsRequest { NewName = name }).FetchGoodAsync<UserSettingsResponse>() is not null)
            onCompleted();
    }
}

/// <summary>Asks for the name that other players see.</summary>
public sealed class NameInputView : UICanvasComponentView<NameInputViewModel>
{
    [Authored] private TextField nameInput = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoUpdateName() => ViewModel.UpdateNameRequestAsync(nameInput.Text, () => ViewModel.Popups.CloseThisPopupAsync(this).Forget()).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => nameInput.Text = ViewModel.Name;

    protected override void OnViewEnter(object?[]? userObjects)
    {
        nameInput.Focus();
        ViewModel.Popups.OnTransitionCompleted += TakeKeys;
    }

    protected override void OnViewExit() => ViewModel.Popups.OnTransitionCompleted -= TakeKeys;

    /// <summary>Gives the keyboard back to the field when a notice has closed.</summary>
    private void TakeKeys()
    {
        if (ViewModel.Popups.AllPinnedPopups.Count == 0 && ReferenceEquals(ViewModel.Popups.GetCurrentPopup(), this))
            nameInput.Focus();
    }
}

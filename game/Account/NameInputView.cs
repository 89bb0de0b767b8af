using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class NameInputViewModel(INetworkService networkService, IPopupFactory popupFactory) : VisualViewModelBase
{
    public void UpdateName(string name) => UpdateNameRequestAsync(name, () => popupFactory.ClosePopupOnTopAsync().Forget()).Forget();

    /// <summary>Sends the name as it was typed: the server judges it.</summary>
    /// <param name="onCompleted">Called once, also when the name is refused or nothing comes back.</param>
    public async Task UpdateNameRequestAsync(string name, Action onCompleted)
    {
        try
        {
            await networkService.Do(new UserSettingsRequest { NewName = name }).FetchAsync<UserSettingsResponse>();
        }
        finally
        {
            onCompleted();
        }
    }
}

/// <summary>Asks for the name that other players see.</summary>
public sealed class NameInputView : UICanvasComponentView<NameInputViewModel>
{
    [Authored] private TextField nameInput = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoUpdateName() => ViewModel.UpdateName(nameInput.Text);

    protected override void OnViewEnter(object?[]? userObjects) => nameInput.Focus();

    protected override void OnViewReturn() => nameInput.Focus();
}

using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class NameInputViewModel(INetworkService networkService, IPopupFactory popupFactory, IShellPlayer player) : VisualViewModelBase
{
    /// <summary>As others see it now.</summary>
    public string Name => player.CustomName;

    public void UpdateName(string name) => UpdateNameRequestAsync(name, () => popupFactory.ClosePopupOnTopAsync().Forget()).Forget();

    /// <summary>Sends the name as it was typed: the server judges it.</summary>
    /// <param name="onCompleted">Called when the server has taken the name. One that is refused stays where it was typed, to be mended.</param>
    public async Task UpdateNameRequestAsync(string name, Action onCompleted)
    {
        if (await networkService.Do(new UserSettingsRequest { NewName = name }).FetchAsync<UserSettingsResponse>() is { IsErroredOrMaintenance: false })
            onCompleted();
    }
}

/// <summary>Asks for the name that other players see.</summary>
public sealed class NameInputView : UICanvasComponentView<NameInputViewModel>
{
    [Authored] private TextField nameInput = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoUpdateName() => ViewModel.UpdateName(nameInput.Text);

    protected override void OnViewInitialize(object?[]? userObjects) => nameInput.Text = ViewModel.Name;

    protected override void OnViewEnter(object?[]? userObjects) => nameInput.Focus();

    protected override void OnViewReturn() => nameInput.Focus();
}

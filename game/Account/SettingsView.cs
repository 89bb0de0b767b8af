using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sound, language, which notifications the player gets, and the end of the account.</summary>
public sealed class SettingsView : UICanvasComponentView<SettingsViewModel>
{
    [Authored] private Slider master = null!;
    [Authored] private Slider bgm = null!;
    [Authored] private Slider sfx = null!;
    [Authored] private Slider voice = null!;
    [Authored] private SwitchToggle earthquake = null!;
    [Authored] private SwitchToggle ssrGet = null!;
    [Authored] private SwitchToggle notification = null!;
    [Inject] private IPopupFactory popups = null!;
    [Authored] private SwitchToggle fullScreen = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoDeleteAccount() => ViewModel.DeleteAccountAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(master, bgm, sfx, voice, earthquake, ssrGet, notification);
        ViewModel.OnRefused = () => popups.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var display = Host.Part<Display>();
        fullScreen.SetToggleStart(display.IsFullScreen);
        fullScreen.onToggle.AddListener(SetFullScreen);
        display.FullScreenChanged += fullScreen.SetToggleStart;
    }

    protected override void OnDisabled()
    {
        Host.Part<Display>().FullScreenChanged -= fullScreen.SetToggleStart;
        fullScreen.onToggle.RemoveListener(SetFullScreen);
        base.OnDisabled();
    }

    private void SetFullScreen(bool isFull) => Host.Part<Display>().IsFullScreen = isFull;
}

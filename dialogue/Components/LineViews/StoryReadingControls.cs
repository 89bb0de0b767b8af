using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The reader's hands on a story. A tap anywhere reads on: it completes a line that is still being written, and leaves one that can be
/// read. The interface can be put away to look at the picture; the story waits, and any tap or key brings everything back.
/// </summary>
public sealed class StoryReadingControls : Component, IPointerClick, IKeyHandler, IGoesOn
{
    private const float HideTime = 0.2f;

    [Authored] private DialogueScriptPlaybackLineView lineView = null!;
    [Authored] private DialogueScriptPlaybackLogView? logView;

    /// <summary>All that can be put away.</summary>
    [Authored] private CanvasGroup controls = null!;

    /// <summary>The shade behind the buttons at the top, which makes them visible on a white stage. It is hidden with them.</summary>
    [Authored] private CanvasGroup? shade;

    /// <summary>Shown while the story reads on by itself.</summary>
    [Authored] private SceneObject? autoLight;
    private bool isHidden;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            Tap();
    }

    [Wired]
    public void Tap()
    {
        if (logView is { IsLogActive: true })
            return;
        if (isHidden)
        {
            ShowControls(true);
            return;
        }
        // Its voice or its pause still runs; a player who has read the line needn't tap twice.
        var isOnlyResting = lineView is { IsTextShown: true, IsPresenting: true };
        lineView.UserRequestedViewAdvancement();
        if (isOnlyResting)
            lineView.UserRequestedViewAdvancement();
    }

    /// <summary>Only while nothing else can be seen: then it is selected itself.</summary>
    bool IKeyHandler.OnKey(KeyInput key)
    {
        if (!isHidden || key.Key >= Key.F1 && key.Key <= Key.F12)
            return false;
        if (key is { IsDown: true, IsRepeat: false })
            ShowControls(true);
        return true;
    }

    [Wired]
    public void HideControls()
    {
        ShowControls(false);
        Host.Part<EventSystem>().Selected = SceneObject;
    }

    protected override void OnEnabled()
    {
        Host.Part<EventSystem>().KeyPressed += OnKey;
        Host.Part<EventSystem>().Back += GoBack;
    }

    protected override void OnDisabled()
    {
        Host.Part<EventSystem>().KeyPressed -= OnKey;
        Host.Part<EventSystem>().Back -= GoBack;
        lineView.Presenter.Live()?.UnBlockContinue(this);
    }

    protected override void OnUpdate()
    {
        autoLight?.SetActive(lineView.AutoAdvance);
        var events = Host.Part<EventSystem>();
        if (logView is { IsLogActive: true } && events.Selected?.Transform.IsChildOf(controls.Transform) == true)
            events.Selected = null;
    }

    private void OnKey(KeyInput key)
    {
        if (key is not { IsDown: true, IsRepeat: false, Key: Key.Enter or Key.Space } || logView is { IsLogActive: true })
            return;
        Tap();
        Host.Part<EventSystem>().IsKeyUsed = true;
    }

    /// <summary>
    /// Closes the log, shows the interface again, or takes the ring off a button, so that Enter reads on; else opens the log, which has the button to leave.
    /// One key alone never leaves the story.
    /// </summary>
    private void GoBack()
    {
        if (!IsOnTop())
            return;
        if (isHidden)
            ShowControls(true);
        else if (logView is { IsLogActive: true })
            logView.DoLogClose();
        else if (Host.Part<EventSystem>() is { ShowsFocus: true, Selected: { } marked } events && marked.Transform.IsChildOf(controls.Transform)
            && marked.GetComponent<DialogueOptionPlaybackView>() is null)
        {
            events.Selected = null;
        }
        else
        {
            logView?.DoToggleLog();
        }
    }

    /// <summary>Otherwise the key was meant for a popup above the story.</summary>
    private bool IsOnTop() => Host.Part<EventSystem>().Hit(Host.Part<GameScreen>().Size / 2) is { } top && top.Object.Transform.IsChildOf(Transform);

    private void ShowControls(bool show)
    {
        isHidden = !show;
        (controls.Interactable, controls.BlocksRaycasts) = (show, show);
        Tween.Alpha(controls, show ? 1 : 0, HideTime);
        if (shade is not null)
            Tween.Alpha(shade, show ? 1 : 0, HideTime);
        if (show)
        {
            lineView.Presenter.Live()?.UnBlockContinue(this);
            // The next Enter reads on, and an arrow begins where the player was.
            if (Host.Part<EventSystem>() is var events && ReferenceEquals(events.Selected, SceneObject))
                events.Selected = null;
        }
        else
            lineView.Presenter.Live()?.BlockContinue(this);
    }
}

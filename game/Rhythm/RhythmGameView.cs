using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The screen in which one song is played. User object: the level's name.</summary>
public sealed class RhythmGameView : UICanvasComponentView<RhythmGameViewModel>, IVisualCanvasBackButtonOverride, IRhythmStage
{
    [Authored] private RhythmGame rhythmGame = null!;
    [Authored] private CanvasGroup loadingScreen = null!;
    [Authored] private AudioSource songAudioSource = null!;
    [Authored] private AudioSource sfxAudioSource = null!;
    [Authored] private SceneObject pauseScreenParent = null!;

    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public RhythmGame Game => rhythmGame;
    public event Action<int>? AttemptEnded;

    /// <summary>Plays a level and returns when its screen has closed.</summary>
    /// <returns>The most stars of all attempts; null if the song couldn't be played, so that there is no result to report.</returns>
    public static Task<int?> ShowAsync(IPopupFactory popups, string level) => RhythmStages.PlayAsync(popups, level);

    public async Task<int?> WaitForStarsAsync() => await rhythmGame.WaitForResultAsync();

    public static void Show(IPopupFactory popups, string level) => popups.ShowPopupOnTopAsync<RhythmGameView>(level).Forget();

    /// <summary>Opens or closes the pause. It does nothing during a count-in, a fall or the result.</summary>
    [Wired]
    public void GoBack()
    {
        if (pauseScreenParent.ActiveSelf)
        {
            pauseScreenParent.SetActive(false);
            rhythmGame.Resume();
        }
        else if (!rhythmGame.Paused)
        {
            rhythmGame.Pause();
            pauseScreenParent.SetActive(true);
            Host.Part<EventSystem>().Focus.LookForPlace();
        }
    }

    [Wired]
    public void DoRestart()
    {
        pauseScreenParent.SetActive(false);
        rhythmGame.Restart();
    }

    [Wired]
    public void DoQuit()
    {
        rhythmGame.Quit();
        popups.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        rhythmGame.Finished += x => AttemptEnded?.Invoke(x.Stars);
        OpenAsync(GetUserObjectOrDefault<string>(userObjects, 0) ?? "").Forget();
    }

    private async Task OpenAsync(string level)
    {
        if (!await ViewModel.InitializeAsync(rhythmGame, level, songAudioSource, sfxAudioSource))
        {
            if (!IsDestroyed)
                DoQuit();
            return;
        }
        _ = Tween.Alpha(loadingScreen, 0, 1).Then(() => loadingScreen.BlocksRaycasts = false);
        await rhythmGame.DelayThenResumeAsync();
    }
}

using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shown while the game starts. It needs no texts and no assets of other services, which are not there yet.</summary>
public sealed class LoadingScreenView
    : UICanvasView<LoadingScreenViewModel>, IRecipient<GameInitializationDoneMessage>, IRecipient<GameInitialSoundSettingsSet>,
        IRecipient<GameInitializationProgressMessage>
{
    private const float FirstFade = 0.5f;
    private const float Fade = 0.25f;

    [Authored] private CanvasGroup loadingCanvasGroup = null!;

    /// <summary>Only fades out. It comes over the same title, whose name would pale for a moment below a fading picture.</summary>
    [Authored] private CanvasGroup title = null!;
    [Authored] private List<AudioClip> loadingVoices = [];
    [Authored] private RectTransform progress = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public void ShowLoading(bool show) => FadeTo(show ? 1 : 0, Fade);

    /// <summary>There is nowhere to go back to yet.</summary>
    public override bool PreventGlobalBackInput() => true;

    public void Receive(GameInitializationDoneMessage message) => ShowLoading(false);

    public void Receive(GameInitialSoundSettingsSet message)
    {
        if (loadingVoices.Count > 0)
            ViewModel.PlayLoadingScrenVoice(loadingVoices[Host.Random.Next(loadingVoices.Count)]);
    }

    public void Receive(GameInitializationProgressMessage message) => ShowProgress(progress, message.Part);

    /// <summary>Never shorter than its round ends.</summary>
    public static void ShowProgress(RectTransform bar, float part) => bar.AnchorMax = new(Math.Max(part, 0.03f), 1);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        loadingCanvasGroup.Alpha = 0;
        FadeTo(1, FirstFade);
    }

    private void FadeTo(float alpha, float seconds)
    {
        title.IgnoreParentGroups = alpha == 1;
        Tween.CancelAll(loadingCanvasGroup.SceneObject);
        Tween.Alpha(loadingCanvasGroup, alpha, seconds);
    }
}

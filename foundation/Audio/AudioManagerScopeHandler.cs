using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Gives a screen an audio scope of its own, whose priority is the screen's place in the stack of screens, and starts its music.
/// On an object that isn't a screen, the scope is below those of all screens.
/// </summary>
public sealed class AudioManagerScopeHandler : Component
{
    [Authored] private bool CreateScopeOnStart = true;
    [Authored(Optional = true)] private AssetReference<AudioClip> OnStartBGMIntro = new();
    [Authored(Optional = true)] private AssetReference<AudioClip> OnStartBGM = new();
    [Authored] private float fadeIn = AudioManagerConstants.FadeDefaultTime;
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private IPopupFactory popupFactory = null!;
    private IAudioScope? audioScope;

    /// <summary>Returns the screen's scope. The first call creates it and starts the screen's music.</summary>
    public IAudioScope CreateOrGetScope()
    {
        if (audioScope is not null)
            return audioScope;
        var depth = GetComponent<IVisualBase>() is { } view ? popupFactory.GetStackDepthForPopup(view) : -1;
        audioScope = audioManager.CreateScope(depth, SceneObject);
        PlayOnStartBGMIfExists().Forget();
        return audioScope;
    }

    public async Task PlayOnStartBGMIfExists()
    {
        if (audioScope is not { } scope || !OnStartBGM.IsSet)
            return;
        var loading = OnStartBGM.LoadOrGetAsync();
        var intro = OnStartBGMIntro.IsSet ? await OnStartBGMIntro.LoadOrGetAsync().WaitAsync() : null;
        if (await loading.WaitAsync() is not { } music)
            return;
        scope.Play(music, AudioChannelType.BGM, new()
        {
            resumeExisting = true,
            LoopForever = true,
            fadeIn = fadeIn,
            prePlay = intro,
        });
    }

    protected override void OnStarted()
    {
        if (!CreateScopeOnStart || audioScope is not null)
            return;
        if (GetComponent<IVisualBase>() is { } view)
            view.WhenInitialized(CreateScope);
        else
            CreateScope();
    }

    protected override void OnDestroyed()
    {
        GetComponent<IVisualBase>()?.RemoveInitializeListener(CreateScope);
        audioManager?.ReleaseScope(audioScope);
        OnStartBGM.ReleaseAsset();
        OnStartBGMIntro.ReleaseAsset();
    }

    private void CreateScope() => CreateOrGetScope();
}

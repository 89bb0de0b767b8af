using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Plays one of several films in an image, with its sound on the game's own channels, above that of every screen.
/// Callers must stop a film before they play the next one.
/// </summary>
public sealed class VideoLoader : Component
{
    private const int ScopePriority = 9999;

    /// <summary>Seconds after which a film that doesn't begin counts as over.</summary>
    private const float LongestPreparation = 10;

    [Authored] private List<string> clipNames = [];
    [Authored] private List<Color> startColors = [];
    [Authored] private VideoPlayer player = null!;
    [Authored] private RawImage renderToTexture = null!;
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private ILogger logger = null!;

    private readonly Dictionary<string, AssetHandle<VideoClip>> loadedVideos = [];
    private RenderTexture? renderTexture;
    private Routine? playing;
    private IAudioScope? audioscope;
    private AudioUnit? reservedAudioUnit;
    private int currentIndex;
    private Action<VideoPlayer>? ended;

    public static bool CanPlayAssetVideo => !OperatingSystem.IsAndroid() || OperatingSystem.IsAndroidVersionAtLeast(29);

    /// <summary>Adds a callback for every end of a film, including each round of a loop, and for a film that can't be played.</summary>
    public void RegisterListener(Action<VideoPlayer> listener) => ended += listener;

    public void UnregisterListener(Action<VideoPlayer> listener) => ended -= listener;

    public void StartAudioScope() => audioscope = audioManager.CreateScope(ScopePriority, SceneObject);

    /// <summary>Shows the initial colour of a film until the film begins.</summary>
    public void Prepare(int index)
    {
        currentIndex = index;
        renderToTexture.Color = index < startColors.Count ? startColors[index] : Color.White;
    }

    public void Play(int index, bool isLooping, bool forceCreateNewTexture)
    {
        if (!CanPlayAssetVideo)
            return;
        if (audioscope is null)
            StartAudioScope();
        playing ??= StartRoutine(PlayClip(index, isLooping, forceCreateNewTexture));
    }

    public void Stop(bool hideRenderTexture, bool stopAudioScope)
    {
        playing?.Stop();
        playing = null;
        LeaveLostSource();
        player.IsMuted = true;
        renderToTexture.Enabled = !hideRenderTexture;
        player.Pause();
        player.Frame = 0;
        player.Stop();
        if (hideRenderTexture)
            player.TargetTexture?.Release();

        if (!stopAudioScope || audioscope is null)
            return;
        reservedAudioUnit?.Stop(0);
        LeaveLostSource();
        audioManager.ReleaseScope(audioscope);
        audioscope = null;
    }

    public void SetLoop(bool isLooping) => player.IsLooping = isLooping;

    public void PlaySFX(AudioClip clip, bool loopForever) => PlayAudio(clip, loopForever, AudioChannelType.SFX, 0);

    public void PlayAudio(AudioClip clip, bool loopForever, AudioChannelType channel, float fadeOutTime)
    {
        if (audioscope is null)
            StartAudioScope();
        audioManager.PlayAudioClip(clip, channel, new() { stopExistingAudio = true, LoopForever = loopForever, fadeOut = fadeOutTime }, audioscope);
        LeaveLostSource();
    }

    /// <summary>Whether the film that plays now is seen.</summary>
    public bool HasPicture => player.HasPicture && renderToTexture.Enabled;

    protected override void OnStarted()
    {
        player.PlayOnAwake = false;
        player.ClipEnded += TellEnd;
        player.Failed += TellFailure;
        renderToTexture.Enabled = playing is not null && renderToTexture.Enabled;
        Prepare(currentIndex);
        foreach (var address in clipNames)
            Load(address);
    }

    protected override void OnDestroyed()
    {
        playing?.Stop();
        playing = null;
        foreach (var handle in loadedVideos.Values)
            Host.Part<AssetLibrary>().Release(handle);
        loadedVideos.Clear();
        renderTexture?.Dispose();
    }

    private IEnumerator PlayClip(int index, bool isLooping, bool forceCreateNewTexture)
    {
        // The last picture of the former film stays until the first picture of this one.
        if (!renderToTexture.Enabled || renderToTexture.Texture is null)
            Prepare(index);
        player.IsMuted = false;
        if (reservedAudioUnit is not { IsActive: true })
            reservedAudioUnit = audioscope!.Reserve(AudioChannelType.BGM, default);
        player.AudioOutput = reservedAudioUnit?.Source;
        player.Frame = 0;
        if (renderTexture is null || forceCreateNewTexture)
            CreateTexture();
        player.TargetTexture = renderTexture;
        player.IsLooping = isLooping;

        var address = clipNames[index];
        var handle = Load(address);
        while (!handle.IsDone)
            yield return null;
        if (handle.Result is not { } clip)
        {
            logger.LogError(nameof(VideoLoader), $"Failed to load the asset {address}.");
            ended?.Invoke(player);
            yield break;
        }

        player.Clip = clip;
        player.Prepare();
        for (var waited = 0f; !player.IsPrepared; waited += Host.Time.UnscaledDelta)
        {
            if (waited > LongestPreparation)
            {
                logger.LogError(nameof(VideoLoader), $"The film {address} doesn't begin.");
                ended?.Invoke(player);
                yield break;
            }
            yield return null;
        }

        renderToTexture.Color = Color.White;
        renderToTexture.Texture = renderTexture;
        player.Play();
        while (player.IsPlaying && !player.HasPicture)
            yield return null;
        renderToTexture.Enabled = true;
        while (player.IsPlaying)
            yield return null;
    }

    /// <summary>Disconnects the player from a source whose sound has stopped, because the manager uses that source for other sounds.</summary>
    private void LeaveLostSource()
    {
        if (reservedAudioUnit is { IsActive: false })
            player.AudioOutput = null;
    }

    private AssetHandle<VideoClip> Load(string address)
    {
        if (!loadedVideos.TryGetValue(address, out var handle) || handle.IsDone && handle.Result is null)
            loadedVideos[address] = handle = Host.Part<AssetLibrary>().Load<VideoClip>(address);
        return handle;
    }

    /// <summary>Replaces the texture. The former one is disposed first, because it is as large as the screen.</summary>
    private void CreateTexture()
    {
        renderToTexture.Texture = null;
        renderToTexture.Enabled = false;
        renderTexture?.Dispose();
        var (width, height) = CameraUtility.ReferenceResolution;
        renderTexture = new(width, height) { Name = "RenderTextureStageVideo" };
        renderTexture.Create();
    }

    private void TellEnd(VideoPlayer at) => ended?.Invoke(at);

    private void TellFailure(VideoPlayer at, string why) => ended?.Invoke(at);
}

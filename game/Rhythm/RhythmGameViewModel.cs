using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RhythmGameViewModel(
    ILogger logger, IPopupFactory popups, IAudioManager audio, PlayerSave save, AccountVariables variables, HomeChoice homeChoice)
    : VisualViewModelBase
{
    private bool isSilenced;

    /// <summary>True once song and notes have loaded.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanPause))] private bool loaded;
    [ObservableProperty] private string nameKey = "";

    public bool CanPause => Loaded && DoneTutorial;

    /// <summary>The character who runs: the one on the home screen.</summary>
    public string Runner => homeChoice.MenuCharacterName ?? "";
    public string RunnerIcon => homeChoice.MenuCharacterMob?.CharacterName + "ChatIcon";

    /// <summary>False during the tour, in which the player can't leave a song.</summary>
    public bool DoneTutorial => variables.TutorialStatus is TutorialStatus.None or >= TutorialStatus.TowerBonusDone;

    /// <returns>False if the level can't be played; the player has seen a message.</returns>
    public async Task<bool> InitializeAsync(RhythmGame game, string level, AudioSource song, AudioSource effects)
    {
        NameKey = level + "Name";
        var (data, clip) = await LoadAsync(level);
        if (game.IsDestroyed)
            return false;
        if (data is null || clip is null)
        {
            await popups.ShowWarningPopupOnTopForKeyAsync("RhythmLoadingError", waitForClose: true);
            return false;
        }
        var settings = save.Data?.GameSettings ?? new();
        song.Volume = settings.MasterVolume * settings.BgmVolume;
        effects.Volume = settings.MasterVolume * settings.SfxVolume;
        song.Clip = clip;
        Silence(true);
        game.Initialize(data, song, effects);
        Loaded = true;
        return true;
    }

    public override void OnViewModelDestroyed()
    {
        Silence(false);
        base.OnViewModelDestroyed();
    }

    private async Task<(RhythmSaveData? Level, AudioClip? Song)> LoadAsync(string level)
    {
        // Without a level there is nothing to load.
        if (level.Length == 0)
            return default;
        if (await LoadAssetAssetAsync<TextAsset>(level) is not { } text)
        {
            logger.LogError("Rhythm Game", $"Level {level} not found");
            return default;
        }
        try
        {
            var data = CommonUtils.Deserialize<RhythmSaveData>(text.Text);
            var song = data?.AudioAssetPath is { Length: > 0 } address ? await LoadAssetAssetAsync<AudioClip>(address) : null;
            if (song is null)
                logger.LogError("Rhythm Game", $"Song {data?.AudioAssetPath} not found");
            return (data, song);
        }
        catch (System.Text.Json.JsonException e)
        {
            logger.LogError("Rhythm Game", $"Level {level} can't be read: {e.Message}");
            return default;
        }
    }

    /// <summary>Turns the game's other sound off. Song and effects don't go through the mixer's groups.</summary>
    private void Silence(bool silent)
    {
        if (isSilenced == silent)
            return;
        isSilenced = silent;
        audio.SetVolume(AudioChannelType.Master, silent ? 0 : save.Data?.GameSettings?.MasterVolume ?? 1);
    }
}

/*
 * Carries out the BGM, SFX and VOICE commands of a story. The music and effect handlers start a
 * routine on the AudioPlaybackController: a stop is passed on at once, anything else waits for the
 * loader, gathers the command's words into AudioUnitSettings and asks the controller to play. The
 * voice handler only leaves values on the presenter, so its command has to come before the line
 * that it is meant for.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class BGMPlaybackCommandHandler(
    BGMCommandKey key, AudioPlaybackController audioPlaybackController, BGMCommandLoader loader) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = audioPlaybackController.StartRoutine(Playback_BGM(command));
        return true;
    }

    private IEnumerator Playback_BGM(DialogueCommand command)
    {
        var music = command.ValueAt(0, null);
        if (command.ContainsKV(BGMCommandKey.BGM_STOP_NAME))
        {
            // FADE is the length of the fade-out here and 1 if it isn't given, whereas it is the
            // fade-in when music starts.
            audioPlaybackController.StopBGM(music, command.ParseFloatForKey(BGMCommandKey.BGM_FadeParamPrefix, 1));
            yield break;
        }

        // Has to come before PlayBGM, which looks clips up by their key and returns without a
        // sound if the main one isn't there.
        yield return loader.LoadMissing(command, Presenter);
        // Music has a loopTimes of -1 unless REPEAT says otherwise, and lower numbers are raised
        // to that: REPEAT=2 gives 2, REPEAT=-5 gives -1.
        var settings = new AudioUnitSettings
        {
            resumeExisting = command.ParseBoolForKey(BGMCommandKey.RESUME_EXISTING, true),
            delay = command.ParseFloatForKey(BGMCommandKey.BGM_DELAY_PARAM, 0),
            loopTimes = command.NullableIntForKey(BGMCommandKey.BGM_REPEAT_PARAM) is { } times ? Math.Max(times, -1) : -1,
            fadeIn = command.ParseFloatForKey(BGMCommandKey.BGM_FadeParamPrefix, 1),
            fadeOut = command.ParseFloatForKey(BGMCommandKey.BGM_FadeOutParamPrefix, 0),
            overrideVolume = AudioCommands.VolumeOf(command, BGMCommandKey.OverrideRelativeVolume),
        };
        audioPlaybackController.PlayBGM(
            music, command.ParseBoolForKey(BGMCommandKey.BGM_CROSSFADE_PARAM, true), settings,
            BGMCommandLoader.GetIntroAudioKey(command), BGMCommandLoader.GetOutroAudioKey(command));
    }
}

public sealed class SFXPlaybackCommandHandler(
    SFXCommandKey key, AudioPlaybackController audioController, SFXCommandLoader loader) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = audioController.StartRoutine(Playback_SFX(command));
        return true;
    }

    private IEnumerator Playback_SFX(DialogueCommand command)
    {
        var effect = SFXCommandLoader.GetSFXAudioKey(command);
        if (command.ContainsKV(SFXCommandKey.STOP))
        {
            audioController.StopSFX(effect, command.ParseFloatForKey(SFXCommandKey.FADEOUT, 0));
            yield break;
        }

        yield return loader.LoadMissing(command, Presenter);
        // LOOP wins over REPEAT, which isn't even read beside it. With neither, loopTimes is 0,
        // where music would get -1.
        var settings = new AudioUnitSettings
        {
            resumeExisting = command.ContainsKV(SFXCommandKey.RESUME_EXISTING),
            delay = command.ParseFloatForKey(SFXCommandKey.DELAY, 0),
            loopTimes = command.ContainsKV(SFXCommandKey.LOOP) ? -1 : command.ParseIntForKey(SFXCommandKey.REPEAT, 0),
            fadeIn = command.ParseFloatForKey(SFXCommandKey.FADEIN, 0),
            fadeOut = command.ParseFloatForKey(SFXCommandKey.FADEOUT, 0),
            overrideVolume = AudioCommands.VolumeOf(command, SFXCommandKey.OVERRIDE_VOLUME),
        };
        audioController.PlaySFX(effect, SFXCommandLoader.GetSFXIntroAudioKey(command), SFXCommandLoader.GetSFXOutroAudioKey(command), settings);
    }
}

/// <summary>Plays nothing itself: the presenter gives the voice and the speakers to the next line.</summary>
public sealed class VoicePlaybackCommandHandler(
    VoiceCommandKey key, VoiceCommandLoader loader, AudioPlaybackController audioPlayback) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        // One handler serves both words. OVERRIDESPEAKER is done on the spot and leaves no routine
        // to wait for.
        if (command.EqualsAliasName(VoiceCommandKey.OVERRIDE_SPEAKER_COMMAND_NAME))
            OverrideSpeakers(command);
        else
            routine = audioPlayback.StartRoutine(VoiceRoutine(command));
        return true;
    }

    private void OverrideSpeakers(DialogueCommand command)
    {
        var speakers = Presenter.SpeakersOverride.Value;
        speakers?.Clear();
        speakers?.AddRange(command.ToArrayOrEmpty(0));
    }

    private IEnumerator VoiceRoutine(DialogueCommand command)
    {
        // Each VOICE sets all four values, so nothing lingers from an earlier one: without DELAY
        // the delay is 0, without VOLUME the volume is null.
        Presenter.VoiceOverride.Value = VoiceCommandLoader.GetVoiceAssetKey(command);
        Presenter.VoiceDelayOverride.Value = command.ParseFloatForKey(VoiceCommandKey.DELAY, 0);
        Presenter.IsVoiceHanyo.Value = command.ContainsKV(VoiceCommandKey.HANYO);
        Presenter.VoiceVolumeOverride.Value = command.NullableFloatForKey(VoiceCommandKey.OVERRIDE_VOLUME);
        yield return loader.LoadMissing(command, Presenter);
    }
}

file static class AudioCommands
{
    /// <summary>
    /// Null means that the command doesn't touch the volume, which has to stay distinct from a
    /// written VOLUME=0.
    /// </summary>
    public static float? VolumeOf(DialogueCommand command, string word) => command.ContainsKV(word) ? command.ParseFloatForKey(word, 0) : null;
}

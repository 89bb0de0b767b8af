using Nightlore.Engine;

namespace Nightlore;

/// <summary>What commands set for the next line.</summary>
public abstract partial class DialogueScriptPresenterBase
{
    public StringPlaybackValue NameTagOverride { get; } = new(nameof(NameTagOverride), null);
    public StringPlaybackValue VoiceOverride { get; } = new(nameof(VoiceOverride), null);
    public FloatPlaybackValue VoiceDelayOverride { get; } = new(nameof(VoiceDelayOverride), 0);
    public BoolPlaybackValue IsVoiceHanyo { get; } = new(nameof(IsVoiceHanyo), false);
    public PlaybackValue<float?> VoiceVolumeOverride { get; } = new(nameof(VoiceVolumeOverride), null);
    public PlaybackList<string> SpeakersOverride { get; } = new(nameof(SpeakersOverride));
    public ReplayRecorderHandler ReplayHandle { get; private set; }

    /// <summary>Names the speaker and gives the line its voice.</summary>
    public virtual void OnModifyLocalizedLine(DialogueLocalizedLine line)
    {
        ApplyNameTag(line);
        ApplyVoice(line);
        if (SpeakersOverride.Value is { Count: > 0 } speakers)
        {
            line.Speakers = [.. speakers];
            speakers.Clear();
        }
    }

    public virtual void OnLineContinuedAfterDismiss()
    {
        NameTagOverride.Value = null;
        VoiceOverride.Value = null;
        VoiceDelayOverride.Value = 0;
    }

    protected virtual void OnInitializeCommands()
    {
        // Before anything joins the recorder: what joins while it is off takes no part.
        DialogueRunner.ScriptPlayer.Enabled = IsRecordingWanted;
        ReplayHandle = CreateReplayRecorderHandler(GetType().Name, SceneObject, WriteSnapshot, ReadSnapshot);
        AddCommandHandler(new WaitPlaybackCommandHandler(CreateCommandKey<WaitCommandKey>()));
        AddCommandHandler(new SaveVariablePlaybackCommandHandler(CreateCommandKey<SaveVariableCommandKey>()));
        AddCommandHandler(new NameTagPlaybackCommandHandler(CreateCommandKey<NameTagCommandKey>()));
    }

    private void ApplyNameTag(DialogueLocalizedLine line)
    {
        if (NameTagOverride.Value is not { Length: > 0 } tag || tag == DialogueScriptConstants.OverrideNameTagNAR)
        {
            line.LocalizedActorName = line.NameTag = DialogueScriptConstants.OverrideNameTagNAR;
            return;
        }
        line.LocalizedActorName = LineProvider.ApplyPlayerNameSubstitution(LineProvider.GetLocalizedString(tag) ?? tag);
        line.NameTag = tag;
    }

    private void ApplyVoice(DialogueLocalizedLine line)
    {
        if (VoiceOverride.Value is not { Length: > 0 } voice)
            return;
        if (ResourcesOrNone?.TryGetAsset<AudioClip>(voice, out var clip) != true)
        {
            LogError(
                $"Could not find voice asset {voice} with address '{ResourcesOrNone?.GetAssetPathOrDefault<AudioClip>(voice)}'!! for line: {line.TextID}, actor:{line.SelectedActor}");
            return;
        }
        (line.VoiceAddress, line.Voice) = (voice, clip);
        (line.IsVoiceHanyo, line.VoiceDelay, line.VoiceVolume) = (IsVoiceHanyo.Value, VoiceDelayOverride.Value, VoiceVolumeOverride.Value);
        VoiceOverride.Value = null;
        VoiceDelayOverride.Value = 0;
        IsVoiceHanyo.Value = false;
        VoiceVolumeOverride.Value = null;
    }

    private void WriteSnapshot(SnapshotWriterScope scope)
    {
        foreach (var value in Overrides)
            value.Write(scope);
    }

    private void ReadSnapshot(SnapshotReaderScope scope)
    {
        foreach (var value in Overrides)
            value.Read(scope);
    }

    private IPlaybackValue[] Overrides => [NameTagOverride, VoiceOverride, VoiceDelayOverride, IsVoiceHanyo, VoiceVolumeOverride, SpeakersOverride];
}

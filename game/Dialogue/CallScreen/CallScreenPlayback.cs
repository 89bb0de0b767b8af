using System.Collections;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the phone ring in a story. Until it is put away, all lines are part of the call.</summary>
public sealed class CallScreenPlayback : DialoguePlaybackBase, IOnBeforeModifyLocalizedDialogueLine
{
    [Inject] private InjectableInstantiator instantiator = null!;

    /// <summary>None without an account; then the story names its callers.</summary>
    [Inject] private IModelContainerProvider<Monster>? people = null;
    private StoryApp<CallScreenFragment> app = null!;
    private LogBlock logBlock = null!;
    private bool callScreenActive;

    /// <summary>None while the phone is away.</summary>
    private readonly PlaybackValue<ShownCall?> shown = new("call", null);

    public CallScreenFragment? Fragment => app.Fragment;

    /// <summary>What the player did with the latest call.</summary>
    public bool? IsAnswered => Fragment?.IsAnswered;

    public void OnBeforeModifyLocalizedLine(DialogueLocalizedLine line)
    {
        if (Fragment is not { } call || Presenter.Live()?.GetPlaybackView<DialogueScriptPlaybackLineView>() is not { } lines)
            return;
        if (callScreenActive)
            lines.SetCurrentSubLine(call.Chat, forceReset: false);
        else
            lines.ClearSubLineIfActive(call.Chat, forceReset: false);
    }

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        if (callScreenActive && Fragment is { } call)
        {
            call.StartAutoPulse();
            line.OnVoiceAudioUnitCreatedEvent(voice =>
            {
                call.StartPulse(voice.Source);
                voice.OnFinish = call.StopPulse;
            });
        }
        onDialogueLineFinished?.Invoke();
    }

    public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Fragment?.StopPulse();
        onDialogueLineFinished?.Invoke();
    }

    public override void DismissLine(Action? onDismissalComplete)
    {
        Fragment?.StopPulse();
        onDismissalComplete?.Invoke();
    }

    public override void OnVoiceLineCompleted() => Fragment?.StopPulse();

    protected override void OnInitialized()
    {
        (app, logBlock) = (new(this, instantiator, CallScreenCommandKey.DEFAULT_FRAGMENT_KEY), new(this));
        Presenter!.AddCommandHandler(new PlaybackCommandHandlerAction(Presenter.CreateCommandKey<CallScreenCommandKey>(), RunCommand));
        Presenter.DialogueRunner.AddFunction("IsAnswered", () => IsAnswered == true);
        Presenter.CreateReplayRecorderHandler(nameof(CallScreenPlayback), SceneObject, WriteSnapshot, ReadSnapshot);
    }

    protected override void OnDestroyed()
    {
        logBlock?.Set(false);
        app?.Destroy();
        base.OnDestroyed();
    }

    private void RunCommand(IRunDialogueCommandContext context) => (context.Routine, context.Success) = (StartRoutine(Run(context.Command)), true);

    private IEnumerator Run(DialogueCommand command)
    {
        if (command.ContainsValue(CallScreenCommandKey.CLOSE))
        {
            callScreenActive = false;
            if (Fragment is { } closing)
                yield return closing.Hide();
        }
        else
        {
            yield return app.OpenRoutine(command.ValueForKey(CallScreenCommandKey.TEMPLATE));
        }
        if (Fragment is not { } call)
            yield break;

        call.PulseScale = command.ParseFloatForKey(CallScreenCommandKey.PULSE_SCALE, call.PulseScale);
        call.PulseColor = command.ParseColorForKey(CallScreenCommandKey.PULSE_COLOR, call.PulseColor);
        call.Ringtone = Resources.GetAssetOrDefault<AudioClip>(CallScreenCommandLoader.GetRingtoneNameFromCommand(command));
        if (CallScreenCommandLoader.GetPortraitName(command) is { } portrait)
            call.SetPortrait(Resources.GetAssetOrDefault<Sprite>(portrait));
        else if (command.ContainsValue(CallScreenCommandKey.INCOMING) || command.ContainsValue(CallScreenCommandKey.OUTGOING))
            call.SetPortrait(null);
        if (CallScreenCommandLoader.GetCallNamePath(command, Resources, x => people?.Get(x)?.CharacterNameKey) is { } name)
            call.SetCaller(name);
        else if (!command.ContainsValue(CallScreenCommandKey.CONNECTED) && !command.ContainsValue(CallScreenCommandKey.CLOSE))
            call.SetNoCaller();

        if (command.ValueForKey(CallScreenCommandKey.CLOCK) is { } clock)
            call.Clock = clock;

        // The player has answered this call before.
        if (Presenter!.DialogueRunner.IsCatchingUp || Presenter.IsPlayback)
        {
            var answer = command.ContainsValue(CallScreenCommandKey.INCOMING) ? Presenter.DialogueRunner.Dialogue.AnswerAgain() : null;
            if (answer is { } isTaken)
                Presenter.VariableStorage.SetValue(CallScreenFragment.Answered, isTaken);
            if (!command.ContainsValue(CallScreenCommandKey.CLOSE))
            {
                callScreenActive = true;
                call.Restore(call.Told with { IsAnswered = answer ?? call.IsAnswered });
            }
            yield break;
        }
        if (command.ContainsValue(CallScreenCommandKey.OUTGOING))
            yield return Ring(call.ShowOutgoingCallRoutine());
        if (command.ContainsValue(CallScreenCommandKey.INCOMING))
            yield return Ring(call.ShowIncomingCallRoutine(command.NullableBool(CallScreenCommandKey.DECLINE) ?? true));
        if (command.ContainsValue(CallScreenCommandKey.CONNECTED))
            yield return call.BeginConnectedRoutine();
    }

    /// <summary>Keeps the log closed while the phone rings, since the story waits for an answer.</summary>
    private IEnumerator Ring(IEnumerator call)
    {
        callScreenActive = true;
        logBlock.Set(true);
        try
        {
            yield return call;
        }
        finally
        {
            logBlock.Set(false);
        }
    }

    private void WriteSnapshot(SnapshotWriterScope writer)
    {
        shown.Value = callScreenActive && Fragment is { } call ? new(app.Template!, call.Told) : null;
        shown.Write(writer);
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        shown.Read(reader);
        StopAllRoutines();
        callScreenActive = shown.ReplayValue is not null;
        if (shown.ReplayValue is not var (template, told))
            Fragment?.HideAtOnce();
        else
            app.Restore(template)?.Restore(told);
    }

    private sealed record ShownCall(string Template, CallScreenTold Told);
}

using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public enum CallScreenState
{
    None = 0,
    Incoming = 1,
    Outgoing = 2,
    Connected = 3,
}

/// <summary>The call at a moment of a story.</summary>
public sealed record CallScreenTold(string? Name, Sprite? Portrait, string Clock, bool? IsAnswered);

/// <summary>The phone during a call: it slides in, rings, is answered or not, and then counts the seconds.</summary>
public sealed class CallScreenFragment : Component, IDialogueViewFragment
{
    /// <summary>The story's variable: whether the latest call was taken.</summary>
    public const string Answered = "$CallAnswered";

    private const string NoCallerIDLocalizeKey = "UI/MineCallNoCallerID";
    private const float Slide = 2340;
    private const float SlideSeconds = 1;
    private const float Tilt = -4;
    private const float Fade = 0.3f;
    private const float PortraitSeconds = 0.5f;

    /// <summary>Half of what is missing to a louder or softer moment comes within these seconds.</summary>
    private const float PulseHalflife = 0.05f;
    private const float AutoPulseSpeed = 10;

    /// <summary>How much the caller's portrait grows with each breath, and with the voice's volume.</summary>
    private const float Breath = 0.012f;
    private const float BreathLoudness = 0.12f;
    private const double BreathSpeed = 1.7;

    [Authored] private StoryChatSubLineView CallScreenChatSubline = null!;
    [Authored] private Countup Countup = null!;

    /// <summary>All that fades.</summary>
    [Authored] private CanvasGroup phone = null!;

    /// <summary>All that slides in, before the darkened room.</summary>
    [Authored] private RectTransform handset = null!;
    [Authored] private CanvasGroup CallScreenContent = null!;
    [Authored] private SceneObject IncomingCallButtons = null!;
    [Authored] private SceneObject IncomingCallDeclineSlot = null!;
    [Authored] private SceneObject OutgoingCallButtons = null!;
    [Authored] private SceneObject incomingStatus = null!;
    [Authored] private SceneObject outgoingStatus = null!;
    [Authored] private Image Portrait = null!;
    [Authored] private SceneObject NoCallerPortraitContent = null!;
    [Authored] private LocalizeTextEvent CallName = null!;
    [Authored] private Label clock = null!;
    [Authored] private Graphic Pulse = null!;
    private readonly float[] samples = new float[256];
    private DialoguePlaybackBase? playback;
    private AudioUnit? ringtoneUnit;
    private AudioSource? pulseSource;
    private string? name;
    private bool isAutoPulse;
    private float pulseValue, pulseVelocity;
    private bool isPlaced;

    public StoryChatSubLineView Chat => CallScreenChatSubline;
    public CallScreenState CallState { get; private set; }

    /// <summary>What the player did with the latest incoming call. Open until then.</summary>
    public bool? IsAnswered { get; private set; }
    public AudioClip? Ringtone { get; set; }
    public float PulseScale { get; set; } = 1;
    public Color PulseColor { get; set; } = Color.White;
    public CallScreenTold Told => new(name, Portrait.Sprite, Clock, IsAnswered);

    /// <summary>What time it is in the story.</summary>
    public string Clock
    {
        get => clock.Text;
        set => clock.Text = value;
    }

    private DialogueScriptPlaybackLineView? LineView => playback?.Presenter.Live()?.GetPlaybackView<DialogueScriptPlaybackLineView>();

    public void AttachPlayback(DialoguePlaybackBase owner) => playback = owner;

    /// <summary>Below the story's own text boxes; the call's box goes among them.</summary>
    public void AttachToView(IVisualCanvasBase view)
    {
        UICanvasFragmentLocations.AttachToForeground(Transform, view.SceneObject);
        if (LineView?.SublineContent is { } themes)
            CallScreenChatSubline.Transform.SetParent(themes, worldPositionStays: false);
    }

    public void OnInstantiated()
    {
        CallScreenChatSubline.ResetView();
        HideAtOnce();
    }

    public void SetCaller(string path)
    {
        name = path;
        CallName.SetTableAndEntryFromPath(path);
    }

    public void SetNoCaller()
    {
        name = null;
        CallName.SetTableAndEntryFromPath(NoCallerIDLocalizeKey);
    }

    /// <summary>Without a portrait the caller stays unknown. A portrait that comes during a call fades in.</summary>
    public void SetPortrait(Sprite? portrait)
    {
        NoCallerPortraitContent.SetActive(portrait is null);
        Portrait.Sprite = portrait;
        if (portrait is not null && phone.Alpha > 0)
            StartRoutine(RoutineAnimations.LinearTween(x => Portrait.Color = Portrait.Color.WithAlpha(x), Portrait.Color.A, 1, PortraitSeconds));
        else
            Portrait.Color = Portrait.Color.WithAlpha(portrait is null ? 0 : 1);
    }

    [Wired]
    public void Answer() => IsAnswered ??= CallState == CallScreenState.Incoming ? true : null;

    [Wired]
    public void Decline() => IsAnswered ??= CallState == CallScreenState.Incoming ? false : null;

    [Wired]
    public void Place() => isPlaced = true;

    /// <summary>Ends once the player has answered or declined. Either way the line is open then: what a refusal means is up to the story.</summary>
    public IEnumerator ShowIncomingCallRoutine(bool canDecline)
    {
        IncomingCallDeclineSlot.SetActive(canDecline);
        yield return Enter(CallScreenState.Incoming);
        playback!.Presenter!.VariableStorage.Remove(Answered);
        yield return Engine.Pause.Until(() => IsAnswered is not null);
        playback.Presenter.VariableStorage.SetValue(Answered, IsAnswered == true);
        playback.Presenter.DialogueRunner.Dialogue.KeepAnswer(IsAnswered == true);
        yield return BeginConnectedRoutine();
    }

    /// <summary>Ends once the player has called. The phone rings on until the call is connected.</summary>
    public IEnumerator ShowOutgoingCallRoutine()
    {
        isPlaced = false;
        yield return Enter(CallScreenState.Outgoing);
        yield return Engine.Pause.Until(() => isPlaced);
        OutgoingCallButtons.SetActive(false);
        outgoingStatus.SetActive(true);
    }

    public IEnumerator BeginConnectedRoutine()
    {
        if (CallState == CallScreenState.Connected)
        {
            Log.Warning("A call that is connected already can't be connected again.");
            yield break;
        }
        CallState = CallScreenState.Connected;
        StopRingtone();
        SetControls(false);
        yield return RoutineAnimations.SimpleCanvasGroupFade(CallScreenContent, CallScreenContent.Alpha, 0, Fade);
        // From now on a tap reads on.
        phone.BlocksRaycasts = false;
        Count(true);
    }

    public IEnumerator Hide()
    {
        StopRingtone();
        CallScreenChatSubline.EndView(new() { Reset = true });
        yield return RoutineAnimations.SimpleCanvasGroupFade(phone, phone.Alpha, 0, Fade);
        HideAtOnce();
    }

    public void HideAtOnce()
    {
        StopAllRoutines();
        StopRingtone();
        StopPulse();
        SetControls(false);
        Count(false);
        (phone.Alpha, phone.BlocksRaycasts, CallScreenContent.Alpha) = (0, false, 0);
    }

    /// <summary>At once, in the middle of the call.</summary>
    public void Restore(CallScreenTold told)
    {
        HideAtOnce();
        if (told.Name is { } caller)
            SetCaller(caller);
        else
            SetNoCaller();
        SetPortrait(told.Portrait);
        Clock = told.Clock;
        (CallState, IsAnswered, phone.Alpha) = (CallScreenState.Connected, told.IsAnswered, 1);
        Place(0);
        Count(true);
    }

    public void StartPulse(AudioSource? source) => (pulseSource, isAutoPulse) = (source, false);

    public void StartAutoPulse() => (pulseSource, isAutoPulse) = (null, true);

    public void StopPulse() => (pulseSource, isAutoPulse) = (null, false);

    protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += OnKey;

    protected override void OnDisabled() => Host.Part<EventSystem>().KeyPressed -= OnKey;

    protected override void OnUpdate()
    {
        Maths.Damping.SmoothSpring(ref pulseValue, ref pulseVelocity, FindLoudness(), PulseHalflife, Host.Time.Delta);
        var level = Math.Clamp(pulseValue, 0, 1);
        Pulse.Transform.LocalScale = new Vector3(new Vector2(1 + 0.2f * level * PulseScale), 1);
        Pulse.Color = PulseColor.WithAlpha(1 - 0.5f * level);
        Portrait.Transform.LocalScale = new(1, CallState == CallScreenState.Connected ? 1 + Breath * Breathing : 1, 1);
    }

    /// <summary>From 0 to 1 and back.</summary>
    private float Breathing => 0.5f + 0.5f * (float)Math.Sin(Host.Time.Seconds * BreathSpeed);

    protected override void OnDestroyed()
    {
        StopRingtone();
        if (CallScreenChatSubline.Live() is not { } chat)
            return;
        LineView?.ClearSubLineIfActive(chat, forceReset: true);
        if (!chat.Transform.IsChildOf(Transform))
            chat.SceneObject.Destroy();
    }

    /// <summary>While the phone rings, Enter doesn't read on: it shows the button, which the next press takes.</summary>
    private void OnKey(KeyInput key)
    {
        if (key is { IsRepeat: false, Key: Key.Enter or Key.Space } && CallScreenContent.Interactable
            && SceneObject.GetComponentInChildren<FirstByTab>() is { } button)
        {
            Host.Part<EventSystem>().WalkTo(button.SceneObject);
        }
    }

    private IEnumerator Enter(CallScreenState state)
    {
        CallState = state;
        if (state == CallScreenState.Incoming)
            IsAnswered = null;
        Count(false);
        SetControls(false);
        IncomingCallButtons.SetActive(state == CallScreenState.Incoming);
        OutgoingCallButtons.SetActive(state == CallScreenState.Outgoing);
        incomingStatus.SetActive(state == CallScreenState.Incoming);
        outgoingStatus.SetActive(false);
        if (LineView is { } lines)
            yield return lines.SetActiveTextBox(show: false, 1);

        phone.BlocksRaycasts = true;
        StartRoutine(RoutineAnimations.SimpleCanvasGroupFade(phone, 0, 1, Fade));
        yield return RoutineAnimations.LinearTween(Place, 1, 0, SlideSeconds, static x => Maths.Easing.OutBack(x));
        StartRingtone();
        yield return RoutineAnimations.SimpleCanvasGroupFade(CallScreenContent, 0, 1, Fade);
        // They lie where one reads on: a press that comes before the call is seen doesn't answer it.
        SetControls(true);
    }

    /// <param name="away">1 is below the screen, small and askew.</param>
    private void Place(float away)
    {
        var askew = Math.Clamp(away, 0, 1);
        handset.AnchoredPosition = new(0, -Slide * away);
        handset.LocalScale = new Vector3(new Vector2(1 - 0.1f * askew), 1);
        handset.LocalRotation = Angles.ToRotation(new(0, 0, Tilt * askew));
    }

    private void SetControls(bool on) => (CallScreenContent.Interactable, CallScreenContent.BlocksRaycasts) = (on, on);

    private void Count(bool on)
    {
        if (on)
        {
            incomingStatus.SetActive(false);
            outgoingStatus.SetActive(false);
        }
        Countup.SceneObject.SetActive(on);
        if (on)
            Countup.StartCount();
        else
            Countup.StopCount();
    }

    private void StartRingtone()
    {
        if (Ringtone is null || playback?.Presenter.Live()?.GetPlaybackView<AudioPlaybackController>() is not { } audio)
            return;
        ringtoneUnit = audio.AudioManager.PlayAudioUnit(Ringtone, AudioChannelType.SFX, new() { LoopForever = true }, audio.GetAudioScope());
        StartPulse(ringtoneUnit?.Source);
    }

    private void StopRingtone()
    {
        if (ringtoneUnit is null)
            return;
        ringtoneUnit.Stop();
        ringtoneUnit = null;
        StopPulse();
    }

    private float FindLoudness()
    {
        if (pulseSource.Live() is { } source)
        {
            source.GetOutputData(samples);
            var sum = 0f;
            foreach (var sample in samples)
                sum += sample * sample;
            return Math.Clamp(MathF.Sqrt(sum / samples.Length) * 3, 0, 1);
        }
        if (!isAutoPulse)
            return CallState == CallScreenState.Connected ? BreathLoudness * Breathing : 0;
        var time = Host.Time.Seconds * AutoPulseSpeed;
        return 0.25f + 0.12f * (float)(Math.Sin(time) + Math.Sin(time * 0.37 + 1));
    }
}

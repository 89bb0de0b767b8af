using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Lets a button be heard: its clicks, and the repeats while it is held. On one that can be held, presses that follow each other climb a scale,
/// and what they lead to is told once, when they are over.
/// </summary>
public sealed class PlayClipOnButtonClick : Component
{
    /// <summary>Whoever presses again sooner is still at it.</summary>
    private const float Patience = 0.45f;

    /// <summary>In semitones: any number of steps sounds well.</summary>
    private static readonly int[] scale = [0, 2, 4, 7, 9, 12, 14, 16, 19];

    /// <summary>The one on the same object unless another is named.</summary>
    [Authored] private Button? button;
    [Authored] private ButtonHoldEvent? holdButton;
    [Authored] private AudioClip? clip;
    [Authored] private AudioClip? holdOverrideClip;
    [Authored(Optional = true)] private AudioClip? endClip;
    [Authored] private bool autoAddListenerOnStart = true;
    [Inject] private IAudioManager? audioManager;

    private Routine? ending;
    private AudioUnit? end;
    private int steps;

    [Wired]
    public void PlayClickSE() => Play(clip);

    [Wired]
    public void PlayHoldSE() => Play(holdOverrideClip ?? clip);

    protected override void OnStarted()
    {
        if (!autoAddListenerOnStart)
            return;
        if (button == null)
            button = GetComponent<Button>();
        if (button != null)
            button!.OnClick.AddListener(PlayClickSE);
        if (holdButton != null)
            holdButton!.OnHoldInterval.AddListener(PlayHoldSE);
    }

    protected override void OnDestroyed()
    {
        if (button != null)
            button!.OnClick.RemoveListener(PlayClickSE);
        if (holdButton != null)
            holdButton!.OnHoldInterval.RemoveListener(PlayHoldSE);
    }

    private void Play(AudioClip? sound)
    {
        if (!Host.Part<PressSounds>().TryBegin())
            return;
        if (holdButton is null)
        {
            ScreenSound.Play(audioManager, SceneObject, sound);
            return;
        }
        end?.Stop(0.1f);
        end = null;
        ScreenSound.Play(audioManager, SceneObject, sound, new() { overridePitch = MathF.Pow(2, scale[Math.Min(steps, scale.Length - 1)] / 12f) });
        steps++;
        this.StartRoutine(EndLater(), ref ending);
    }

    private IEnumerator EndLater()
    {
        yield return Pause.Seconds(Patience);
        steps = 0;
        end = ScreenSound.Play(audioManager, SceneObject, endClip);
    }
}

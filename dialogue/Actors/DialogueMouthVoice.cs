/*
 * Drives a speaker's mouth and the gaze of the figures around it. Starting either kind of mouth
 * input turns the eyes and hands the mouth a voice or a speed; the mouth's own state then tells
 * the clear methods which kind is running. A continued line or a completed voice shuts the mouth
 * whatever moves it, while dismissal and interruption end only mumbling.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves a figure's mouth with the line's voice, or by itself without one. All other actors look at the speaker.</summary>
public sealed class DialogueMouthVoice : Component, IDialogueMouth,
    IDialogueActorComponentLineContinuedHandler, IDialogueActorComponentDismissHandler, IDialogueActorComponentInterruptHandler
{
    private const float VoiceGain = 10;
    private const float AutoSpeed = 10;

    /// <summary>The sideways distance from which on a figure looks aside as far as it can.</summary>
    private const float FullTurn = 4;

    private LayeredFigure? figure;

    private LayeredFigure? Figure => figure != null ? figure : figure = GetComponentInChildren<LayeredFigure>();
    private ActorMouth? Mouth => Figure?.Pose.Mouth;

    public void SetAudiolineMouthInput(AudioUnit? audioUnit)
    {
        if (Mouth is not { } mouth)
            return;
        DrawEyes();
        // Without a voice the eyes have already turned, and the mouth is left as it was.
        if (audioUnit?.Source is not { } voice)
            return;
        mouth.Listen(voice, VoiceGain);

        // The same actor may speak the next line before this voice has ended.
        audioUnit.OnFinish = () =>
        {
            if (ReferenceEquals(mouth.Voice, voice))
                mouth.Shut();
        };
    }

    public void SetAutoMouthInput(float speed)
    {
        DrawEyes();
        Mouth?.Mumble(speed * AutoSpeed);
    }

    public void ClearAutoMouthInput()
    {
        if (Mouth is { IsMumbling: true } mouth)
            mouth.Shut();
    }

    public void ClearAudiolineMouthInput()
    {
        if (Mouth is { Voice: not null } mouth)
            mouth.Shut();
    }

    public void ClearAll() => Mouth?.Shut();

    public void OnInterruptClearOnlyAutoMouthInputWhenNoVoice() => ClearAutoMouthInput();

    public void OnLineContinued() => ClearAll();

    public void OnVoiceLineCompleted() => ClearAll();

    public void OnDismissed() => ClearAutoMouthInput();

    public void OnInterrupted() => ClearAutoMouthInput();

    private void DrawEyes()
    {
        if (Transform.Parent is not { } stage)
            return;
        var middle = 0f;
        var others = 0;
        foreach (var neighbour in stage.Children)
        {
            // Skips the speaker, neighbours without a mouth voice or figure, and actors cleared
            // from the stage.
            if (neighbour == Transform || neighbour.GetComponent<DialogueMouthVoice>() is not { Figure: { } other }
                || neighbour.GetComponent<IDialogueTransform>() is { CurrentPositionInfo.Cleared: true })
            {
                continue;
            }
            Look(other, neighbour, Transform.Position.X);
            middle += neighbour.Position.X;
            others++;
        }
        // The speaker looks halfway towards the average place of the others: from 0, with others
        // at 2 and 4, towards 1.5. Alone, it looks at its own place, which gives straight ahead.
        Look(Figure!, Transform, others > 0 ? (Transform.Position.X + middle / others) / 2 : Transform.Position.X);
    }

    /// <summary>
    /// A point 2 to the right gives 0.5. The sign of the scale turns this round for a mirrored
    /// figure, which would otherwise look away from the point. Nothing is clamped here, so 8 gives
    /// 2.
    /// </summary>
    private static void Look(LayeredFigure who, Transform at, float x) =>
        who.Pose.LooksAt = new((x - at.Position.X) / FullTurn * MathF.Sign(at.LossyScale.X), 0);
}

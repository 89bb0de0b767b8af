using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One step of what a small figure does.</summary>
public sealed class ChibiAnimationDataEntry
{
    /// <summary>Null lets the step choose from the list.</summary>
    [Authored] public string animationName = "";
    [Authored] public List<string> randomAnimationNames = [];

    /// <summary>The line for each animation; empty, or one for each.</summary>
    [Authored] public List<ChibiVoiceTiming> randomAnimationChatBubbleTimings = [];
    [Authored] public bool disallowRandomRepeats;
    [Authored] public bool loop;
    [Authored] public bool startAtRandomTime;

    /// <summary>Seconds of a loop; -1 for ever, 0 for a random time between the two below.</summary>
    [Authored] public float loopTime;
    [Authored] public float randomTimeMin;
    [Authored] public float randomTimeMax;

    /// <summary>Movement of the figure during the step.</summary>
    [Authored] public Vector3 movement;
    [Authored] public bool flipX;
    [Authored] public ChibiVoiceTiming chatBubbleTiming;
}

/// <summary>Leads the small figure below it through its steps, over and over. A figure that takes the place of another begins anew.</summary>
public sealed class ChibiAnimationController : Component
{
    private const float FadeTime = 0.5f;
    private const float BubbleTime = 2.5f;

    [Authored] private List<ChibiAnimationDataEntry> animationData = [];
    [Authored] private CanvasGroup? textBubbleCanvasGroup;
    [Authored] private LocalizeTextEvent? textBubbleText;

    /// <summary>The character's name. Without one the figure doesn't speak.</summary>
    [Authored] private PropertyBindingReference<string> m_NameBinding = new("");

    [Inject] private ChibiService? chibiService;

    private SkeletonAnimation? figure;
    private readonly LatestTask flow = new();
    private string? character;
    private string lastAnimation = "";
    private float scaleXStart;
    private float bubbleScaleXStart;

    public void OnCharacterNameChange(string? name) => character = name;

    public void SetTextBubble(ChibiVoiceTiming timing)
    {
        if (timing == ChibiVoiceTiming.None || string.IsNullOrEmpty(character) || textBubbleCanvasGroup is null || textBubbleText is null
            || chibiService?.GetTextKeyForTiming(character, timing) is not { } key)
            return;
        Tween.CancelAll(textBubbleCanvasGroup.SceneObject);
        textBubbleText.SetEntry(key);
        textBubbleCanvasGroup.Alpha = 0;
        Tween.Alpha(textBubbleCanvasGroup, 1, FadeTime).Ease("OutCubic")
            .Then(() => Tween.Alpha(textBubbleCanvasGroup, 0, FadeTime).After(BubbleTime).Ease("OutCubic"));
    }

    protected override void OnCreated()
    {
        scaleXStart = Transform.LocalScale.X;
        bubbleScaleXStart = textBubbleCanvasGroup?.Transform.LocalScale.X ?? 1;
    }

    protected override void OnStarted() => GetSkeletonAnimationAndStartIfNeeded();

    protected override void OnEnabled() => m_NameBinding.Bind(this, OnCharacterNameChange);

    protected override void OnDisabled() => m_NameBinding.Unbind(OnCharacterNameChange);

    protected override void OnLateUpdate() => GetSkeletonAnimationAndStartIfNeeded();

    protected override void OnDestroyed() => flow.Cancel();

    private void GetSkeletonAnimationAndStartIfNeeded()
    {
        if (figure != null)
            return;
        flow.Cancel();
        figure = GetComponentInChildren<SkeletonAnimation>();
        if (figure is null || animationData.Count == 0)
            return;
        AnimationFlow(figure, flow.Begin(DestroyToken)).Forget();
    }

    private async Task AnimationFlow(SkeletonAnimation shown, CancellationToken cancel)
    {
        for (var i = 0; ; i = (i + 1) % animationData.Count)
        {
            var step = animationData[i];
            Turn(step.flipX);
            if (Choose(step) is not { } name)
                return;
            lastAnimation = name;
            var play = shown.Play(name, step.loop, 0.15f);
            if (step.startAtRandomTime)
                shown.Player.Update(Host.Random.NextSingle() * play.Length);
            if (!step.loop)
                await Wait.Until(() => play.IsComplete, cancel);
            else if (step.loopTime == -1)
                return;
            else
                await MoveAsync(step.movement,
                    step.loopTime > 0 ? step.loopTime : float.Lerp(step.randomTimeMin, step.randomTimeMax, Host.Random.NextSingle()), cancel);
        }
    }

    /// <summary>The bubble below it can always be read.</summary>
    private void Turn(bool isMirrored)
    {
        var side = isMirrored ? -1 : 1;
        Transform.LocalScale = Transform.LocalScale with { X = side * scaleXStart };
        if (textBubbleCanvasGroup?.Transform is { } bubble)
            bubble.LocalScale = bubble.LocalScale with { X = side * bubbleScaleXStart };
    }

    /// <summary>Null when the step has nothing to choose from.</summary>
    private string? Choose(ChibiAnimationDataEntry step)
    {
        if (step.animationName.Length > 0)
        {
            SetTextBubble(step.chatBubbleTiming);
            return step.animationName;
        }
        if (step.randomAnimationNames.Count == 0)
            return null;
        int drawn;
        do
            drawn = Host.Random.Next(step.randomAnimationNames.Count);
        while (step.disallowRandomRepeats && step.randomAnimationNames.Count > 1 && step.randomAnimationNames[drawn] == lastAnimation);
        if (drawn < step.randomAnimationChatBubbleTimings.Count)
            SetTextBubble(step.randomAnimationChatBubbleTimings[drawn]);
        return step.randomAnimationNames[drawn];
    }

    /// <summary>Moves the figure to where the step ends.</summary>
    private async Task MoveAsync(Vector3 movement, float seconds, CancellationToken cancel)
    {
        if (movement.LengthSquared() < 1e-10f)
        {
            await Wait.Seconds(seconds, cancel);
            return;
        }
        var start = Transform.LocalPosition;
        for (var time = 0f; time < seconds; time += Host.Time.Delta)
        {
            Transform.LocalPosition = start + movement * (time / seconds);
            await Wait.NextFrame(cancel);
        }
        Transform.LocalPosition = start + movement;
    }
}

using Nightlore.Engine;

namespace Nightlore;

/// <summary>Covers the screen, or uncovers it: a target of 1 leads from 0 to 1, one of 0 from 1 to 0.</summary>
public interface IDialogueFullScreenTransition
{
    void Play(float to, float duration, IReadOnlyDictionary<string, object>? options = null);
    void UpdateTime(float deltaTime);

    /// <summary>Jumps to the target.</summary>
    void Complete();
    float Value { get; set; }
    float To { get; set; }
    float Duration { get; set; }
    SceneObject SceneObject { get; }
    bool IsPlaying { get; set; }
}

public abstract class DialogueFullScreenTransitionBase : Component, IDialogueFullScreenTransition
{
    public const string ColorOption = "Color";
    public const string DirectionOption = "Direction";
    public const string FalloffOption = "Falloff";

    public float To { get; set; }
    public float Duration { get; set; }
    public float Elapsed { get; private set; }
    public bool IsPlaying { get; set; }
    public abstract float Value { get; set; }

    /// <summary>Lets touches through to the screen below only while it is visible.</summary>
    protected CanvasGroup Group => GetComponent<CanvasGroup>()!;

    public void Play(float to, float duration, IReadOnlyDictionary<string, object>? options = null)
    {
        (To, Duration, IsPlaying) = (to, duration, true);
        OnBeforePlayStart();
        if (options is not null)
            OnPlayOptions(options);
        ResetTime();
    }

    /// <summary>The first update shows the start once more, so that the frame in which all begins may be a long one.</summary>
    public void UpdateTime(float deltaTime)
    {
        Show();
        Elapsed += Duration > 0 ? deltaTime : 1;
    }

    public void ResetTime()
    {
        Elapsed = 0;
        Show();
    }

    public void Complete()
    {
        (Value, IsPlaying) = (To, false);
        OnComplete();
    }

    protected virtual void OnBeforePlayStart() => Group.BlocksRaycasts = true;

    protected virtual void OnPlayOptions(IReadOnlyDictionary<string, object> options) { }

    protected virtual void OnComplete() => Group.BlocksRaycasts = To == 1;

    private void Show()
    {
        var t = Math.Clamp(Duration > 0 ? Elapsed / Duration : Elapsed, 0, 1);
        Value = t == 1 ? To : 1 - To + (2 * To - 1) * t;
    }
}

using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One toast. Its widgets bind to the message; the player can push it away upwards.</summary>
public class NotificationOverlayElement : ListElementT<INotificationOverlayMessage>, IBeginDrag, IDrag, IEndDrag
{
    private const int Everything = 99999;

    /// <summary>Delay before a toast takes taps, so that it doesn't catch one that was meant for the screen below.</summary>
    private const float SecondsUntilTouchable = 0.8f;

    [Authored] private Label? Text;
    [Authored] private string AnimatorActiveParamName = "Active";

    /// <summary>The text comes letter by letter.</summary>
    [Authored] private bool UseTypeWriterEffect;
    [Authored] private float TextSpeed = 5;

    private IShellPlayer player = null!;
    private Animator? elementAnimator;
    private CanvasGroup canvasGroup = null!;
    private Routine? reveal;
    private Routine? settling;
    private string? revealed;
    private Vector2 dragStart;
    private Vector2 rest;

    [Inject]
    public void Construct(IShellPlayer shellPlayer) => player = shellPlayer;

    /// <summary>Shows or hides the toast. Before the tour is over, toasts stay hidden.</summary>
    public void Show(bool enabled)
    {
        if (!player.IsInitialTutorialDone)
            return;
        if (enabled)
        {
            canvasGroup.Alpha = 1;
            SceneObject.Rect.AnchoredPosition = rest;
            if (elementAnimator != null)
            {
                elementAnimator.Enabled = true;
                elementAnimator.Play(elementAnimator.GetCurrentState().FullPathHash);
            }
        }
        elementAnimator.Live()?.SetBool(AnimatorActiveParamName, enabled);
        settling?.Stop();
        SetTouchable(false);
        if (enabled && IsRunning)
            settling = StartRoutine(Settle());
    }

    public void StartTextTypewriter()
    {
        reveal?.Stop();
        if (Text == null || !IsRunning)
            return;
        revealed = Text.Text;
        reveal = StartRoutine(Reveal(Text));
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (elementAnimator != null)
            elementAnimator.Enabled = false;
        dragStart = e.Position;
    }

    public void OnDrag(PointerEvent e) =>
        SceneObject.Rect.AnchoredPosition = SceneObject.Rect.AnchoredPosition with { Y = rest.Y + Math.Max(0, e.Position.Y - dragStart.Y) };

    public void OnEndDrag(PointerEvent e)
    {
        var isAway = !e.IsTakenAway && SceneObject.Rect.AnchoredPosition.Y - rest.Y > SceneObject.Rect.Size.Y / 3;
        SceneObject.Rect.AnchoredPosition = rest;
        if (isAway)
        {
            canvasGroup.Alpha = 0;
            SetTouchable(false);
        }
        else if (elementAnimator != null)
        {
            elementAnimator.Enabled = true;
        }
    }

    protected override void OnAwake()
    {
        base.OnAwake();
        elementAnimator = GetComponent<Animator>();
        canvasGroup = SceneObject.GetOrAddComponent<CanvasGroup>();
        rest = SceneObject.Rect.AnchoredPosition;
        SetTouchable(false);
        Host.Part<Labels>().TextChanged += OnTextChanged;
    }

    protected override void OnDisabled()
    {
        reveal?.Stop();
        reveal = null;
    }

    protected override void OnBindingDestroyed()
    {
        Host.Part<Labels>().TextChanged -= OnTextChanged;
        base.OnBindingDestroyed();
    }

    protected override void HandleAfterItemChanged(INotificationOverlayMessage? old, INotificationOverlayMessage? value)
    {
        base.HandleAfterItemChanged(old, value);
        StartTextTypewriter();
    }

    /// <summary>Starts the reveal for a new text. The reveal itself changes the label, too, and must not restart.</summary>
    private void OnTextChanged(Label label)
    {
        if (ReferenceEquals(label, Text) && label.Text != revealed)
            StartTextTypewriter();
    }

    private IEnumerator Reveal(Label text)
    {
        if (!UseTypeWriterEffect)
        {
            text.MaxVisibleCharacters = Everything;
            yield break;
        }
        for (var limit = 0; text.Layout.CharacterCount >= limit; limit++)
        {
            text.MaxVisibleCharacters = limit;
            yield return new RoutineAnimations.WaitForSeconds(Host.Time.Delta / TextSpeed);
        }
        text.MaxVisibleCharacters = Everything;
    }

    private IEnumerator Settle()
    {
        yield return Pause.Seconds(SecondsUntilTouchable);
        SetTouchable(true);
    }

    private void SetTouchable(bool value) => (canvasGroup.Interactable, canvasGroup.BlocksRaycasts) = (value, value);
}

public sealed class ServerNotificationOverlayElement : NotificationOverlayElement;

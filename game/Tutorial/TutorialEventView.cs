using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Lies over the game while somebody shows the player round: a small guide with a speech bubble, and a light on what is to be pressed.
/// It steps aside when something else has come to the top, so that nobody is ever held up by it.
/// </summary>
public sealed class TutorialEventView : UICanvasComponentView<EmptyViewModel>
{
    private const float FadeSeconds = 0.2f;

    [Authored] private TutorialShade shade = null!;
    [Authored] private Image background = null!;
    [Authored] private CanvasGroup guide = null!;
    [Authored] private SkeletonAnimation skeletonActor = null!;
    [Authored] private DialogueSimpleLineView lineView = null!;
    private IPopupFactory popupFactory = null!;
    private bool isVisible = true;
    private bool takesTouches = true;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public SkeletonAnimation Actor => skeletonActor;

    /// <summary>Alpha of the guide and the bubble.</summary>
    public CanvasGroup Guide => guide;

    [Inject]
    public void Constructor(IPopupFactory popupFactory) => this.popupFactory = popupFactory;

    public override bool PreventGlobalBackInput() => !IsAside;

    /// <summary>The player knows the way.</summary>
    [Wired]
    public void Decline() => (lineView.Presenter as NLTutorialPresenter)?.Decline();

    public void ShowPaw(Button button, int x, int y) => shade.Target = button.SceneObject.Rect;

    public void HidePaw() => shade.Target = null;

    public void SetBackground(Sprite? sprite, float opacity)
    {
        (background.Sprite, background.Enabled) = (sprite, sprite is not null);
        background.Color = background.Color.WithAlpha(opacity);
    }

    public void SetActor(Skeleton skeleton)
    {
        if (skeletonActor.Skeleton == skeleton)
            return;
        skeletonActor.Skeleton = skeleton;
        skeletonActor.Play("idle", loops: true);
    }

    public void SetActorVisibility(bool show)
    {
        Tween.CancelAll(guide.SceneObject);
        Tween.Alpha(guide, show ? 1 : 0, FadeSeconds);
    }

    public void SetInteractable(bool value) => takesTouches = value;

    public void SetVisible(bool value) => isVisible = value;

    protected override void OnCreated()
    {
        base.OnCreated();
        guide.Alpha = 0;
        background.Enabled = false;
        shade.Tapped += lineView.UserRequestedViewAdvancement;
    }

    protected override void OnUpdate()
    {
        var group = RootCanvasGroup!;
        group.Alpha = isVisible && !IsAside ? 1 : 0;
        group.Interactable = group.BlocksRaycasts = takesTouches && !IsAside;
    }

    /// <summary>The bubble stands where it hides nothing that is pointed at.</summary>
    protected override void OnLateUpdate()
    {
        var bubble = guide.SceneObject.Rect;
        var all = shade.SceneObject.Rect.Rect;
        var isBelow = shade.Hole.Width <= 0 || shade.Hole.Center.Y > all.Center.Y - all.Height * 0.12f;
        var y = isBelow ? 300 : all.Height - bubble.Height - 480;
        bubble.AnchoredPosition = new(0, float.Lerp(bubble.AnchoredPosition.Y, y, Math.Min(1, Host.Time.UnscaledDelta * 12)));
    }

    /// <summary>What is to be pressed lies below something else, such as a message.</summary>
    private bool IsAside => shade.Target != null
        && shade.Target!.SceneObject.GetComponentInParent<IVisualCanvasBase>() is { } owner
        && owner is not IVisualNavigationBar && !ReferenceEquals(owner, popupFactory.GetCurrentPopup());
}

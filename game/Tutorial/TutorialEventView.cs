using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Lies over the game while somebody shows the player round: a small guide with a speech bubble, and a light on what is to be pressed.
/// It steps aside when something else has come to the top, so that nobody is ever held up by it.
/// </summary>
public sealed class TutorialEventView : UICanvasComponentView<EmptyViewModel>, IPassingNote
{
    private const float FadeSeconds = 0.2f;
    private const float BackgroundFadeSeconds = 0.3f;

    /// <summary>From the bubble's middle to where the guide stands at its sides.</summary>
    public const int ActorAside = 345;

    [Authored] private TutorialShade shade = null!;
    [Authored] private CanvasGroup backgroundCanvasGroup = null!;
    [Authored] private Image background = null!;
    [Authored] private SceneObject backgroundAtBottom = null!;
    [Authored] private CanvasGroup guide = null!;
    [Authored] private SkeletonAnimation skeletonActor = null!;
    [Authored] private DialogueSimpleLineView lineView = null!;

    /// <summary>A tap leads on.</summary>
    [Authored] private SceneObject readOn = null!;
    [Authored] private SceneObject decline = null!;
    private IPopupFactory popupFactory = null!;
    private bool isVisible = true;
    private bool takesTouches = true;
    private bool isBackgroundWanted;
    private bool isGuideWanted;
    private bool isAsked;
    private float offsetY;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public SkeletonAnimation Actor => skeletonActor;

    /// <summary>Alpha of the guide and the bubble.</summary>
    public CanvasGroup Guide => guide;

    [Inject]
    public void Constructor(IPopupFactory popupFactory) => this.popupFactory = popupFactory;

    /// <summary>While the guide is aside, the screen below decides.</summary>
    public override bool PreventGlobalBackInput() =>
        takesTouches && !IsAside || popupFactory.GetCurrentPopup().Live() is { } below && !ReferenceEquals(below, this) && below.PreventGlobalBackInput();

    /// <summary>The player knows the way, or only wanted to read on.</summary>
    [Wired]
    public async Task Decline()
    {
        if (isAsked)
            return;
        isAsked = true;
        try
        {
            if (await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("TutorialDeclineQuestion", "TutorialDeclineQuestionConfirm", "TutorialDeclineQuestionCancel") && !IsDestroyed)
                (lineView.Presenter as NLTutorialPresenter)?.Decline();
        }
        finally
        {
            isAsked = false;
        }
    }

    public void SetDeclinable(bool isDeclinable) => decline.SetActive(isDeclinable);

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

    public void SetActorVisibility(bool show) => isGuideWanted = show;

    /// <summary>The place behind the guide. What is to be pressed is never covered by it.</summary>
    public void ShowBackground() => isBackgroundWanted = true;

    /// <summary>Nothing fades any more.</summary>
    public bool IsSettled => guide.Alpha == (isGuideWanted ? 1 : 0) && backgroundCanvasGroup.Alpha == BackgroundAlpha;

    /// <summary>From the bubble's middle.</summary>
    public void ActorOffsetX(int x) => skeletonActor.SceneObject.Rect.AnchoredPosition = skeletonActor.SceneObject.Rect.AnchoredPosition with { X = x };

    /// <summary>Higher than the bubble would stand by itself.</summary>
    public void ActorOffsetY(int y) => offsetY = y;

    /// <param name="f">-1 looks to the other side.</param>
    public void FlipActor(int f) => skeletonActor.Transform.LocalScale = new(f < 0 ? -1 : 1, 1, 1);

    public void BottomUI() => Arrange(-ActorAside, -1, isFull: false);

    public void FullScreenUI() => Arrange(0, 1, isFull: true);

    public void SetInteractable(bool value) => takesTouches = value;

    public void SetVisible(bool value) => isVisible = value;

    protected override void OnCreated()
    {
        base.OnCreated();
        guide.Alpha = backgroundCanvasGroup.Alpha = 0;
        background.Enabled = false;
        shade.Tapped += lineView.UserRequestedViewAdvancement;
    }

    protected override void OnUpdate()
    {
        var group = RootCanvasGroup!;
        group.Alpha = isVisible && !IsAside ? 1 : 0;
        group.Interactable = group.BlocksRaycasts = takesTouches && !IsAside;

        readOn.SetActive(shade.Target == null && lineView.WaitsForReader);
        var wasSeen = guide.Alpha > 0;
        guide.Alpha = Approach(guide.Alpha, isGuideWanted ? 1 : 0, FadeSeconds);
        if (wasSeen && guide.Alpha == 0)
            lineView.ClearText();
        backgroundCanvasGroup.Alpha = Approach(backgroundCanvasGroup.Alpha, BackgroundAlpha, BackgroundFadeSeconds);
    }

    /// <summary>The bubble stands low, or close above what is pointed at there: faces, which are higher, are seen all the time.</summary>
    protected override void OnLateUpdate()
    {
        var bubble = guide.SceneObject.Rect;
        var all = shade.SceneObject.Rect.Rect;
        var isBelow = shade.Hole.Width <= 0 || shade.Hole.Center.Y > all.Center.Y - all.Height * 0.12f;
        var y = (isBelow ? 248 : shade.Hole.YMax - all.YMin + 48) + offsetY;
        bubble.AnchoredPosition = new(0, float.Lerp(bubble.AnchoredPosition.Y, y, Math.Min(1, Host.Time.UnscaledDelta * 12)));
    }

    private int BackgroundAlpha => isBackgroundWanted && shade.Target == null ? 1 : 0;

    private float Approach(float value, float target, float seconds)
    {
        var step = Host.Time.Delta / seconds;
        return Math.Abs(target - value) <= step ? target : value + Math.Sign(target - value) * step;
    }

    private void Arrange(int x, int flip, bool isFull)
    {
        ActorOffsetX(x);
        FlipActor(flip);
        backgroundAtBottom.SetActive(!isFull);
        background.SceneObject.SetActive(isFull);
        ShowBackground();
    }

    /// <summary>What is to be pressed lies below something else, such as a message.</summary>
    private bool IsAside => isAsked || shade.Target != null
        && shade.Target!.SceneObject.GetComponentInParent<IVisualCanvasBase>() is { } owner
        && owner is not IVisualNavigationBar && !ReferenceEquals(owner, popupFactory.GetCurrentPopup());
}

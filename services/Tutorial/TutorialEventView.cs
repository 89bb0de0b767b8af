using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The tutorial's overlay: a small guide with a speech bubble, a light on the button to press, and a paw that points at it.
/// It hides when another screen covers the button, so that the player never gets stuck.
/// </summary>
public sealed class TutorialEventView : UICanvasComponentView<EmptyViewModel>, IPassingNote, IVisualCanvasBackButtonOverride, IGoesOn, IOnlyWay
{
    private const float FadeSeconds = 0.2f;
    private const float BackgroundFadeSeconds = 0.3f;

    /// <summary>The guide's distance from the middle when standing beside the bubble.</summary>
    public const int ActorAside = 376;

    /// <summary>The width that the guide takes at the bubble's left.</summary>
    private const float RoomAside = 216;

    /// <summary>The usual height of the bubble above the screen's lower end. At home it is below the golden button and the character's speech.</summary>
    private const float UsualPlace = 188;

    /// <summary>The room that the paw needs beside the button.</summary>
    private const float PawLength = 130;

    /// <summary>The size of the paw's picture beyond the button's corner.</summary>
    private const float PawReach = 170;

    /// <summary>The least distance between the bubble and what it must not cover.</summary>
    private const float Gap = 44;
    private const float GapToEnd = 16;

    /// <summary>A press so soon after the guide has appeared was meant for the screen below.</summary>
    private const double SecondsUntilRead = 0.5;

    /// <summary>After a button was pressed, often several times, further presses are ignored for a moment.</summary>
    private const double SecondsInHurry = 0.4;

    /// <summary>Presses in such quick succession on one place are meant for the button that was there at the first.</summary>
    private const double SecondsBetweenHurried = 0.6;

    [Authored] private TutorialShade shade = null!;
    [Authored] private CanvasGroup backgroundCanvasGroup = null!;
    [Authored] private Image background = null!;
    [Authored] private SceneObject backgroundAtBottom = null!;
    [Authored] private CanvasGroup guide = null!;
    [Authored] private SkeletonAnimation skeletonActor = null!;
    [Authored] private RectTransform bubble = null!;
    [Authored] private SceneObject leftBubble = null!;
    [Authored] private SceneObject centerBubble = null!;
    [Authored] private CanvasGroup pawIndicator = null!;
    [Authored] private DialogueSimpleLineView lineView = null!;

    /// <summary>Shows that a tap leads on.</summary>
    [Authored] private SceneObject readOn = null!;
    [Authored] private SceneObject skip = null!;
    private PopupFactory popupFactory = null!;
    private bool isVisible = true;
    private bool takesTouches = true;
    private bool isBackgroundWanted;
    private bool isGuideWanted;

    private float offsetY;
    private Vector2 pawOffset;

    /// <summary>The lower end of guide and bubble, from the middle of the window's lower edge.</summary>
    private Vector2 place = new(0, UsualPlace);
    private IVisualCanvasBase? placedOn;
    private double seenSince = double.MaxValue;
    private bool pointed;
    private Rect formerHole;
    private double hurriedUntil;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public SkeletonAnimation Actor => skeletonActor;

    /// <summary>Fades guide and bubble.</summary>
    public CanvasGroup Guide => guide;

    [Inject]
    public void Constructor(PopupFactory popupFactory) => this.popupFactory = popupFactory;

    /// <summary>While the overlay is hidden, others decide.</summary>
    public override bool PreventGlobalBackInput() => takesTouches && !IsAside;

    /// <summary>Escape presses a "back" button that the guide points at.</summary>
    public void GoBack()
    {
        if (takesTouches && !IsAside && shade.Target?.SceneObject.GetComponent<IWayBack>() is not null)
            EventSystem.Tell<ISubmit>(shade.Target.SceneObject, static x => x.OnSubmit());
    }

    /// <summary>Ends the running chapter.</summary>
    [Wired]
    public void Skip() => (lineView.Presenter as NLTutorialPresenter)?.Skip();

    public void SetSkippable(bool isSkippable) => skip.SetActive(isSkippable);

    /// <summary>Also moves the keyboard's focus to the button, if it shows.</summary>
    public void ShowPaw(Button button, int x, int y)
    {
        (shade.Target, pawOffset) = (button.SceneObject.Rect, new(x, y));
        if (Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.WalkTo(button.SceneObject);
    }

    public void HidePaw() => shade.Target = null;

    /// <param name="sprite">None keeps the picture that is there.</param>
    public void SetBackground(Sprite? sprite, float opacity)
    {
        if (sprite is not null)
            (background.Sprite, background.Enabled) = (sprite, true);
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

    /// <summary>Shows the background behind the guide, but never over a button to press.</summary>
    public void ShowBackground() => isBackgroundWanted = true;

    /// <summary>All fades have ended.</summary>
    public bool IsSettled => guide.Alpha == (isGuideWanted ? 1 : 0) && backgroundCanvasGroup.Alpha == BackgroundAlpha;

    /// <summary>Puts the guide beside the bubble when x is negative, else on top of it. The bubble's tail points there.</summary>
    public void ActorOffsetX(int x)
    {
        var isLeft = x < 0;
        leftBubble.SetActive(isLeft);
        centerBubble.SetActive(!isLeft);
        bubble.OffsetMin = bubble.OffsetMin with { X = isLeft ? RoomAside : 0 };
        skeletonActor.SceneObject.Rect.AnchoredPosition = new(x, isLeft ? 14 : bubble.Height);
    }

    /// <summary>Raises guide and bubble above their usual place.</summary>
    public void ActorOffsetY(int y) => offsetY = y;

    /// <param name="f">-1 mirrors the guide.</param>
    public void FlipActor(int f) => skeletonActor.Transform.LocalScale = new(f < 0 ? -1 : 1, 1, 1);

    public void BottomUI() => Arrange(-ActorAside, -1, isFull: false);

    public void FullScreenUI() => Arrange(0, 1, isFull: true);

    public void SetInteractable(bool value) => takesTouches = value;

    public void SetVisible(bool value) => isVisible = value;

    protected override void OnCreated()
    {
        base.OnCreated();
        guide.Alpha = backgroundCanvasGroup.Alpha = pawIndicator.Alpha = 0;
        background.Enabled = false;
        shade.Tapped += OnTapped;
    }

    private void OnTapped(PointerEvent? press)
    {
        var now = Host.Time.UnscaledSeconds;
        if (press is not null && now < hurriedUntil && IsOnFormerHole(press.Position))
        {
            hurriedUntil = now + SecondsBetweenHurried;
        }
        else if (now - seenSince >= SecondsUntilRead)
        {
            lineView.UserRequestedViewAdvancement();
        }
    }

    private bool IsOnFormerHole(Vector2 screen) =>
        ScreenMapping.TryToLocal(shade.Transform, ScreenMapping.CameraOf(shade.Transform), screen, out var local) && formerHole.Contains(local);

    protected override void OnUpdate()
    {
        var group = RootCanvasGroup!;
        group.Alpha = isVisible && !IsAside ? 1 : 0;
        group.Interactable = group.BlocksRaycasts = takesTouches && !IsAside;
        if (group.BlocksRaycasts)
            LetGoOfCovered();

        readOn.SetActive(shade.Target == null && lineView.WaitsForReader);
        var wasSeen = guide.Alpha > 0;
        guide.Alpha = Approach(guide.Alpha, isGuideWanted ? 1 : 0, FadeSeconds);
        if (wasSeen && guide.Alpha == 0)
            lineView.ClearText();
        backgroundCanvasGroup.Alpha = Approach(backgroundCanvasGroup.Alpha, BackgroundAlpha, BackgroundFadeSeconds);
        pawIndicator.Alpha = Approach(pawIndicator.Alpha, shade.Hole.Width > 0 ? 1 : 0, FadeSeconds);
        seenSince = group.Alpha * guide.Alpha == 0 ? double.MaxValue : pointed ? Host.Time.UnscaledSeconds + SecondsInHurry
            : Math.Min(seenSince, Host.Time.UnscaledSeconds);
        pointed = shade.Target != null;
        if (pointed)
            (formerHole, hurriedUntil) = (shade.Hole, Host.Time.UnscaledSeconds + SecondsBetweenHurried);
    }

    /// <summary>Takes the keyboard's focus from covered buttons, which touches don't reach either.</summary>
    private void LetGoOfCovered()
    {
        var events = Host.Part<EventSystem>();
        if (events.Selected is { } item && item != shade.Target.Live()?.SceneObject && item.GetComponentInParent<IVisualCanvasBase>() is { } owner
            && (owner is IVisualNavigationBar || ReferenceEquals(owner, popupFactory.GetCurrentPopup())))
            events.Selected = null;
    }

    /// <summary>After a press the bubble stays where it is until the screen changes, so that the result isn't covered.</summary>
    protected override void OnLateUpdate()
    {
        shade.Follow();
        var screen = popupFactory.GetCurrentPopup().Live();
        if (shade.Hole.Width > 0)
        {
            place = FindPlace();
            PlacePaw();
        }
        else if (!ReferenceEquals(screen, placedOn))
            place = new(0, UsualPlace);
        placedOn = screen;
        var all = guide.SceneObject.Rect;
        var highest = shade.SceneObject.Rect.Rect.Height - all.Height - Gap;
        var (now, next) = (all.AnchoredPosition, place with { Y = Math.Max(place.Y, Math.Min(place.Y + offsetY, highest)) });
        // Between two columns the guide doesn't wander across the window.
        all.AnchoredPosition = now.X != next.X ? next : Vector2.Lerp(now, next, Math.Min(1, Host.Time.UnscaledDelta * 12));
    }

    /// <summary>Puts the paw at the button's upper right corner, or at another one near the screen's edge, and lets it tap.</summary>
    private void PlacePaw()
    {
        var (corner, side) = FindCorner();
        var paw = pawIndicator.SceneObject.Rect;
        paw.LocalScale = new(side, 1);
        paw.AnchoredPosition = corner - shade.SceneObject.Rect.Rect.Center
            + side * new Vector2(10 * (float)Math.Abs(Math.Sin(Host.Time.UnscaledSeconds * 4))) + pawOffset;
    }

    /// <returns>The corner at which the paw points, and the way from there to the rest of it.</returns>
    private (Vector2 Corner, Vector2 Side) FindCorner()
    {
        var (all, hole) = (shade.SceneObject.Rect.Rect, shade.Hole);
        // The shade is wider than the window.
        var edge = all.Center.X + Host.Part<GameScreen>().Area.Width / 2;
        // A wide button has room for the paw above itself.
        if (hole.Width > 3 * PawLength)
            hole = hole with { Width = Math.Min(hole.XMax, edge - PawLength) - hole.X };
        var side = new Vector2(hole.XMax + PawLength > edge ? -1 : 1, hole.YMax + PawLength > all.YMax ? -1 : 1);
        return (hole.Center + side * hole.Size / 2, side);
    }

    /// <summary>
    /// Finds a place for the bubble that covers neither the button to press nor the part of its panel beside and above it, where prices and gains are.
    /// With two columns, the bubble is in the other one.
    /// </summary>
    private Vector2 FindPlace()
    {
        var (all, hole) = (shade.SceneObject.Rect.Rect, shade.Hole);
        var (first, last) = popupFactory.Columns;
        var column = first == last ? 0 : hole.Center.X - all.Center.X > (first + last) / 2 ? first : last;
        var size = guide.SceneObject.Rect.Size + new Vector2(0, centerBubble.ActiveSelf ? skeletonActor.SceneObject.Rect.Height : 0);
        var left = all.Center.X + column - size.X / 2;
        var (corner, side) = FindCorner();
        var paw = Rect.FromMinMax(Vector2.Min(corner, corner + side * PawReach), Vector2.Max(corner, corner + side * PawReach));

        var free = hole;
        for (var around = shade.Target!.Parent; around is RectTransform; around = around.Parent)
        {
            if (around.SceneObject.GetComponent<Panel>() is not { Enabled: true })
                continue;
            var area = shade.AreaOf((RectTransform)around);
            if (area.Width <= 0)
                continue;
            var larger = free.Union(Rect.FromMinMax(area.Min with { Y = Math.Max(area.YMin, hole.YMin) }, area.Max));
            // A panel that leaves no room for the bubble may be covered.
            if (isGuideWanted && FindHeight(larger, null) is null)
                break;
            free = larger;
        }
        shade.Surroundings = free;
        return new(column, FindHeight(free, paw) ?? FindHeight(free, null) ?? UsualPlace);

        float? FindHeight(Rect free, Rect? paw)
        {
            var kept = free with { Y = free.Y - Gap, Height = free.Height + 2 * Gap };
            var besidePaw = kept.Union(paw ?? kept);
            ReadOnlySpan<float> heights = [all.YMin + UsualPlace, kept.YMax, besidePaw.YMax, kept.YMin - size.Y - 1, besidePaw.YMin - size.Y - 1];
            float? nearest = null;
            foreach (var height in heights)
            {
                var bubble = new Rect(left, height, size.X, size.Y);
                var way = height - all.YMin - UsualPlace;
                if (height >= all.YMin + GapToEnd && bubble.YMax + GapToEnd <= all.YMax && !bubble.Overlaps(kept) && paw?.Overlaps(bubble) != true
                    && Math.Abs(way) < Math.Abs(nearest ?? float.MaxValue))
                    nearest = way;
            }
            return UsualPlace + nearest;
        }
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

    /// <summary>
    /// Another screen covers the button to press, or the button has just gone with its own screen. A question or message that the guide doesn't point at is
    /// answered first, also while there is no button, and when it was there before the guide.
    /// </summary>
    private bool IsAside
    {
        get
        {
            if (shade.Target is { IsDestroyed: true })
                return true;
            var owner = shade.Target?.SceneObject.GetComponentInParent<IVisualCanvasBase>();
            var top = popupFactory.GetVisiblePopup<IVisualCanvasBase>(static x => x is not IPassingNote);
            var isQuestion = top is GenericOneButtonPopupView || !ReferenceEquals(top, popupFactory.GetCurrentPopup());
            return !ReferenceEquals(top, owner) && (isQuestion || owner is not (null or IVisualNavigationBar));
        }
    }
}

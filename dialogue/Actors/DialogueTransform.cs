using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Turns the slots that scripts name into places on the stage, and moves the actor between them.</summary>
public sealed class DialogueTransform : Component, IDialogueTransform, IDialogueComponentSnapshotHandler
{
    /// <summary>How far beside its slot a hidden actor stands.</summary>
    private const float Outside = 20;

    /// <summary>From this offset on, an actor stands out of sight beside the stage.</summary>
    private const float OutsideOffset = 7;

    /// <summary>The shape of screen for which figures have their own size, and the widest one that makes them smaller.</summary>
    private const float ReferenceAspect = 9f / 17;
    private const float WidestAspect = 9f / 16;

    private const float AspectTolerance = 0.0001f;

    /// <summary>Beside the text of a wide window a close-up would show a hand without its arm. There it is larger and lower, and ends above the hand.</summary>
    private const float CloserBeside = 0.25f;
    private const float LowerBeside = 1.5f;
    private const float WideBeside = 1.5f;

    private const float SecondsAside = 0.3f;
    private const float LeastStepAside = 0.05f;

    /// <summary>The centre of a close-up. Its scale is the zoom.</summary>
    [Authored] private RectTransform? closeUp;

    private float offsetY;
    private float destinationY;

    /// <summary>How far it stands from its place to make room, and how far it shall. It goes there while it walks, too.</summary>
    private float aside;
    private float asideNext;
    private float asideSpeed;
    private bool flipX;
    private bool flipY;
    private float lastScreenAspect;

    /// <summary>A new walk ends the one before.</summary>
    private int walks;
    private int climbs;
    private bool isWalking;

    public RectTransform? CloseUp { get => closeUp; set => closeUp = value; }

    public DialogueObjectPosition CurrentPositionInfo { get; set; } = DialogueObjectPosition.Hidden;

    /// <summary>After going back to this moment, the actor is at this position.</summary>
    public DialogueObjectPosition Destination { get; private set; } = DialogueObjectPosition.Hidden;

    public bool FlipX
    {
        get => flipX;
        set
        {
            if (flipX == value)
                return;
            flipX = value;
            UpdateLocalPositionAndScale();
        }
    }

    public bool FlipY
    {
        get => flipY;
        set
        {
            if (flipY == value)
                return;
            flipY = value;
            UpdateLocalPositionAndScale();
        }
    }

    private float ScreenAspect
    {
        get
        {
            var size = Host.Part<GameScreen>().Size;
            return size.X / size.Y;
        }
    }

    /// <summary>Among the people on the stage: neither on the way out nor seen from near.</summary>
    public bool StandsOnStage => Destination is { Cleared: false, IsCloseUp: false } && MathF.Abs(Destination.Offset) < OutsideOffset;

    /// <summary>The actor's own position and scale, without the room it makes for others.</summary>
    public (float X, float Scale) OwnPlace => TryCalculateLocalPosition(Destination, out var place, out var scale) ? (place.X - aside, scale.X) : default;

    public void OnSceneObjectCreated() { }

    public void OnSceneObjectDestroyed() { }

    public void SetPosition(DialogueObjectPosition positioning)
    {
        if (FindStage() is null)
            return;
        walks++;
        isWalking = false;
        if (positioning.Cleared)
            aside = asideNext = 0;
        CurrentPositionInfo = Destination = positioning;
        UpdateLocalPositionAndScale();
    }

    /// <summary>Places the actor anew on a stage of another size. A walk goes on.</summary>
    public void Refit() => UpdateLocalPositionAndScale();

    public void SetPositionLeft() => SetPosition(StandingAt(DialoguePositionSlot.Left));

    public void SetPositionCenter() => SetPosition(StandingAt(DialoguePositionSlot.Center));

    public void SetPositionRight() => SetPosition(StandingAt(DialoguePositionSlot.Right));

    public void Clear() => SetPosition(CurrentPositionInfo with { Cleared = true });

    public void Leave() => Destination = Destination with { Cleared = true };

    /// <param name="y">Above the floor, in units of the parent.</param>
    public void SetPositionY(float y)
    {
        climbs++;
        offsetY = destinationY = y;
        UpdateLocalPositionAndScale();
    }

    /// <summary>Moves the actor aside for others, or back to its own place with 0.</summary>
    public void StepAside(float distance)
    {
        if (MathF.Abs(distance - asideNext) >= LeastStepAside)
            (asideNext, asideSpeed) = (distance, MathF.Abs(distance - aside) / SecondsAside);
    }

    /// <summary>Slides sideways. Height, size and the rest of the destination count at the end, also when the walk is cut short.</summary>
    public IEnumerator Move(DialogueObjectMovement movement, RoutineCancellationToken cancelToken)
    {
        SceneObject.SetActive(true);
        if (!TryCalculateLocalPosition(movement.Destination, out var end, out _))
            yield break;

        Destination = movement.Destination;
        var start = Transform.LocalPosition.X - AsideAt(Destination);
        end.X -= AsideAt(Destination);
        var (elapsed, own) = (0f, ++walks);
        isWalking = true;
        try
        {
            for (var t = 0f; t < 1 && !cancelToken.IsCancellationRequested && walks == own;)
            {
                t = PartOf(elapsed, movement.Duration);
                var x = float.Lerp(start, end.X, Ease(t, movement.Easing)) + AsideAt(movement.Destination);
                Transform.LocalPosition = Transform.LocalPosition with { X = x };
                elapsed += Host.Time.Delta;
                yield return null;
            }
        }
        finally
        {
            // Else another command has sent the actor somewhere else, or off the stage.
            if (!IsDestroyed && walks == own)
            {
                var leaves = Destination.Cleared;
                SetPosition(movement.Destination);
                if (leaves)
                    Leave();
            }
        }
    }

    public IEnumerator MoveY(float moveY, float duration, List<Maths.Easing.EasingFunction>? easing)
    {
        var (start, elapsed, own) = (offsetY, 0f, ++climbs);
        destinationY = moveY;
        try
        {
            for (var t = 0f; t < 1 && climbs == own;)
            {
                t = PartOf(elapsed, duration);
                Climb(float.Lerp(start, moveY, Ease(t, easing)));
                elapsed += Host.Time.Delta;
                yield return null;
            }
        }
        finally
        {
            if (climbs == own && !IsDestroyed)
                Climb(moveY);
        }

        void Climb(float y)
        {
            Transform.LocalPosition += new Vector3(0, y - offsetY, 0);
            offsetY = y;
        }
    }

    /// <summary>False when the object stands on no stage.</summary>
    public bool TryCalculateLocalPosition(DialogueObjectPosition positioning, out Vector3 localPosition, out Vector3 localScale)
    {
        (localPosition, localScale) = (Vector3.Zero, Vector3.One);
        if (FindStage() is not { } stage)
            return false;

        var floor = positioning switch
        {
            { IsCloseUp: true, Cleared: false } => stage.StageForCloseUp,
            { Slot: DialoguePositionSlot.Left } => stage.StageFloorLeft,
            { Slot: DialoguePositionSlot.Right } => stage.StageFloorRight,
            _ => stage.StageFloorCenter,
        };
        var own = positioning.IsCloseUp && closeUp != null ? closeUp : null;
        var reference = stage.StageFloorCenter is { } center ? center.LocalScale : Vector3.One;
        var scale = positioning.Scale >= 0 ? positioning.Scale : own?.LocalScale.X ?? 1;
        if (lastScreenAspect == 0)
            lastScreenAspect = ScreenAspect;

        var floorScale = floor?.LocalScale.X ?? 1;
        var wide = own is null ? 0 : Math.Min(stage.Beside / WideBeside, 1);
        localScale = reference * (floorScale / reference.X * scale * (1 + wide * CloserBeside) * AspectCorrection(lastScreenAspect));
        var anchor = (floor?.Position ?? stage.Transform.Position) - localScale * (own?.LocalPosition ?? Vector3.Zero) - new Vector3(0, wide * LowerBeside, 0);
        localPosition = Transform.Parent is { } parent ? parent.InverseTransformPoint(anchor) : anchor;
        if (positioning.Cleared)
        {
            // However wide the figure and the window are, and to whichever side it stood from its place.
            var away = Outside + MathF.Abs(positioning.Offset) + stage.Beside;
            localPosition.X += positioning.Slot == DialoguePositionSlot.Left ? -away : away;
            return true;
        }
        localPosition.X += positioning.Offset;
        localPosition.X += AsideAt(positioning);
        if (MathF.Abs(positioning.Offset) >= OutsideOffset)
            localPosition.X += MathF.Sign(positioning.Offset) * stage.Beside / 2;
        return true;
    }

    public void WriteSnapshot(SnapshotWriterScope scope)
    {
        scope.Write(Destination.IsCloseUp);
        scope.Write(Destination.Scale);
        scope.Write((int)Destination.Slot);
        scope.Write(Destination.Cleared);
        scope.Write(Destination.Offset);
        scope.Write(destinationY);
        scope.Write(flipX);
        scope.Write(flipY);
    }

    /// <summary>Puts the actor at once where it stood then.</summary>
    public void ReadSnapshot(SnapshotReaderScope scope)
    {
        var place = new DialogueObjectPosition
        {
            IsCloseUp = scope.ReadBoolean(), Scale = scope.ReadSingle(), Slot = (DialoguePositionSlot)scope.ReadInt32(),
            Cleared = scope.ReadBoolean(), Offset = scope.ReadSingle(),
        };
        climbs++;
        (offsetY, flipX, flipY) = (destinationY = scope.ReadSingle(), scope.ReadBoolean(), scope.ReadBoolean());
        SetPosition(place);
    }

    protected override void OnLateUpdate()
    {
        if (aside != asideNext)
            GoAside();
        if (Math.Abs(ScreenAspect - lastScreenAspect) <= AspectTolerance)
            return;
        lastScreenAspect = ScreenAspect;
        Refit();
    }

    private void GoAside()
    {
        var left = asideNext - aside;
        aside = MathF.Abs(left) <= asideSpeed * Host.Time.Delta ? asideNext : aside + MathF.Sign(left) * asideSpeed * Host.Time.Delta;
        if (!isWalking)
            UpdateLocalPositionAndScale();
    }

    /// <summary>Actors who have left or are in a close-up make no room.</summary>
    private float AsideAt(DialogueObjectPosition positioning) => positioning is { Cleared: false, IsCloseUp: false } ? aside : 0;

    private static DialogueObjectPosition StandingAt(DialoguePositionSlot slot) => DialogueObjectPosition.Default with { Scale = 1, Slot = slot };

    /// <summary>Wide screens see less of the stage's height, so figures shrink a little; tall ones leave them as they are.</summary>
    private static float AspectCorrection(float aspect) => aspect <= ReferenceAspect + AspectTolerance ? 1 : ReferenceAspect / Math.Min(aspect, WidestAspect);

    private static float PartOf(float elapsed, float duration) => duration > 0 ? Math.Clamp(elapsed / duration, 0, 1) : 1;

    private static float Ease(float t, List<Maths.Easing.EasingFunction>? easing)
    {
        foreach (var function in easing ?? [])
            t = function(t);
        return Math.Clamp(t, 0, 1);
    }

    private IDialogueStage? FindStage() => Transform.Parent?.GetComponentInParent<IDialogueStage>();

    private void UpdateLocalPositionAndScale()
    {
        if (!TryCalculateLocalPosition(CurrentPositionInfo, out var place, out var scale))
            return;
        var y = place.Y + offsetY;
        if (flipY && Transform is RectTransform rect)
        {
            // Turned about its pivot, it would stand below the floor.
            var height = rect.SizeDelta.Y * Math.Abs(rect.LocalScale.Y);
            y += Maths.Remap(rect.Pivot.Y, 0, 1, height, -height);
        }
        Transform.LocalPosition = new(isWalking ? Transform.LocalPosition.X : place.X, y, place.Z);
        Transform.LocalScale = new(flipX ? -scale.X : scale.X, flipY ? -scale.Y : scale.Y, scale.Z);
    }
}

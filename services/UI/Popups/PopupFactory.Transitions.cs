using System.Numerics;
using Brindle;
using Nightlore.Engine;
using EasingFunction = Nightlore.Engine.Maths.Easing.EasingFunction;

namespace Nightlore;

/// <summary>
/// Transitions of views. A closing view is marked when it has faded out, and ends then.
/// </summary>
public sealed partial class PopupFactory
{
    private const float ExitSeconds = 0.09f;
    internal const float EnterSeconds = 0.21f;
    private const float SimpleSeconds = 0.3f;
    private const float AxisDistance = 60;
    private const double LongestPicture = 1.5;

    private static readonly Vector3 flat = new(1, 1, 0);

    private int still;

    /// <summary>Keeps the current picture while several screens open and close on the way to another one, but not for long.</summary>
    public IDisposable KeepPicture()
    {
        still++;
        var picture = host.Part<Display>().Keep();
        var isOver = false;
        var end = new Release(() =>
        {
            if (isOver)
                return;
            isOver = true;
            still--;
            picture.Dispose();
        });
        EndLaterAsync().Forget();
        return end;

        async Task EndLaterAsync()
        {
            await Wait.UnscaledSeconds(LongestPicture, host.ExitToken);
            end.Dispose();
        }
    }

    private async Task DoPopupOpenTransitionAsync(ViewTransitionType type, IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup, Action onOpenFinished)
    {
        using var block = inputService.Block("PopupOpenTransition");
        try
        {
            await (type switch
            {
                _ when still > 0 => Now(onOpenFinished),
                ViewTransitionType.None => Now(onOpenFinished),
                ViewTransitionType.FadeThrough => DoFadeThroughAsync(currentPopup, nextPopup, onOpenFinished, closeCurrent: false),
                ViewTransitionType.SimpleFade => DoSimpleNextPopupFadeAsync(nextPopup, onOpenFinished),
                _ => DoFadeEnterAsync(nextPopup, onOpenFinished),
            });
        }
        finally
        {
            ProcessPopupsLifecycleWaitingToExit();
        }
    }

    private async Task DoPopupChangeTransitionAsync(ViewTransitionType type, IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup)
    {
        using var block = inputService.Block("PopupChangeTransition");
        await (type switch
        {
            _ when still > 0 => Now(() => MarkPopupForExitAndUpdateLifeCycle(currentPopup)),
            ViewTransitionType.None => Now(() => MarkPopupForExitAndUpdateLifeCycle(currentPopup)),
            ViewTransitionType.FadeThrough => DoFadeThroughAsync(currentPopup, nextPopup, null, closeCurrent: true),
            ViewTransitionType.SharedAxisXLeft => DoSharedAxisTransitionXYAsync(currentPopup, nextPopup, -Vector3.UnitX),
            ViewTransitionType.SharedAxisXRight => DoSharedAxisTransitionXYAsync(currentPopup, nextPopup, Vector3.UnitX),
            ViewTransitionType.SharedAxisYUp => DoSharedAxisTransitionXYAsync(currentPopup, nextPopup, Vector3.UnitY),
            ViewTransitionType.SharedAxisYDown => DoSharedAxisTransitionXYAsync(currentPopup, nextPopup, -Vector3.UnitY),
            ViewTransitionType.SharedAxisZForward => DoSharedAxisTransitionZAsync(currentPopup, nextPopup, forward: true),
            ViewTransitionType.SharedAxisZBackward => DoSharedAxisTransitionZAsync(currentPopup, nextPopup, forward: false),
            _ => DoSimpleFadeAsync(currentPopup, nextPopup),
        });
    }

    private async Task DoPopupCloseTransitionAsync(PopupStackEntry entry)
    {
        using var block = inputService.Block("PopupCloseTransition");
        await Wait.Until(() => entry.Popup is not null || entry.IsGone);
        // The view below is seen in a moment, and its pictures may have been put to rest.
        if (stack.FindTopThatStays() is { } below)
            SceneRenderer.LoadPixelsAsync(below.SceneObject).Forget();
        if (entry.Popup.Live() is IVisualViewUnloadBeforeExitAsync unloading)
            await Logged(unloading.UnloadBeforeExitAsync());
        if (entry.Popup.Live() is not { } view)
        {
            ProcessPopupsLifecycleWaitingToExit();
            return;
        }
        // What comes back is there, and has the whole window, before it is seen.
        sorting.UpdateHiddenViews();
        if (view.TransitionType != ViewTransitionType.None && still == 0)
            await FadeOutAsync(view, view.TransitionType == ViewTransitionType.SimpleFade ? SimpleSeconds : 0.075f);
        MarkPopupForExitAndUpdateLifeCycle(view);
    }

    private static Task Now(Action action)
    {
        action();
        return Task.CompletedTask;
    }

    private static async Task DoFadeEnterAsync(IVisualCanvasBase popup, Action onOpenFinished)
    {
        await FadeAndScaleVisualElementAsync(popup, null, 0, new(0.8f, 0.8f, 0), 0.045f, 0.15f);
        onOpenFinished();
    }

    private async Task DoFadeThroughAsync(IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup, Action? onOpenFinished, bool closeCurrent)
    {
        var small = new Vector3(0.92f, 0.92f, 0);
        SetAlpha(nextPopup, 0);
        SetScale(nextPopup, small);
        await FadeOutAsync(currentPopup, ExitSeconds, Maths.Easing.InCirc);
        onOpenFinished?.Invoke();
        if (closeCurrent)
            MarkPopupForExitAndUpdateLifeCycle(currentPopup);
        await FadeAndScaleVisualElementAsync(nextPopup, Maths.Easing.OutCirc, 0.2f, small, EnterSeconds, EnterSeconds);
        if (closeCurrent || currentPopup.Live() is not { } below || stack.Entries.Any(x => x.IsHidden && ReferenceEquals(x.Popup, below)))
            return;
        SetAlpha(below, 1);
        SetScale(below, flat);
    }

    private async Task DoSimpleFadeAsync(IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup)
    {
        SetAlpha(nextPopup, 0);
        MarkPopupForExitAndUpdateLifeCycle(currentPopup);
        await FadeAsync(nextPopup, 0, 1, SimpleSeconds);
    }

    private static async Task DoSimpleNextPopupFadeAsync(IVisualCanvasBase nextPopup, Action onOpenFinished)
    {
        SetAlpha(nextPopup, 0);
        onOpenFinished();
        await FadeAsync(nextPopup, 0, 1, SimpleSeconds);
    }

    /// <summary>Moves both views at the same pace, while the old one fades out.</summary>
    private async Task DoSharedAxisTransitionXYAsync(IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup, Vector3 direction)
    {
        SetAlpha(nextPopup, 0);
        var fadeOut = FadeOutAsync(currentPopup, ExitSeconds);
        if (currentPopup.Live()?.ViewTransform is { } old)
            Animations.MoveVisualElementAsync(old, old.Position, old.Position + direction * AxisDistance * (ExitSeconds / EnterSeconds), ExitSeconds).Forget();
        if (nextPopup.ViewTransform is { } moved)
            Animations.MoveVisualElementAsync(moved, moved.Position - direction * AxisDistance, moved.Position, EnterSeconds).Forget();
        await fadeOut;
        MarkPopupForExitAndUpdateLifeCycle(currentPopup);
        await FadeAsync(nextPopup, 0, 1, EnterSeconds);
    }

    private async Task DoSharedAxisTransitionZAsync(IVisualCanvasBase? currentPopup, IVisualCanvasBase nextPopup, bool forward)
    {
        const float Growth = 0.042857148f;
        SetAlpha(nextPopup, 0);
        var fadeOut = FadeOutAsync(currentPopup, ExitSeconds);
        var (oldSize, startSize) = forward ? (1 + Growth, 0.8f) : (1 - Growth, 1.2f);
        if (currentPopup.Live()?.ViewTransform is { } old)
            Animations.ScaleVisualElementAsync(old, Vector3.One, new(oldSize, oldSize, 1), ExitSeconds).Forget();
        if (nextPopup.ViewTransform is { } scaled)
            Animations.ScaleVisualElementAsync(scaled, new(startSize, startSize, 0), Vector3.One, EnterSeconds).Forget();
        await fadeOut;
        MarkPopupForExitAndUpdateLifeCycle(currentPopup);
        await FadeAsync(nextPopup, 0, 1, EnterSeconds);
    }

    private static Task FadeAndScaleVisualElementAsync(
        IVisualCanvasBase popup, EasingFunction? ease, float fadeFrom, Vector3 scaleFrom, float fadeTime, float scaleTime) =>
        Task.WhenAll(
            FadeAsync(popup, fadeFrom, 1, fadeTime, ease),
            popup.ViewTransform is { } transform ? Animations.ScaleVisualElementAsync(transform, scaleFrom, Vector3.One, scaleTime, ease) : Task.CompletedTask);

    /// <summary>Fades from the current alpha, so that a hidden view doesn't appear.</summary>
    private static Task FadeOutAsync(IVisualCanvasBase? popup, float time, EasingFunction? ease = null) =>
        FadeAsync(popup, popup.Live()?.RootCanvasGroup.Live()?.Alpha ?? 1, 0, time, ease);

    private static Task FadeAsync(IVisualCanvasBase? popup, float from, float to, float time, EasingFunction? ease = null) =>
        popup.Live()?.RootCanvasGroup is { IsDestroyed: false } group
            ? Animations.FadeVisualElementAsync(group, from, to, time, ease: ease) : Task.CompletedTask;

    private static void SetScale(IVisualCanvasBase view, Vector3 scale)
    {
        if (view.ViewTransform is { IsDestroyed: false } transform)
            transform.LocalScale = scale;
    }
}

using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

public sealed class TutorialBalloonCatCommandHandler(TutorialBalloonCatCommandKey key, CampusPlayback playback) : TutorialScreenHandler(key, playback)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = Presenter.StartRoutine(command.EqualsAliasName(TutorialBalloonCatCommandKey.BRING_BALLOON_CAT) ? Bring() : Point());
        return true;
    }

    private IEnumerator Bring()
    {
        yield return WaitFor(() => playback.View.Controller is { IsInitialized: true });
        if (playback != null)
            yield return playback.View.BringTutorialFlyingCatAsync();
    }

    private IEnumerator Point()
    {
        yield return WaitFor(() => playback.View.Controller is { IsInitialized: true });
        if (playback == null)
            yield break;
        var (view, tutorial) = (playback.View, (NLTutorialPresenter)Presenter);
        var flight = view.DoTutorialFlyingCatAsync();
        var cat = view.Controller!.FlyingCat;
        if (view.OfferTouch(cat.Transform, cat.ThrowCoins) is { } basket)
            tutorial.OnButtonHighlighted?.Invoke(basket, 0, 0);
        try
        {
            yield return flight;
        }
        finally
        {
            tutorial.OnButtonHighlightedEnded?.Invoke();
            if (view is { IsDestroyed: false })
                view.WithdrawTouch();
        }
    }
}

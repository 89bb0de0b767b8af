using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ShowPopupPlaybackCommandHandler(
    ShowPopupCommandKey key, IPopupFactory popupFactory, ShowPopupCommandLoader loader) : PlaybackCommandHandlerBase(key)
{
    private const float CoverSeconds = 0.3f;

    private IVisualComponentCanvasView? lastPopup;

    /// <summary>Counts what was begun and ended, so that a popup that was closed before the reader left doesn't open again.</summary>
    private int steps;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        switch (command.Alias)
        {
            case ShowPopupCommandKey.COMMAND_MANGA_FORCE_AUTOPLAY:
                SequenceUtility.ForceMangaAutoPlay = true;
                break;
            case ShowPopupCommandKey.COMMAND_HIDE_VIEW:
                HideView(command.ValueAt(0));
                break;
            // Who goes back to a line has seen the popup before it.
            case ShowPopupCommandKey.COMMAND_BEGIN_ALIAS or ShowPopupCommandKey.COMMAND_END_ALIAS when Presenter.DialogueRunner.IsReturning:
                break;
            case ShowPopupCommandKey.COMMAND_BEGIN_ALIAS when Presenter.DialogueRunner.IsCatchingUp:
                Presenter.StartRoutine(BeginOnArrivalRoutine(command, ++steps));
                break;
            case ShowPopupCommandKey.COMMAND_END_ALIAS when Presenter.DialogueRunner.IsCatchingUp:
                steps++;
                break;
            case ShowPopupCommandKey.COMMAND_BEGIN_ALIAS:
                routine = Presenter.StartRoutine(BeginPopupRoutine(command));
                break;
            case ShowPopupCommandKey.COMMAND_END_ALIAS:
                routine = Presenter.StartRoutine(EndPopupRoutine());
                break;
            default:
                routine = Presenter.StartRoutine(Playback_SHOWPOPUP(command));
                break;
        }
        return true;
    }

    /// <summary>The story goes on, also when the popup fails.</summary>
    private IEnumerator Playback_SHOWPOPUP(DialogueCommand command)
    {
        var presenter = Presenter;
        var lineView = ShowPopupCommandLoader.IsMangaPopup(command) ? presenter.GetPlaybackView<DialogueScriptPlaybackLineView>() : null;
        presenter.BlockContinue(this);
        presenter.ShowUIControls(false);
        try
        {
            yield return loader.LoadMissing(command, presenter);
            if (lineView is not null)
                yield return lineView.CoverAsync(true, CoverSeconds);
            var args = ShowPopupCommandLoader.WithoutForget(command);
            var values = args.Count > 1 && !args[1].HasKey ? args.Values(1).ToArray<object?>() : [];
            var opening = OpenAsync(args.ValueAt(0), values);
            if (!command.ContainsKV(ShowPopupCommandKey.FIRE_AND_FORGET))
            {
                yield return opening;
                if (opening.Result.Live() is { } popup)
                    yield return popup.WaitForExitAsync();
            }
            presenter.AutoAdvanceSetup();
            if (lineView.Live() is not null)
                yield return lineView!.CoverAsync(false, CoverSeconds);
        }
        finally
        {
            presenter.ShowUIControls(true);
            presenter.UnBlockContinue(this);
        }
    }

    private IEnumerator BeginPopupRoutine(DialogueCommand command)
    {
        yield return loader.LoadMissing(command, Presenter);
        var opening = OpenAsync(command.ValueAt(0), [command.ValueAt(1)]);
        yield return opening;
        lastPopup = opening.Result;
    }

    /// <summary>The lines at which the reader goes on may be about the popup.</summary>
    private IEnumerator BeginOnArrivalRoutine(DialogueCommand command, int step)
    {
        while (Presenter.DialogueRunner.IsCatchingUp)
            yield return null;
        if (step == steps)
            yield return BeginPopupRoutine(command);
    }

    private IEnumerator EndPopupRoutine()
    {
        if (lastPopup is null)
            LogError("ShowPopupPlaybackCommand", "EndPopupRoutine called without a BeginPopupRoutine");
        else if (lastPopup.Live() is { } popup)
            yield return popup.WaitForExitAsync();
    }

    private void HideView(string? name)
    {
        foreach (var view in Presenter.ConnectedViews.OfType<IVisualCanvasBase>())
        {
            if (view.Live() is { RootCanvasGroup: { } group } && view.PopupCreationSettings?.Name == name)
                group.Alpha = 0;
        }
    }

    /// <summary>Returns null when the popup can't be opened; the log contains the reason.</summary>
    private async Task<IVisualComponentCanvasView?> OpenAsync(string? popup, object?[] userObjects)
    {
        try
        {
            var address = popup is not null && popupFactory.TryGetPopupSettingByRoute(popup, out var setting) ? setting!.Address : popup;
            return await popupFactory.ShowPopupOnTopByAddressAsync(address ?? "", userObjects);
        }
        catch (Exception e)
        {
            Engine.Log.Exception(e, $"A story can't open '{popup}'");
            return null;
        }
    }
}

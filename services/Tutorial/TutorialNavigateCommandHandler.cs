/*
 * Carries out the tutorial script's navigation commands against the screens that are open.
 * RunCommand picks the work by alias: commands that take time become iterators, which the
 * presenter starts as routines, while the others act at once. The iterators poll frame by frame
 * for a screen, a button, a press or a network response, and on failure can send the script to the
 * node named in JumpOnError. Pointing at a button goes through the presenter's highlight events,
 * not directly to a view. Waits for responses span two commands: BEGIN_WAIT_FOR_RESPONSE counts
 * and listens, END_WAIT_FOR_RESPONSE waits and cleans up, and both share the two collections
 * below.
 */
using System.Collections;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class TutorialNavigateCommandHandler(TutorialNavigateCommandKey key, NLTutorialPresenter presenter) : PlaybackCommandHandlerBase(key)
{
    private const string Tag = "TutorialNavigateCommand";

    /// <summary>Seconds to wait for a button that doesn't appear before the script goes on.</summary>
    private const float Patience = 6;

    /// <summary>Screens may be on top for a moment while others change.</summary>
    private const float SecondsUntilGone = 0.6f;

    /// <summary>
    /// Responses still awaited, by the name of the response's type. An entry stays at 0 until
    /// END_WAIT_FOR_RESPONSE removes it together with its listener, so a present key means that a
    /// listener is registered.
    /// </summary>
    private readonly Dictionary<string, int> networkResponseNames = [];
    private readonly HashSet<string> networkResponseErrored = [];

    private IPopupFactory Popups => presenter.PopupFactory;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (command.ValueAt(0) is not { } name)
        {
            // A bare NAVIGATE has no target and returns false. The aliases go on with an empty
            // name, since ENABLE_UI and DISABLE_UI, for example, don't read it.
            if (command.EqualsAliasName(TutorialNavigateCommandKey.COMMAND_NAME))
                return false;
            name = "";
        }
        var steps = command.Alias.ToUpperInvariant() switch
        {
            TutorialNavigateCommandKey.CONTINUE_BY_BUTTON => ContinueByButton(command, name),
            TutorialNavigateCommandKey.WAIT_FOR_VIEWNAME => WaitForView(x => x.PopupCreationSettings?.Name == name, command),
            TutorialNavigateCommandKey.WAIT_FOR_VIEWTYPE => WaitForView(x => x.GetType().Name == name, command),
            TutorialNavigateCommandKey.WAIT_FOR_BUTTON => WaitForButton(command, name),
            TutorialNavigateCommandKey.STARTSTORY_NAME => WaitFor(presenter.StoryEventService.StartStoryAsync(name)),
            TutorialNavigateCommandKey.END_WAIT_FOR_RESPONSE => EndWaitForResponse(command, name),
            TutorialNavigateCommandKey.HIGHLIGHT => Highlight(command, name, true),
            TutorialNavigateCommandKey.HIGHLIGHT_OFF => Highlight(command, name, false),
            _ => null,
        };
        // An iterator runs nothing until it is started here. Commands without one fall through to
        // the second switch, where an alias that has no case is treated as a NAVIGATE to the given
        // name.
        if (steps is not null)
        {
            routine = presenter.StartRoutine(steps);
            return true;
        }
        switch (command.Alias.ToUpperInvariant())
        {
            case TutorialNavigateCommandKey.BEGIN_WAIT_FOR_RESPONSE:
                BeginWaitForResponse(name);
                break;
            case TutorialNavigateCommandKey.ENABLE_UI or TutorialNavigateCommandKey.DISABLE_UI:
                EnableUI(command.EqualsAliasName(TutorialNavigateCommandKey.ENABLE_UI), command.ValueForKey("view"));
                break;
            default:
                routine = presenter.Navigate(name);
                break;
        }
        return true;
    }

    private static IEnumerator WaitFor(Task task)
    {
        yield return task;
    }

    /// <summary>Points at a button until the player presses it. When it doesn't appear or is gone, the script goes on at <c>JumpOnError</c>.</summary>
    private IEnumerator ContinueByButton(DialogueCommand command, string name)
    {
        if (command.ValueForKey("ViewType") is { } type)
            yield return presenter.StartRoutine(WaitForView(x => x.GetType().Name == type, command));
        else if (command.ValueForKey("ViewName") is { } view)
            yield return presenter.StartRoutine(WaitForView(x => x.PopupCreationSettings?.Name == view, command));
        // The wait for the screen may itself have ended in a jump or a skip. Going on would point
        // at a button of a chapter part that the script has left.
        if (presenter.IsSkipped || presenter.CommandDispatcher.CommandWantsToJump is not null)
            yield break;

        Button? button = null;
        // The clock stands still while an error message is open: after 2 seconds of waiting and
        // any time spent on a message, 4 seconds remain. With Async there is no limit.
        for (var waited = 0f; button is null && (waited < Patience || command.ParseBoolForKey("Async"));
            waited += presenter.IsErrorPopup() ? 0 : presenter.Host.Time.Delta)
        {
            button = FindButton(command, name) is { } found && IsReady(command, found) ? found : null;
            yield return null;
        }
        if (button is null)
        {
            LogWarning(Tag, $"Button Not Found! {name}");
            GiveUp();
            yield break;
        }

        var isPressed = false;
        void Press() => isPressed = true;
        // A held button counts as one press here.
        var hold = button.GetComponent<ButtonHoldEvent>();
        var wasHeld = hold is { Enabled: true };
        hold?.Enabled = false;
        button.OnClick.AddListener(Press);
        presenter.OnButtonHighlighted?.Invoke(button, command.ParseIntForKey("xOffset"), command.ParseIntForKey("yOffset"));
        try
        {
            // A button must be inactive for a whole second without a break to count as gone. One
            // that vanishes for 0.7 seconds and returns starts again at 0, so a short rebuild of
            // its screen doesn't end the step.
            for (var gone = 0f; !isPressed && button != null && gone < 1; gone = button.SceneObject.ActiveInHierarchy ? 0 : gone + presenter.Host.Time.Delta)
                yield return null;
        }
        finally
        {
            // Undoes what was set up before the loop, however the loop ends. The hold component
            // gets its former state back, unless it has gone together with the button.
            button.OnClick.RemoveListener(Press);
            if (hold.Live() is { } held)
                held.Enabled = wasHeld;
            // The next key press must reach the next line, not this button.
            if (isPressed && presenter.Host.Part<EventSystem>() is { } events && events.Selected == button.Live()?.SceneObject)
                events.Selected = null;
            presenter.OnButtonHighlightedEnded?.Invoke();
        }
        if (!isPressed)
            GiveUp();

        // Without JumpOnError nothing happens here, and the script simply goes on with its next
        // command.
        void GiveUp()
        {
            if (command.ValueForKey("JumpOnError") is { } node)
                presenter.Jump(node);
        }
    }

    /// <summary>
    /// The button is looked up once and must be active at that moment, else the command ends with a
    /// warning. After that it waits without a limit until the button is active and ready, or gone.
    /// </summary>
    private IEnumerator WaitForButton(DialogueCommand command, string name)
    {
        if (FindButton(command, name) is not { } button)
        {
            LogWarning(Tag, $"Button Not Found! {name}");
            yield break;
        }
        while (button != null && (!button.SceneObject.ActiveInHierarchy || !IsReady(command, button)))
            yield return null;
    }

    /// <summary>
    /// A state matters when the command asks for it. With interactable=true a disabled button isn't
    /// ready, but without that argument the same button is.
    /// </summary>
    private static bool IsReady(DialogueCommand command, Button button) =>
        (button.Enabled || !command.ParseBoolForKey("enabled")) && (button.Interactable || !command.ParseBoolForKey("interactable"));

    /// <summary>
    /// Waits until a screen is on top. After an error message the script goes on at <c>JumpOnError</c>.
    /// A player who has left ends a wait without a limit, and the chapter.
    /// </summary>
    private IEnumerator WaitForView(Predicate<IVisualCanvasBase> isIt, DialogueCommand command)
    {
        yield return null;
        var (limit, node, gone) = (command.ParseFloatForKey("ContinueOnTimeout"), command.ValueForKey("JumpOnError"), 0f);
        for (var waited = 0f; limit <= 0 || waited <= limit; waited += presenter.Host.Time.Delta)
        {
            if (node is not null && presenter.IsErrorPopup())
            {
                // The player closes the message first, so that the script doesn't go on beneath
                // it.
                while (presenter.IsErrorPopup())
                    yield return null;
                presenter.Jump(node);
                yield break;
            }
            if (Popups.GetCurrentPopup().Live() is { } current && isIt(current))
            {
                presenter.ConnectTutorialOnlyPlaybacks(current);
                yield break;
            }
            // The next screen may still be loading.
            gone = presenter.IsLeft && !presenter.Host.Part<EventSystem>().Blocks.IsBlocked ? gone + presenter.Host.Time.Delta : 0;
            // With a positive ContinueOnTimeout a player who has left is not skipped. The loop
            // then runs out, and the script continues without a jump.
            if (limit <= 0 && gone > SecondsUntilGone)
            {
                presenter.Skip();
                yield break;
            }
            yield return null;
        }
    }

    /// <summary>Looks in the navigation bar first, then on the screen. Hidden buttons of the bar stay active, and don't count.</summary>
    private Button? FindButton(DialogueCommand command, string name)
    {
        var root = Popups.GetCurrentPopup().Live()?.SceneObject;
        if (command.ValueForKey("parent") is { } parent)
            root = presenter.FindObject(parent) ?? root;
        // A button in the bar wins over one of the same name on the screen, and "parent" narrows
        // the second search but not the first. Buttons without a bar item component pass the last
        // test, because null doesn't match the pattern.
        return Find(Popups.GetVisualNavigationBar()?.SceneObject) ?? Find(root);

        Button? Find(SceneObject? below) => below?.GetComponentsInChildren<Button>().FirstOrDefault(
            x => x.SceneObject.Name == name && x.SceneObject.ActiveInHierarchy && x.GetComponent<IVisualNavigationBarItem>() is not { Shown: false });
    }

    /// <summary>With <c>Async</c> or <c>active</c> it waits until the object is there.</summary>
    private IEnumerator Highlight(DialogueCommand command, string name, bool on)
    {
        var waits = command.ParseBoolForKey("Async") || command.ParseBoolForKey("active");
        SceneObject? item;
        while ((item = presenter.FindObject(name)) is null && waits)
            yield return null;
        if (item is null)
        {
            LogWarning(Tag, name);
            yield break;
        }
        if (item.GetComponent<HighlightedUIElement>() is { } shown)
        {
            shown.Destroy();
            presenter.OnButtonHighlightedEnded?.Invoke();
        }
        else if (on)
        {
            item.AddComponent<HighlightedUIElement>();
            if ((command.ParseBoolForKey("Callback") || command.ParseBoolForKey("ShowPointer")) && item.GetComponent<Button>() is { } button)
                presenter.OnButtonHighlighted?.Invoke(button, command.ParseIntForKey("xOffset"), command.ParseIntForKey("yOffset"));
        }
        else
        {
            yield break;
        }
        // Reached after a marker was added or removed. HIGHLIGHT_OFF on an object without a marker
        // has already left, so its touches stay as they were.
        item.GetOrAddComponent<CanvasGroup>().BlocksRaycasts = command.ParseBoolForKey("blocksRaycasts", true);
    }

    /// <summary>
    /// Without a view type the current popup is meant. When no view is found, the navigation bar
    /// keeps its state too, otherwise it is switched along with the view.
    /// </summary>
    private void EnableUI(bool enable, string? viewType)
    {
        var view = viewType is null ? Popups.GetCurrentPopup() : Popups.FindTopPopup<IVisualCanvasBase>(x => x.GetType().Name == viewType);
        if (view.Live() is not { } target)
        {
            LogWarning(Tag, $"Couldn't find {viewType}");
            return;
        }
        if (target.RootCanvasGroup is { } group)
            group.Interactable = enable;
        Popups.GetVisualNavigationBar()?.SetInteractable(enable);
    }

    private void BeginWaitForResponse(string name)
    {
        // A missing entry gives 0, so the first BEGIN registers the listener and later ones just
        // raise the count. Two BEGINs for one name need two responses but share one listener.
        if (!networkResponseNames.TryGetValue(name, out var awaited))
            presenter.AddNetworkResponseListener(name, OnHandleNetworkResponse);
        networkResponseNames[name] = awaited + 1;
        networkResponseErrored.Remove(name);
    }

    private void OnHandleNetworkResponse(GameRequest request, GameResponse response)
    {
        var name = response.GetType().Name;
        // Stops at 0, so surplus responses can't make a later BEGIN count too low.
        networkResponseNames[name] = Math.Max(0, networkResponseNames.GetValueOrDefault(name) - 1);
        if (response.IsErroredOrMaintenance)
            networkResponseErrored.Add(name);
    }

    private IEnumerator EndWaitForResponse(DialogueCommand command, string name)
    {
        // Without a BEGIN the count is 0 and this ends at once, leaving the listeners alone.
        while (networkResponseNames.GetValueOrDefault(name) > 0)
            yield return null;
        if (networkResponseNames.Remove(name))
            presenter.RemoveNetworkReponseListener(name, OnHandleNetworkResponse);
        // The removal comes first in the condition, so the error is forgotten even when the
        // command names no node. One failed response among several is enough to jump.
        if (networkResponseErrored.Remove(name) && command.ValueForKey("JumpOnError") is { Length: > 0 } node)
            presenter.Jump(node);
    }
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Shows a hint for a button with an icon and no text, while the mouse rests on it.
/// The string table "Icons" has those of icons that mean the same on every button.
/// </summary>
[GameService]
public sealed class IconHints(PopupFactory popups) : ITickable
{
    private const string Table = "Icons";
    private const double RestTime = 0.6;

    private readonly Host host = Host.Current;
    private readonly EventSystem events = Host.Current.Part<EventSystem>();
    private readonly StringTables texts = Host.Current.Part<StringTables>();
    private SceneObject? pointed;
    private PopupStackEntry? top;
    private UICanvasTooltip? shown;
    private double since;
    private bool isDone;

    public void Tick()
    {
        var pointer = events.PointerOf(0);
        var now = EventSystem.FindHandler<ISelect>(pointer.Hovered);
        if (!ReferenceEquals(now, pointed))
        {
            Hide();
            (pointed, since, isDone) = (now, host.Time.UnscaledSeconds, false);
        }
        // No hint after a press, for touches, or when a screen has opened above the button.
        var opened = popups.AllPinnedPopups is [.., var pinned] ? pinned : popups.GetCurrentEntry();
        if (pointer.PointerPress is not null || !ReferenceEquals(opened, top))
        {
            Hide();
            (top, isDone) = (opened, true);
        }
        // A button can also go, or be covered, while the mouse rests.
        if (shown is not null && !IsUnder(pointer))
            Hide();
        if (isDone || pointed is null || host.Time.UnscaledSeconds - since < RestTime)
            return;
        isDone = true;
        if (!IsUnder(pointer))
            return;
        if (FindWord(pointed) is not { } word)
            return;
        shown = popups.InstantiateTooltip();
        shown.AddText(word, pointed.GetComponent<Hint>()?.Arguments);
        shown.ShowAsChild(pointed.Rect, new(pointed.Rect.Width * (0.5f - pointed.Rect.Pivot.X), 0));
    }

    /// <summary>What the pointer hovers over is only known since it has moved last.</summary>
    private bool IsUnder(PointerEvent pointer) =>
        events.Hit(pointer.Position) is { } hit && ReferenceEquals(EventSystem.FindHandler<ISelect>(hit.Object), pointed);

    /// <summary>Null for buttons that show a text already.</summary>
    private string? FindWord(SceneObject button)
    {
        if (button.GetComponent<Hint>() is { Entry.Length: > 0 } hint)
            return hint.Entry;
        // On a row, the button may cover the text.
        var whole = button.Transform.Parent is RectTransform row && row.Size == button.Rect.Size ? row.SceneObject : button;
        if (button.GetComponent<Selectable>() is not Button
            || whole.GetComponentsInChildren<Label>().Exists(static x => x.IsRunning && x.Text.Any(char.IsLetter)))
        {
            return null;
        }
        // Small icons only mark a state, such as "read".
        var icon = button.GetComponentsInChildren<Icon>()
            .Find(x => x.IsRunning && CanvasGroup.AlphaOf(x.Transform) > 0 && x.SceneObject.Rect.Rect.Width * 3 > button.Rect.Rect.Width)?.IconName;
        return icon is not null && texts.Find(Table, icon) is not null ? $"{Table}/{icon}" : null;
    }

    private void Hide()
    {
        if (shown.Live() is { } tooltip)
            tooltip.FadeAndDestory();
        shown = null;
    }
}

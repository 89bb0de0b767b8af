using System.Collections.Concurrent;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The developer's console inside the game: F12 opens and closes it over everything else. It shows the log as it grows, lists the commands
/// that fit what is typed, and completes them with Tab.
/// </summary>
public sealed class ConsoleWindow : ObservableComponent
{
    private const int Kept = 500;
    private const int Suggested = 8;

    [Authored] private SceneObject content = null!;
    [Authored] private TextField input = null!;
    [Authored] private Label suggestions = null!;

    private readonly ConcurrentQueue<LogLine> arrived = new();
    private readonly List<string> history = [];
    private BConsole? console;
    private int recalled;

    public ListModel<LogLine> Lines { get; } = [];

    public bool IsOpen => content.ActiveSelf;

    /// <summary>Puts the console over the screen, for as long as its parent lives. It opens when the key is pressed.</summary>
    public static ConsoleWindow Attach(Transform parent, BConsole console)
    {
        var window = ObjectCopier.Copy(parent.SceneObject.Host.Part<TemplateLibrary>().Get("Console/Window"), parent);
        var component = window.GetComponent<ConsoleWindow>()!;
        component.Listen(console);
        return component;
    }

    public void Open(bool open)
    {
        content.SetActive(open);
        if (open)
            input.Focus();
        else
            input.Unfocus();
    }

    /// <summary>Runs the command that is typed. If it fails, the error is logged and the console stays open.</summary>
    [Wired]
    public void Submit(string text)
    {
        text = text.Trim();
        if (text.Length == 0 || console is null)
            return;
        history.Add(text);
        recalled = history.Count;
        input.Text = "";
        input.Focus();
        if (!console.CommandPaths.Contains(text))
        {
            console.LogWarning("Console", $"No command is called {text}{NearMiss.Hint(text, console.CommandPaths)}");
            return;
        }
        console.Log("Console", text);
        try
        {
            console.InvokeCommand(text);
        }
        catch (Exception e)
        {
            console.LogException(e);
        }
    }

    [Wired]
    public void Suggest(string text)
    {
        var fitting = Fitting(text);
        suggestions.Text = fitting.Length == 0 ? "" : string.Join("   ", fitting.Take(Suggested)) + (fitting.Length > Suggested ? " ..." : "");
    }

    /// <summary>Completes the text as far as all fitting commands agree.</summary>
    public void Complete()
    {
        if (Fitting(input.Text) is not [var first, ..] fitting)
            return;
        var length = first.Length;
        foreach (var other in fitting)
        {
            while (!other.StartsWith(first[..length], StringComparison.Ordinal))
                length--;
        }
        input.Text = first[..Math.Max(length, input.Text.Length)];
        input.CaretPosition = input.Text.Length;
    }

    /// <summary>Shows a line that was typed before. After the latest one, the field is empty.</summary>
    public void Recall(int step)
    {
        recalled = Math.Clamp(recalled + step, 0, history.Count);
        input.Text = recalled < history.Count ? history[recalled] : "";
        input.CaretPosition = input.Text.Length;
    }

    protected override void OnAwake()
    {
        Host.Part<EventSystem>().KeyPressed += Toggle;
        content.SetActive(false);
    }

    protected override void OnBindingDestroyed()
    {
        Host.Part<EventSystem>().KeyPressed -= Toggle;
        if (console is not null)
            console.EngineDefaultHandler.Written -= arrived.Enqueue;
    }

    protected override void OnUpdate()
    {
        while (arrived.TryDequeue(out var line))
        {
            Lines.Add(line);
            if (Lines.Count > Kept)
                Lines.RemoveAt(0);
        }
    }

    private void Listen(BConsole source)
    {
        console = source;
        foreach (var line in source.EngineDefaultHandler.Lines.TakeLast(Kept))
            arrived.Enqueue(line);
        source.EngineDefaultHandler.Written += arrived.Enqueue;
        Suggest("");
    }

    private string[] Fitting(string text) =>
        [.. (console?.CommandPaths ?? []).Where(x => x.StartsWith(text, StringComparison.OrdinalIgnoreCase)).Order(StringComparer.Ordinal)];

    private void Toggle(KeyInput key)
    {
        if (key is { Key: Key.F12, IsDown: true, IsRepeat: false })
            Open(!IsOpen);
    }
}

/// <summary>Handles the keys that have a meaning of their own while the console's text field is selected.</summary>
public sealed class ConsoleKeys : Component, IKeyHandler
{
    [Authored] private ConsoleWindow window = null!;

    public bool OnKey(KeyInput key)
    {
        if (!key.IsDown)
            return false;
        switch (key.Key)
        {
            case Key.Tab: window.Complete(); return true;
            case Key.Up: window.Recall(-1); return true;
            case Key.Down: window.Recall(1); return true;
            case Key.F12: window.Open(false); return true;
            default: return false;
        }
    }
}

public sealed class ConsoleLines : ListModelContentProvider<LogLine>;

public sealed class ConsoleLineCell : ListElementT<LogLine>
{
    [Authored] private Label text = null!;
    [Authored] private Color plain = Color.White;
    [Authored] private Color warning = Color.White;
    [Authored] private Color error = Color.White;

    protected override void HandleAfterItemChanged(LogLine old, LogLine value)
    {
        text.Text = value.Text ?? "";
        text.Color = value.Type switch
        {
            LogType.Log => plain,
            LogType.Warning => warning,
            _ => error,
        };
    }
}

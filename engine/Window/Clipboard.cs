namespace Nightlore.Engine;

/// <summary>The desktop's clipboard; without a window, one of the game's own.</summary>
public sealed class Clipboard
{
    private string own = "";

    public string Text
    {
        get => Read is { } read ? read() : own;
        set
        {
            own = value;
            Write?.Invoke(value);
        }
    }

    internal Func<string>? Read { get; set; }
    internal Action<string>? Write { get; set; }
}

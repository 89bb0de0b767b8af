namespace Duskmere;

/// <summary>The time that shared rules read. Each flow of execution may set its own: the game, the world server and every test.</summary>
public static class Clock
{
    private static readonly AsyncLocal<TimeProvider?> current = new();

    public static TimeProvider Current
    {
        get => current.Value ?? TimeProvider.System;
        set => current.Value = value;
    }
}

using Nightlore.Engine;

namespace Nightlore;

/// <summary>The minutes played, kept in the save.</summary>
public sealed class PlayTime(PlayerSave save)
{
    private const string Key = "PlayTime";
    private const float Step = 60;

    private readonly GameTime frame = Host.Current.Time;
    private float passed;

    public long Minutes => save.Data?.GetCustomLong(Key, 0) ?? 0;

    /// <summary>For every frame.</summary>
    public void Tick()
    {
        passed += frame.UnscaledDelta;
        if (passed <= Step)
            return;
        passed = 0;
        if (save.Data is not { } data)
            return;
        data.SetCustomLong(Key, Minutes + 1);
        save.WriteAsync().Forget();
    }
}

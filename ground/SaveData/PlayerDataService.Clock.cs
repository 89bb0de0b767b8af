/*
 * Adds up unscaled time and, whenever more than sixty seconds have gathered, raises the minute
 * count in the local save by one and writes it.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The time played.</summary>
public sealed partial class PlayerDataService
{
    private const string PlayTimeKey = "PlayTime";
    private const float PlayTimeStep = 60;

    private float playTimePassed;

    public long GetPlaytimeMinutes() => LocalSaveData?.GetCustomLong(PlayTimeKey, 0) ?? 0;

    private void UpdatePlayTime()
    {
        playTimePassed += host.Time.UnscaledDelta;
        if (playTimePassed <= PlayTimeStep)
            return;
        // Starts over even without a save, so time played before there is one is not counted.
        playTimePassed = 0;
        if (LocalSaveData is not { } save)
            return;
        save.SetCustomLong(PlayTimeKey, GetPlaytimeMinutes() + 1);
        SaveLocalData().Forget();
    }
}

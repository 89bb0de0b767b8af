/*
 * Lists notice keys; ServerNotification sends the member's name as text, so renaming one changes
 * the key.
 */
namespace Duskmere;

public enum ServerNotificationKeys
{
    ArenaTopSwapFormatKey,
    FullyAwakenFormatKey,
    EarthquakeFormatKey,
    ArenaDayWinPlaceFormatKey,
}

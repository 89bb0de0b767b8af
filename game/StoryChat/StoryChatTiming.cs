using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Pauses before and after each line. Where the script sets none, they are random.</summary>
public static class StoryChatTiming
{
    /// <summary>Lines that continue without the player: typing, reading, deleting, closing, leaving, and the player's own messages.</summary>
    public static bool CanAutoProgressEntry(StoryChatEntry entry) =>
        entry.Type is StoryChatEntryType.Typing or StoryChatEntryType.Read or StoryChatEntryType.Delete or StoryChatEntryType.Close or StoryChatEntryType.Leave
        || entry is { Type: StoryChatEntryType.Message, CharacterKeyName: null };

    /// <summary>Lines that end as soon as the open chat has shown them.</summary>
    public static bool EndsWhenSeen(StoryChatEntry entry) => entry.Type is StoryChatEntryType.Message or StoryChatEntryType.Image or StoryChatEntryType.Sticker;

    public static float SecondsBefore(StoryChatEntry entry) => entry switch
    {
        { StartDelay: 0, Type: StoryChatEntryType.Typing } => Between(1, 1.5f),
        _ => Math.Max(entry.StartDelay, 0),
    };

    public static float SecondsAfter(StoryChatEntry entry) => entry switch
    {
        { Delay: 0, Type: StoryChatEntryType.Typing or StoryChatEntryType.Read } => Between(1.5f, 2),
        _ => Math.Max(entry.Delay, 0),
    };

    private static float Between(float least, float most) => float.Lerp(least, most, Host.Current.Random.NextSingle());
}

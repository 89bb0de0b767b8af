namespace Duskmere;

public static partial class ChatConstants
{
    public const int SMALL_STONES_GIFT = 125;
    public const int MEDIUM_STONES_GIFT = 450;
    public const int LARGE_STONES_GIFT = 1025;

    /// <summary>Seconds for which a room's messages are kept: 30 days.</summary>
    public const int CHANNEL_TTL = 2592000;

    public const int MAX_GROUP_SIZE = 10;
}

namespace Duskmere;

public enum StoryChatEntryType
{
    Message,
    Choice,
    Typing,
    Read,
    Sound,
    Video,
    Image,
    Location,

    /// <summary>Takes back the latest message.</summary>
    Delete,

    /// <summary>Closes the chat's screen.</summary>
    Close,

    /// <summary>The speaker leaves the group.</summary>
    Leave,
    Sticker,
    End,
    Start,
}

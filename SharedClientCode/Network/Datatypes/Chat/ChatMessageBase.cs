namespace Duskmere;

/// <summary>What a player posts: a text, a sticker or a gift of stones.</summary>
public class ChatMessageBase
{
    [Secret]
    public string? ChatBody { get; set; }

    /// <summary>For messages that the server composes: "Table/Entry", shown instead of <see cref="ChatBody"/>.</summary>
    public string? ChatBodyLocalizationKey { get; set; }

    /// <summary>The first arguments of the localized text, as plain values.</summary>
    public List<string>? ChatBodyArgs { get; set; }

    /// <summary>Further arguments that are localized entries themselves, each from the table at the same index.</summary>
    public List<string>? ChatBodyLocalizedArgs { get; set; }

    public List<string>? ChatBodyLocalizedArgTables { get; set; }

    /// <summary>1 or more makes the message a gift.</summary>
    public int GiveStonesAmount { get; set; }

    /// <summary>1 or more makes the message a sticker.</summary>
    public int StickerID { get; set; }

    public bool DirectChat { get; set; }
}

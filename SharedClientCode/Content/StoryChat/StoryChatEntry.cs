namespace Duskmere;

public sealed class StoryChatEntry
{
    public StoryChatEntryType Type { get; set; }
    public string? Character { get; set; }

    /// <summary>The speaker; null for the player.</summary>
    public string? CharacterKeyName { get; set; }

    public string? KeyName { get; set; }

    /// <summary>The story, picture or sound that comes with the message.</summary>
    public string? Attachment { get; set; }

    public List<string>? Choices { get; set; }

    /// <summary>Where each choice leads; without it, every choice leads to the next entry.</summary>
    public List<int>? ChoicesJumpToEntry { get; set; }

    /// <summary>0 for the next entry.</summary>
    public int JumpToEntry { get; set; }

    /// <summary>Seconds before the entry shows.</summary>
    public float StartDelay { get; set; }

    /// <summary>Seconds after it.</summary>
    public float Delay { get; set; }

    public bool HideChoiceText { get; set; }

    public string CharacterIconAddress => CharacterKeyName + "ChatIcon";

    public string StickerAddress => "stamp_" + KeyName;
}

namespace Duskmere;

public sealed class StoryChatProgress
{
    /// <summary>The number of chapters once the chat is finished.</summary>
    public int Chapter { get; set; }

    /// <summary>Index of the current entry.</summary>
    public int ChapterProgress { get; set; }

    /// <summary>Chapter, then entry, to the index of the choice.</summary>
    public Dictionary<int, Dictionary<int, int>>? ChoicesMade { get; set; }
}

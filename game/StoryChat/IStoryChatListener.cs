using Duskmere;

namespace Nightlore;

/// <summary>Follows the messages of all chats. While somebody does, no toast tells of them.</summary>
public interface IStoryChatListener
{
    /// <summary>A new line. The chat goes on once all listeners are done with it.</summary>
    Task NotifyMoveNextForChat(StoryChatEntry entry, string chatName) => Task.CompletedTask;

    void NotifyEntryEndForChat(StoryChatEntry ended, string chatName) { }
    void NotifyChoiceMadeForChat(StoryChatEntry entry, string chatName, int choice) { }
    void NotifyChapterStarted(string chatName) { }
    void NotifyChapterFinished(string chatName) { }
}

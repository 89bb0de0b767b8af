using Duskmere;

namespace Nightlore;

/// <summary>Follows the messages of all story chats. While a listener is registered, no toasts appear.</summary>
public interface IStoryChatListener
{
    /// <summary>Shows a new line. The chat continues once all listeners have finished.</summary>
    Task NotifyMoveNextForChat(StoryChatEntry entry, string chatName) => Task.CompletedTask;

    void NotifyEntryEndForChat(StoryChatEntry ended, string chatName) { }
    void NotifyChoiceMadeForChat(StoryChatEntry entry, string chatName, int choice) { }
    void NotifyChapterStarted(string chatName) { }
    void NotifyChapterFinished(string chatName) { }
}

using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Texts of story chats in the player's language, with the player's name filled in.</summary>
[GameService]
public sealed class StoryChatTexts(IEngineLocalization localization, IPlayerNameInputHandler playerName)
{
    /// <summary>Null when the chat's table has no such text.</summary>
    public string? Find(StoryChatData chat, string? key)
    {
        if (string.IsNullOrEmpty(key) || localization.StringDatabase.Find(chat.LocalizationTable, key) is not { } text)
            return null;
        foreach (var token in DialogueScriptConstants.SPECIAL_PLAYER_NAME_SUBSTITUTION)
            text = text.Replace(token, playerName.GetPlayerFirstName());
        return text;
    }

    public string Get(StoryChatData chat, string key) => Find(chat, key) ?? key;

    /// <summary>Whether the line isn't shown and only moves the story on.</summary>
    public bool IsHidden(StoryChatData chat, StoryChatEntry? entry) =>
        entry is { Type: StoryChatEntryType.Message } && Find(chat, entry.KeyName) == DialogueScriptConstants.LineSKIPToken;

    /// <summary>The characters who write in a chat, in order of their first message.</summary>
    public static List<string> MembersOf(StoryChatData chat) =>
        [.. (chat.Chapters ?? []).SelectMany(static x => x.Entries ?? []).Select(static x => x.CharacterKeyName)
            .OfType<string>().Where(static x => x.Length > 0).Distinct()];

    public string TitleOf(StoryChatData chat, IEnumerable<string>? members = null)
    {
        if (!chat.GroupChat)
            return Find(chat, chat.CharacterKeyName) ?? "";
        if (members is null && chat.GroupNameKey is { } name)
            return Find(chat, name) ?? "";
        return string.Join(", ", (members ?? MembersOf(chat)).Select(x => Find(chat, x)));
    }
}

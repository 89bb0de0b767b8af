using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>What people write by phone, in the player's language and with the player's name. It is shown as plain text.</summary>
[GameService]
public sealed class StoryChatTexts(IEngineLocalization localization, IPlayerNameInputHandler playerName)
{
    /// <summary>None where the chat's table has no such text.</summary>
    public string? Find(StoryChatData chat, string? key)
    {
        if (string.IsNullOrEmpty(key) || localization.StringDatabase.Find(chat.LocalizationTable, key) is not { } text)
            return null;
        foreach (var token in DialogueScriptConstants.SPECIAL_PLAYER_NAME_SUBSTITUTION)
            text = text.Replace(token, playerName.GetPlayerFirstName());
        return text;
    }

    public string Get(StoryChatData chat, string key) => Find(chat, key) ?? key;

    /// <summary>For a line that exists only so that the story can go on.</summary>
    public bool IsHidden(StoryChatData chat, StoryChatEntry? entry) =>
        entry is { Type: StoryChatEntryType.Message } && Find(chat, entry.KeyName) == DialogueScriptConstants.LineSKIPToken;

    /// <summary>Whoever writes, once each, in the order in which they first do.</summary>
    public static List<string> MembersOf(StoryChatData chat) =>
        [.. (chat.Chapters ?? []).SelectMany(static x => x.Entries ?? []).Select(static x => x.CharacterKeyName).OfType<string>().Where(static x => x.Length > 0).Distinct()];

    public string TitleOf(StoryChatData chat, IEnumerable<string>? members = null)
    {
        if (!chat.GroupChat)
            return Find(chat, chat.CharacterKeyName) ?? "";
        if (members is null && chat.GroupNameKey is { } name)
            return Find(chat, name) ?? "";
        return string.Join(", ", (members ?? MembersOf(chat)).Select(x => Find(chat, x)));
    }
}

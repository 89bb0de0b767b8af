using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>What the school says in a room is no text but the name of one, with what it leaves open.</summary>
internal static class SchoolMessages
{
    public static string? TextOfSchool(this ChatMessage message, ILocalization localization)
    {
        if (message.ChatBodyLocalizationKey is not { } key)
            return null;
        var names = (message.ChatBodyLocalizedArgs ?? []).Zip(message.ChatBodyLocalizedArgTables ?? [], (entry, table) => localization.GetLocalizedString(entry, table) ?? entry);
        return localization.GetLocalizedString(key, "UI", [.. message.ChatBodyArgs ?? [], .. names]);
    }
}

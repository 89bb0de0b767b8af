using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>System messages name a text and its arguments, which this puts into the player's language.</summary>
internal static class SchoolMessages
{
    public static string? TextOfSchool(this ChatMessage message, ILocalization localization)
    {
        if (message.ChatBodyLocalizationKey is not { } key)
            return null;
        var names = (message.ChatBodyLocalizedArgs ?? [])
            .Zip(message.ChatBodyLocalizedArgTables ?? [], (entry, table) => localization.GetLocalizedString(entry, table) ?? entry);
        return localization.GetLocalizedString(key, "UI", [.. message.ChatBodyArgs ?? [], .. names]);
    }
}

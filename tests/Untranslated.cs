/*
 * Both lookups hand the key straight back, null included, and ignore table and arguments; the
 * locale code is kept to be read back, and changing it alters no text.
 */
using Brindle;

namespace Nightlore.Tests;

/// <summary>A language in which each text is its own key.</summary>
internal sealed class Untranslated(string code = "en") : ILocalization
{
    private string code = code;

    public string GetSelectedLocaleCode() => code;

    public void SetSelectedLocaleName(string name) => code = name;

    public string? GetLocalizedString(string? key, string? defaultTable = null, params object?[] args) => key;

    public Task<string?> GetLocalizedFormatAsync(string? key, string? defaultTable = null, params object?[] args) => Task.FromResult(key);
}

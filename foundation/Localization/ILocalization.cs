namespace Brindle;

/// <summary>Texts by key: "Table/Entry", or an entry of a default table.</summary>
public interface ILocalization
{
    /// <summary>Empty while no language is selected.</summary>
    string GetSelectedLocaleCode();
    void SetSelectedLocaleName(string name);
    string? GetLocalizedString(string? key, string? defaultTable = null, params object?[] args);
    Task<string?> GetLocalizedFormatAsync(string? key, string? defaultTable = null, params object?[] args);
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Knows the words that nobody should have to read, in the language that was chosen when the game started.</summary>
[GameEntryPointInitializeAfter(typeof(LocalizationService))]
public sealed class BadWordService(ILocalization localizationService) : IGameEntryPointInitializerAsync
{
    private List<string> badWords = [];

    /// <summary>These languages write without spaces, so a word may stand anywhere.</summary>
    private bool FindsInside => localizationService.GetSelectedLocaleCode() is ['j', 'a', ..] or ['z', 'h' or 't', ..];

    /// <summary>A language without a list has no such words.</summary>
    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        var library = Host.Current.Part<AssetLibrary>();
        var address = $"BadWordLists/{localizationService.GetSelectedLocaleCode()}.txt";
        if (library.FindLocations(address, typeof(TextAsset)).Count == 0)
            return;
        var list = library.Load<TextAsset>(address);
        badWords = [.. ((await list.WaitAsync())?.Text ?? "").Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries)];
        library.Release(list);
    }

    public bool HasBadWord(string input) => input.Split(' ').Any(part => Find(part) is not null);

    /// <summary>
    /// Puts asterisks over them. Where a word may stand anywhere, one call covers one word of each part: ask again until nothing changes.
    /// </summary>
    public string BadWordCensor(string input) => string.Join(' ', input.Split(' ').Select(
        part => Find(part) is { } word ? part.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase) : part));

    private string? Find(string part) =>
        badWords.Find(word => word.Equals(part, StringComparison.OrdinalIgnoreCase))
        ?? (FindsInside ? badWords.Find(word => part.Contains(word, StringComparison.OrdinalIgnoreCase)) : null);
}

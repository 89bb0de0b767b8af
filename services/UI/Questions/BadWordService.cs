using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Knows offensive words in the language that was selected when the game started.</summary>
[GameEntryPointInitializeAfter(typeof(LocalizationService))]
[GameService]
public sealed class BadWordService(ILocalization localizationService) : IGameEntryPointInitializerAsync
{
    private BadWords badWords = new("", "");

    /// <summary>A language without a list has no such words.</summary>
    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        var library = Host.Current.Part<AssetLibrary>();
        var language = localizationService.GetSelectedLocaleCode();
        var address = $"BadWordLists/{language}.txt";
        if (library.FindLocations(address, typeof(TextAsset)).Count == 0)
            return;
        var list = library.Load<TextAsset>(address);
        badWords = new(language, (await list.WaitAsync())?.Text ?? "");
        library.Release(list);
    }

    public bool HasBadWord(string input) => badWords.IsIn(input);

    /// <summary>
    /// Puts asterisks over them. Where a word may stand anywhere, one call covers one word of each part: ask again until nothing changes.
    /// </summary>
    public string BadWordCensor(string input) => string.Join(' ', input.Split(' ').Select(
        part => badWords.Find(part) is { } word ? part.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase) : part));
}

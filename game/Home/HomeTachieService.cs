using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Knows what the home screen shows: the saved choice of character, card and place, or, while the player chooses, a preview.
/// </summary>
[GameEntryPointInitializeAfter(typeof(PlayerDataService))]
[GameEntryPointInitializeAfter(typeof(ModelContainerService<Monster>))]
[GameService]
public sealed partial class HomeTachieService(
    PlayerProfile player, PlayerSave playerSave, AccountVariables accountVariables, HomeChoice homeChoice,
    INLInventoryProvider inventoryProvider, JsonInvalidationService jsonInvalidationService, IModelContainerProvider<Monster> monsters,
    CharacterService characterService, ITimeService timeService, ILogger logger)
    : IGameEntryPointInitializerAsync, IDisposable
{
    private readonly AssetLibrary library = Host.Current.Part<AssetLibrary>();
    private AssetHandle<Actor> resident;
    private AssetHandle<SceneObject> place;
    private Monster? overrideTachiePreview;
    private Monster? overrideCardPreview;
    private bool? overrideShowCard;
    private MenuBackground? overrideBackground;
    private bool doUpload;

    /// <summary>Another character or card is shown, or the choice between the two changed.</summary>
    public event Action? OnStateChanged;

    public bool ShowCardOrPreview => overrideShowCard ?? homeChoice.IsMenuShowCard;
    public bool HasCard => SavedCard is not null;
    public Monster? SavedCharacter => homeChoice.MenuCharacterMob;
    public Monster? SavedCard => homeChoice.MenuCardMob;
    public Monster? GetTachieOrPreview => overrideTachiePreview ?? homeChoice.MenuCharacterMob;
    public Monster? GetCardOrPreview => overrideCardPreview ?? homeChoice.MenuCardMob;
    public MenuBackground GetBackgroundOrPreview => overrideBackground ?? new(homeChoice.MenuBackgroundName);
    public Monster? GetActiveTachieFromCardOrCharacterOrPreview => ShowCardOrPreview ? GetCardOrPreview : GetTachieOrPreview;
    public string? LayeredModelNameOrPreview => GetActiveTachieFromCardOrCharacterOrPreview?.LayeredModel;
    public string MenuBackgroundName => homeChoice.MenuBackgroundName;

    /// <summary>Loads character and place while the title is still shown, so that home doesn't open empty.</summary>
    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        if (LayeredModelNameOrPreview is { Length: > 0 } model)
            resident = library.Load<Actor>(model);
        place = library.Load<SceneObject>(MenuBackgroundName);
        return null;
    }

    public void Dispose()
    {
        library.Release(place);
        library.Release(resident);
    }

    public void SetOverrideTachiePreview(Monster? monster)
    {
        overrideTachiePreview = monster;
        OnStateChanged?.Invoke();
    }

    public void SetOverrideTachiePreviewByName(string name) => SetOverrideTachiePreview(monsters.Get(name));

    public void SetOverrideCardPreview(Monster? monster)
    {
        overrideCardPreview = monster;
        OnStateChanged?.Invoke();
    }

    public void SetOverrideCardPreviewByName(string name) => SetOverrideCardPreview(monsters.Get(name));

    public void SetOverrideShowCard(bool showCard)
    {
        overrideShowCard = showCard;
        OnStateChanged?.Invoke();
    }

    public void SetOverrideBackground(MenuBackground? background) => overrideBackground = background;

    public void ResetOverrides()
    {
        (overrideTachiePreview, overrideCardPreview, overrideShowCard, overrideBackground) = (null, null, null, null);
        OnStateChanged?.Invoke();
    }

    /// <summary>Saves every preview. Listeners aren't called, since what is shown stays the same.</summary>
    public void SaveOverrideCustomizations()
    {
        var chosen = new Dictionary<ClientVariable, string>();
        if (overrideTachiePreview is { } character)
            chosen[ClientVariable.MenuCharacter] = character.Name;
        if (overrideCardPreview is { } card)
            chosen[ClientVariable.MenuCard] = card.Name;
        if (overrideBackground is { } background)
            chosen[ClientVariable.BackgroundName] = background.Name;
        if (overrideShowCard is { } showCard)
            chosen[ClientVariable.MenuShowCard] = showCard ? "1" : "0";
        if (chosen.Count == 0)
            return;

        (overrideTachiePreview, overrideCardPreview, overrideShowCard, overrideBackground) = (null, null, null, null);
        playerSave.Data?.SetClientVariables(chosen);
        doUpload = true;
        playerSave.WriteAsync().Forget();
    }

    /// <summary>Sends a new choice to the server. The local save holds it whatever the server answers.</summary>
    /// <returns>False when nothing was saved since.</returns>
    public bool UploadChanges()
    {
        if (!doUpload)
            return false;
        doUpload = false;
        var variables = new Dictionary<ClientVariable, string>
        {
            [ClientVariable.MenuShowCard] = homeChoice.MenuShowCard,
            [ClientVariable.BackgroundName] = homeChoice.MenuBackgroundName,
        };
        if (homeChoice.MenuCharacterMob is { } character)
            variables[ClientVariable.MenuCharacter] = character.Name;
        if (homeChoice.MenuCardMob is { } card)
            variables[ClientVariable.MenuCard] = card.Name;
        UploadAsync(variables).Forget();
        return true;
    }

    /// <summary>A choice that the server didn't take is sent again with the next one.</summary>
    private async Task UploadAsync(Dictionary<ClientVariable, string> variables)
    {
        if (!await accountVariables.SetAsync(variables))
            doUpload = true;
    }

    /// <summary>Every character with lines for home, once each, the latest first.</summary>
    public List<MenuMonster> GetCharacters(out int selected) =>
        Choose(CanWait(), x => x.CharacterName!, homeChoice.MenuCharacterName, GetTachieOrPreview?.Name, out selected);

    /// <summary>The saved character's clothes.</summary>
    public List<MenuMonster> GetOutfits(out int selected) =>
        Choose(CanWait().Where(x => x.CharacterName == homeChoice.MenuCharacterMob?.CharacterName), x => x.LayeredModel!,
            homeChoice.MenuCharacterName, GetTachieOrPreview?.Name, out selected);

    /// <summary>Every owned copy of the highest rarity.</summary>
    public List<MenuMonster> GetCards(out int selected) =>
        Choose(Owned().Where(x => x.Rarity == MonsterRarity.SSR), null, homeChoice.MenuCardMob?.Name, GetCardOrPreview?.Name, out selected);

    public List<MenuBackground> GetBackgrounds(ref int selected)
    {
        if (jsonInvalidationService.ClientConfig?.MenuBackgrounds is not { } names)
            return [];
        selected = names.IndexOf(GetBackgroundOrPreview.Name);
        return [.. names.Select(x => new MenuBackground(x) { IsCurrent = x == homeChoice.MenuBackgroundName })];
    }

    private static List<MenuMonster> Choose(IEnumerable<Monster> from, Func<Monster, string>? once, string? current, string? shown, out int selected)
    {
        var chosen = (once is null ? from : from.DistinctBy(once))
            .Select(x => new MenuMonster { Monster = x, IsCurrent = x.Name == current, IsAvailable = true }).ToList();
        selected = chosen.FindIndex(x => x.Name == shown);
        return chosen;
    }

    private IEnumerable<Monster> CanWait() =>
        Owned().Where(x => x.LayeredModel is not null && !string.IsNullOrEmpty(x.CharacterName) && !string.IsNullOrEmpty(x.HomeScript));

    private IEnumerable<Monster> Owned() => inventoryProvider.GetMonsters().Reverse().Select(x => x.Monster).OfType<Monster>();
}

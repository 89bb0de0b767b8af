/*
 * Collects the packages for the gallery and opens a chosen one in the loot view. A package made in
 * code comes first, followed by those read from the server's JSON files.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

public sealed partial class RewardsPageModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>
    /// The spread reads all the files while the model is being constructed, so a missing folder or
    /// an unreadable file fails there and not at the first press.
    /// </summary>
    public ListModel<RewardsPagePackage> Packages { get; } = new([new("One of each kind", OneOfEach()), .. ReadPackages()]);

    /// <summary>
    /// The argument is the row's index in Packages, not an id.
    /// </summary>
    [RelayCommand]
    private void Open(int package) => RewardsLootView.Show(popupFactory, Packages[package].Payout);

    /// <summary>
    /// Fills many kinds of reward at once, with the same character twice so that a duplicate can be
    /// seen too.
    /// </summary>
    internal static PackagePayout OneOfEach() => new()
    {
        Mobs = ["CharAshAcademy", "CharAshAcademy"],
        PostCards = ["PCWesLastLamp"],
        Accessories = ["DivineRing"],
        SubAccessories = ["GoldBroc"],
        Spirits = ["SpiritCandleR9"],
        ImproveItems = new() { [ImproveItemName.ExpSeed] = 4 },
        Currency = new() { ["Gold"] = 12_000, ["FStones"] = 20 },
        Capital = ["12.5K"],
        Fame = 7,
        Tickets = new() { ["HammerSR"] = 1, ["HouseMedal"] = 5 },
        AwkTokens = new() { ["CharAshAcademy"] = 3 },
        MaestroBrushTokens = new() { ["PCWesLastLamp"] = 2 },
        Gems = new() { ["GemEmber3"] = 2 },
        Recipes = new() { ["RecipeRing75"] = 1 },
        Chests = new() { ["SelectPostCardChestA"] = 1 },
        Others = new() { [Belonging.Fish.Category] = new() { ["GuildfishMoonfish"] = 2 } },
    };

    private static IEnumerable<RewardsPagePackage> ReadPackages()
    {
        var folder = Path.Combine(Engine.ContentFolder.Find(), "data", "Server");
        // Rooted at the server folder, which is why Read below gets bare file names instead of
        // full paths.
        var content = new Duskmere.ContentFolder(folder);
        // Sorting makes the order independent of the file system. A package name that occurs in
        // two files gives two rows.
        return Directory.EnumerateFiles(folder, "Packages*.json").Order()
            .SelectMany(file => content.Read<Dictionary<string, PackagePayout>>(Path.GetFileName(file)))
            .Select(x => new RewardsPagePackage(x.Key, x.Value));
    }
}

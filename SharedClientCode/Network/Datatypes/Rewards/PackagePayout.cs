/*
 * Collects rewards of many kinds in one bundle and sums bundles. The Add methods put in single
 * things and create a collection on first use, so null means none of that kind. AddPayout and
 * SetOrAddPayout combine whole bundles: both lead to Merge, which notes the source through
 * AddSource and then takes over the contents, mostly through Joined. Where the receiver has no
 * collection yet it gets a copy, so a sum can grow without changing its sources. Count and
 * CountAllItems measure the result for display.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Text.Json.Serialization;

namespace Duskmere;

/// <summary>
/// Not sealed, because Package derives from it and can so be merged like any other bundle. Merge
/// and the two counts name the properties one by one: a new property is ignored there until it is
/// added by hand.
/// </summary>
public class PackagePayout
{
    /// <summary>The package that this bundle was paid out from.</summary>
    public string? RootPackage { get; set; }

    /// <summary>Names of packages that were merged in later; after four, "AndManyMore".</summary>
    public List<string>? AllSources { get; set; }

    /// <summary>
    /// Amount by name. Count takes one cell per name, however large the amount is.
    /// </summary>
    public Dictionary<string, long>? Currency { get; set; }

    /// <summary>One entry per copy, here and in the other lists.</summary>
    public List<string>? Mobs { get; set; }

    public List<string>? Spirits { get; set; }
    /// <summary>
    /// Amount by name, but Count takes a cell for every single gem: 3 of one name need 3 cells.
    /// </summary>
    public Dictionary<string, int>? Gems { get; set; }
    public List<string>? PostCards { get; set; }
    public List<string>? Accessories { get; set; }
    public List<string>? SubAccessories { get; set; }
    public Dictionary<string, int>? Tickets { get; set; }
    public Dictionary<ImproveItemName, int>? ImproveItems { get; set; }

    /// <summary>By the character or postcard that they awaken.</summary>
    public Dictionary<string, int>? AwkTokens { get; set; }

    public Dictionary<string, int>? Chests { get; set; }
    public Dictionary<string, int>? Recipes { get; set; }

    /// <summary>Flags for the player's account.</summary>
    public List<string>? ClientFlags { get; set; }

    /// <summary>Amounts of campus capital as texts to show.</summary>
    public List<string>? Capital { get; set; }

    /// <summary>
    /// A set, so an id that comes with several merged bundles stays in it once.
    /// </summary>
    public HashSet<string>? OTRsToConsume { get; set; }
    public int Fame { get; set; }
    public Dictionary<string, int>? MaestroBrushTokens { get; set; }

    /// <summary>Things without a property of their own, by the category of their <see cref="Belonging"/> and by name.</summary>
    public Dictionary<string, Dictionary<string, long>>? Others { get; set; }

    /// <summary>
    /// The copy constructor would otherwise suppress the default one, which Package and object
    /// initializers rely on.
    /// </summary>
    public PackagePayout()
    {
    }

    /// <summary>A deep copy, without the sources.</summary>
    public PackagePayout(PackagePayout payout) => AddPayout(payout);

    /// <summary>Cells that a list of these rewards needs.</summary>
    [JsonIgnore]
    public int Count =>
        Length(Currency) + Length(Mobs) + Length(Spirits) + Length(PostCards) + Length(Accessories) + Length(SubAccessories)
        + Length(Capital) + (Gems?.Values.Sum() ?? 0) + Length(Tickets) + Length(ImproveItems) + Length(AwkTokens)
        + Length(Chests) + Length(Recipes) + (Fame > 0 ? 1 : 0) + (Others?.Values.Sum(static x => x.Count) ?? 0);

    /// <summary>0 when there is nothing to show.</summary>
    [JsonIgnore]
    public int CountAllItems =>
        Length(Mobs) + Length(Spirits) + Length(PostCards) + Length(Accessories) + Length(SubAccessories)
        + One(Currency) + One(Gems) + One(Tickets) + One(ImproveItems) + One(AwkTokens) + One(Chests) + One(Recipes) + One(Capital)
        + (Fame > 0 ? 1 : 0) + One(Others);

    /// <summary>
    /// Creates the dictionary when the first amount arrives; the other Add methods for amounts work
    /// the same way.
    /// </summary>
    public void AddCurrency(string name, long amount) => (Currency ??= []).DictionaryAdd(name, amount);

    public void AddGems(string name, int amount) => (Gems ??= []).DictionaryAdd(name, amount);

    public void AddTickets(string name, int amount) => (Tickets ??= []).DictionaryAdd(name, amount);

    public void AddImproveItems(ImproveItemName name, int amount) => (ImproveItems ??= []).DictionaryAdd(name, amount);

    public void AddAwkToken(string name, int amount) => (AwkTokens ??= []).DictionaryAdd(name, amount);

    public void AddMaestroBrushToken(string name, int amount) => (MaestroBrushTokens ??= []).DictionaryAdd(name, amount);

    public void AddChests(string name, int amount) => (Chests ??= []).DictionaryAdd(name, amount);

    public void AddRecipes(string name, int amount) => (Recipes ??= []).DictionaryAdd(name, amount);

    /// <summary>
    /// Adds one copy. For three copies of a character it is called three times, and the list then
    /// has the name three times.
    /// </summary>
    public void AddMob(string name) => (Mobs ??= []).Add(name);

    public void AddSpirit(string name) => (Spirits ??= []).Add(name);

    public void AddPostCards(string name) => (PostCards ??= []).Add(name);

    public void AddAccessory(string name) => (Accessories ??= []).Add(name);

    public void AddSubAccessory(string name) => (SubAccessories ??= []).Add(name);

    public void AddClientFlag(string flag) => (ClientFlags ??= []).Add(flag);

    public void AddCapital(string amount) => (Capital ??= []).Add(amount);

    public void AddFame(int amount) => Fame += amount;

    /// <summary>
    /// Finds or creates the category's own dictionary first, then adds the amount under the name in
    /// it.
    /// </summary>
    public void AddOther(string category, string name, long amount)
    {
        Others ??= [];
        if (!Others.TryGetValue(category, out var things)) Others[category] = things = [];
        things.DictionaryAdd(name, amount);
    }

    /// <summary>
    /// Needs a dictionary: null throws here, whereas Merge accepts null for a kind that is absent.
    /// </summary>
    public void AddAwkTokens(Dictionary<string, int> tokens)
    {
        foreach (var (name, amount) in tokens) AddAwkToken(name, amount);
    }

    public void AddMaestroBrushTokens(Dictionary<string, int> tokens)
    {
        foreach (var (name, amount) in tokens) AddMaestroBrushToken(name, amount);
    }

    /// <summary>
    /// Adds the whole bundle numTimes over; 0 or less changes nothing. Merging a bundle into itself
    /// works from a copy taken before the loop, so 10 stones with numTimes 2 become 30, not 40.
    /// </summary>
    public void AddPayout(PackagePayout payout, int numTimes = 1)
    {
        // A bundle merged into itself would grow while it is read.
        if (payout == this && numTimes > 0) payout = new PackagePayout(this);

        for (var time = 0; time < numTimes; time++) Merge(payout);
    }

    /// <summary>Adds rewards to a sum. The source isn't changed.</summary>
    public static void SetOrAddPayout([NotNull] ref PackagePayout? destination, PackagePayout source)
    {
        // The copy constructor leaves AllSources out, so the first source's list is copied here
        // separately. Later sources only add their RootPackage, through Merge.
        if (destination == null) destination = new PackagePayout(source) { AllSources = Joined(null, source.AllSources) };
        else destination.AddPayout(source);
    }

    private void Merge(PackagePayout payout)
    {
        // Once per merge, so a bundle added three times is also noted three times.
        AddSource(payout.RootPackage);
        AwkTokens = Joined(AwkTokens, payout.AwkTokens);
        Currency = Joined(Currency, payout.Currency);
        Spirits = Joined(Spirits, payout.Spirits);
        Gems = Joined(Gems, payout.Gems);
        PostCards = Joined(PostCards, payout.PostCards);
        Accessories = Joined(Accessories, payout.Accessories);
        SubAccessories = Joined(SubAccessories, payout.SubAccessories);
        ImproveItems = Joined(ImproveItems, payout.ImproveItems);
        Mobs = Joined(Mobs, payout.Mobs);
        Tickets = Joined(Tickets, payout.Tickets);
        Recipes = Joined(Recipes, payout.Recipes);
        Chests = Joined(Chests, payout.Chests);
        ClientFlags = Joined(ClientFlags, payout.ClientFlags);
        Capital = Joined(Capital, payout.Capital);
        if (payout.OTRsToConsume != null) (OTRsToConsume ??= []).UnionWith(payout.OTRsToConsume);
        MaestroBrushTokens = Joined(MaestroBrushTokens, payout.MaestroBrushTokens);
        Fame += payout.Fame;
        // Goes down to the single amounts, because Joined would copy only the outer dictionary and
        // leave the inner ones shared with the source.
        foreach (var (category, things) in payout.Others ?? [])
        {
            foreach (var (name, amount) in things) AddOther(category, name, amount);
        }
    }

    private void AddSource(string? package)
    {
        // The first name takes the place of the root and isn't listed in AllSources.
        if (RootPackage == null)
        {
            RootPackage = package;
            return;
        }

        AllSources ??= [];
        // With an empty bundle, the first named package becomes the root, the second to fifth are
        // listed, and the sixth adds "AndManyMore". The list then has 5 entries, so neither branch
        // applies and it stops growing.
        if (AllSources.Count < NamedSources) AllSources.Add(package!);
        else if (AllSources.Count == NamedSources) AllSources.Add("AndManyMore");
    }

    private const int NamedSources = 4;

    /// <summary>
    /// Changes the own list in place and returns it, or returns a new list if there was none. The
    /// caller must assign the result, or that new list is lost.
    /// </summary>
    private static List<string>? Joined(List<string>? own, List<string>? added)
    {
        if (added == null) return own;
        if (own == null) return [.. added];

        own.AddRange(added);
        return own;
    }

    /// <summary>
    /// The same for amounts by name: equal names are summed instead of listed twice. INumber lets
    /// one method serve int and long amounts.
    /// </summary>
    private static Dictionary<TKey, TAmount>? Joined<TKey, TAmount>(Dictionary<TKey, TAmount>? own, Dictionary<TKey, TAmount>? added)
        where TKey : notnull
        where TAmount : struct, INumber<TAmount>
    {
        if (added == null) return own;
        // A copy, since later merges write into this dictionary and would otherwise change the
        // source.
        if (own == null) return new Dictionary<TKey, TAmount>(added);

        own.DictionaryMergeAdditive(added);
        return own;
    }

    /// <summary>
    /// Counts entries, with null as 0.
    /// </summary>
    private static int Length(ICollection? items) => items?.Count ?? 0;

    /// <summary>
    /// Counts a whole kind as 1, whatever its size. Two characters, 3 gems and 500 of one currency
    /// give 4 in CountAllItems, but 6 in Count.
    /// </summary>
    private static int One(ICollection? items) => items == null ? 0 : 1;
}

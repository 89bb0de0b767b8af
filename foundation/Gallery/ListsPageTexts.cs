/*
 * Makes sample items for lists from small fixed tables. Tale, Treasure and Letter compute an item
 * from their arguments alone, so an index gives the same content each time and nothing needs to be
 * stored. Of wraps an index into its table, and the different factors keep the parts of
 * neighbouring items from changing in step. Friends instead returns a list of fixed length.
 */
namespace Brindle;

/// <summary>Sample texts of different lengths, for lists of any length.</summary>
internal static class ListsPageTexts
{
    private static readonly string[] who = ["Juniper", "The night porter", "Wes", "A first-year", "Odile", "The library ghost",
        "Somebody's umbrella", "Professor Quill", "The house cat"];
    private static readonly string[] did = ["borrowed the harbour bell", "lit every lamp on the east stairs", "argued with a door", "found a second Tuesday",
        "taught a kettle to whistle in thirds", "mislaid the moon for an hour"];
    private static readonly string[] where = ["behind the greenhouse", "on the roof", "in the quiet wing", "under the clock", "between two lectures"];
    private static readonly string[] then =
    [
        "Nobody complained.",
        "There was cake afterwards, and the cake was, for once, only cake.",
        "The matter is closed; the window, sadly, is not.",
        "Witnesses disagree about the hat, about the goose, and about which of the two was singing when the lights came back on.",
        "Bring a coat.",
    ];

    private static readonly string[] letters =
    [
        "Are you awake?", "Yes.", "The stairs moved again. I am in a kitchen I have never seen, and it has opinions about soup.",
        "Which way do the lamps lean?", "Left.", "Then take the door that looks embarrassed.", "It says it is a cupboard.",
        "They all say that at first. Knock twice, be polite, and do not mention the carpet.",
        "I mentioned the carpet.", "Oh no.",
    ];

    private static readonly string[] pictures =
        ["DragonRing", "RuneNeck", "CrystalEar", "GoldBroc", "SilverPerf", "MithrilRing", "GemEmber", "GemTide",
            "GemMoss", "SpiritCandle", "SpiritKettle", "SteelNeck"];

    /// <summary>
    /// The picture's name can differ from the person's, as Fin does for Finn, so it is kept
    /// separately.
    /// </summary>
    private static readonly (string Name, string Picture, string About)[] people =
    [
        ("Wes", "Wes", "Never late, never where you look."), ("Abe", "Abe", "Collects keys without doors."), ("Ash", "Ash", "Sleeps in the orchestra pit."),
        ("Cas", "Cas", "Wins arguments with weather."), ("Dov", "Dov", "Has a plan, and a plan for the plan."), ("Finn", "Fin", "Owes the ferryman a song."),
        ("Hec", "Hec", "Reads the last page first."), ("Ivo", "Ivo", "Draws maps of tomorrow."), ("Max", "Max", "Afraid of geese, and right."),
        ("Ned", "Ned", "Polishes the stars on Thursdays."), ("Pip", "Pip", "Small, loud, mostly kind."), ("Quill", "Qui", "Writes home to three homes."),
    ];

    public static ListsPageTale Tale(int index)
    {
        // The factors 7, 5 and 3 have no divisor in common with the table lengths 9, 6 and 5, so
        // each entry gets its turn. Index 1 picks entries 7, 0 and 3: "Professor Quill borrowed
        // the harbour bell under the clock."
        var text = $"{Of(who, index * 7)} {Of(did, index * 5 + 1)} {Of(where, index * 3)}.";
        // Adds none to three sentences: index 1 gives 13 % 4 = 1, index 3 gives 39 % 4 = 3, and
        // index 4 gives 0. Steps of 2 through five sentences don't repeat one within a tale.
        for (var i = 0; i < index * 13 % 4; i++)
            text += " " + Of(then, index + i * 2);
        return new($"{Of(who, index * 7)}, night {index + 1}", text);
    }

    /// <summary>
    /// The count runs from 1 to 90, since the remainder is taken before 1 is added: index 13 gives
    /// 91 % 90 + 1 = 2.
    /// </summary>
    public static ListsPageTreasure Treasure(int index) => new(Of(pictures, index * 5), 1 + index * 7 % 90);

    /// <summary>
    /// The added multiple of the table's length doesn't change the choice, but lets the index be
    /// negative: -1 becomes 9,999 and picks the last of the ten letters.
    /// </summary>
    public static ListsPageLetter Letter(int index, bool isOwn) => new(Of(letters, index + 1000 * letters.Length), isOwn);

    /// <summary>
    /// Each person appears twice, which makes 24 items, and the two records of a person are equal.
    /// </summary>
    public static List<ListsPageFriend> Friends() =>
        [.. people.Concat(people).Select(x => new ListsPageFriend(x.Name, x.About, $"Thumbnails/Char{x.Picture}Academy.png[Square]"))];

    /// <summary>
    /// The index must not be negative, because the remainder would be negative too and fall outside
    /// the table.
    /// </summary>
    private static string Of(string[] all, int index) => all[index % all.Length];
}

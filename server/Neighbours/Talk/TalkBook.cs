using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// What neighbours say and understand in one language: their habits and who says what are in "Server/Talk.json", the words that they listen for in files such
/// as "Server/Talk_en.json", and what they say in the table "Talk", which games read, too.
/// </summary>
internal sealed class TalkBook
{
    private const string Castle = "castle";
    private const int DigitsOfNumber = 7;

    private readonly Words words;
    private readonly List<string> distress;
    private readonly Dictionary<string, string> texts, castles;

    /// <summary>Entries that name somebody or something in any language.</summary>
    private readonly HashSet<string> naming;

    /// <param name="distress">Words in all languages: who is desperate may write in their own, whichever the game speaks.</param>
    private TalkBook(Sayings sayings, Words words, List<string> distress, Dictionary<string, string> texts, Dictionary<string, string> castles, HashSet<string> naming)
    {
        (this.words, this.distress, this.texts, this.castles, this.naming, Habits, Talks) = (words, distress, texts, castles, naming, sayings.Habits, sayings.Talks);
        Lines = sayings.Lines.ToDictionary(static x => x.Key, x => x.Value.By.Select((by, i) => LineOf(x.Key, i, by, x.Value.Places)).ToList());
    }

    /// <summary>Styles of writing. Each neighbour has one.</summary>
    public Dictionary<string, Habit> Habits { get; }

    /// <summary>By occasion.</summary>
    public Dictionary<string, List<Line>> Lines { get; }
    public List<Talk> Talks { get; }

    public static TalkBook In(string? language, WorldContent content)
    {
        var books = content.Once(static x => new TalkBooks(x));
        return books.All.GetValueOrDefault(language ?? "") ?? books.All["en"];
    }

    public (string Name, Habit Habit) HabitOf(Voice neighbour) => Habits.ElementAt(neighbour.Number % Habits.Count) is var (name, habit) ? (name, habit) : default;

    /// <summary>Finds the topic of a message.</summary>
    public Heard Hear(string text)
    {
        // A word that is listed with a space before it counts only where a word begins.
        var said = $" {text.ToLowerInvariant()}";
        if (distress.Exists(x => Has(said, x)))
            return new(Heard.Distress);
        if (Offences.AreIn(said))
            return new("Answer.Rude");
        // These come before any question.
        foreach (var first in new[] { "AreYouHuman", "PrivateDetails" })
        {
            if (Tells(first, said) || first == "PrivateDetails" && IsContact(said))
                return new($"Answer.{first}");
        }
        var isQuestion = Tells("Question", said);
        if (isQuestion && words.Help.FirstOrDefault(x => x.Value.Exists(y => Has(said, y))).Key is { } topic)
            return new("Help", new() { Text = texts[$"Help.{topic}"], Entry = $"Help.{topic}" });
        var told = words.Hears.Keys.FirstOrDefault(x => x != "Question" && Tells(x, said));
        if (told is not null)
            return new($"Answer.{told}");
        return new(isQuestion ? "Answer.DontKnow" : "Answer.Nonsense");
    }

    public Line LineOf(Talk talk, int number) => LineOf(talk.Id, number, talk.By[number], talk.Places);

    /// <summary>The line in the neighbour's own style.</summary>
    /// <param name="places">What fills them. A castle is named by its text's key.</param>
    public Saying Write(Line line, string habit, IReadOnlyDictionary<string, string> places)
    {
        var hand = $"{(line.By == "any" ? Habits[habit].Writes : Handwriting.AsWritten)}";
        var named = line.Places.Contains(Castle) ? places[Castle] : null;
        // Castles come last, as texts in the reader's language do.
        List<string> arguments = [hand, .. line.Places.Where(static x => x != Castle).Select(x => places.GetValueOrDefault(x) ?? "")];
        var text = NeighbourLine.Write(line.Text, named is null ? arguments : [.. arguments, castles.GetValueOrDefault(named) ?? named], texts[NeighbourLine.Dots]);
        return new() { Text = text, Entry = line.Entry, Arguments = arguments, Castle = named };
    }

    private Line LineOf(string occasion, int number, string by, List<string>? places)
    {
        var entry = $"{occasion}.{number}";
        return new(by, entry, texts[entry], naming.Contains(entry) ? places! : []);
    }

    private bool Tells(string what, string said) => words.Hears.GetValueOrDefault(what)?.Exists(x => Has(said, x)) == true;

    private static bool IsContact(string words)
    {
        if (words.Contains('@'))
            return true;
        var row = 0;
        foreach (var letter in words)
        {
            row = char.IsDigit(letter) ? row + 1 : 0;
            if (row == DigitsOfNumber)
                return true;
        }
        return false;
    }

    /// <summary>Latin words count only whole; other languages write without spaces, also beside Latin words.</summary>
    private static bool Has(string text, string word)
    {
        var isWhole = char.IsAsciiLetter(word[0]);
        for (var at = text.IndexOf(word, StringComparison.Ordinal); at >= 0; at = text.IndexOf(word, at + 1, StringComparison.Ordinal))
        {
            if (!isWhole || (at == 0 || !IsLatin(text[at - 1])) && (at + word.Length == text.Length || !IsLatin(text[at + word.Length])))
                return true;
        }
        return false;

        static bool IsLatin(char sign) => sign < '\u0370' && char.IsLetter(sign);
    }

    /// <param name="Rule">An answer from the game's rules, if there is one.</param>
    public sealed record Heard(string Occasion, Saying? Rule = null)
    {
        public const string Distress = "Answer.Distress";

        public bool IsRude => Occasion == "Answer.Rude";
        public bool IsUrgent => Occasion is "Help" or "Answer.AreYouHuman" or Distress;
    }

    private sealed class TalkBooks
    {
        public TalkBooks(WorldContent content)
        {
            var texts = new[] { "en", "ja", "ko", "zh-CN", "zh-TW" }.ToDictionary(static x => x, x => content.Read<Dictionary<string, string>>($"../strings/{NeighbourLine.Table}_{x}.json"));
            HashSet<string> naming = [.. texts.Values.SelectMany(static x => x).Where(static x => x.Value.Contains('{')).Select(static x => x.Key)];
            var sayings = content.Read<Sayings>("Server/Talk.json");
            var words = texts.Keys.ToDictionary(static x => x, x => content.Read<Words>($"Server/Talk_{x}.json"));
            List<string> distress = [.. words.Values.SelectMany(static x => x.Hears["Distress"])];
            All = texts.ToDictionary(static x => x.Key, x => new TalkBook(sayings, words[x.Key], distress, x.Value, CastlesIn(x.Key, content), naming));
        }

        public Dictionary<string, TalkBook> All { get; }

        /// <summary>The game's own names of castles, by "Table/Entry".</summary>
        private static Dictionary<string, string> CastlesIn(string language, WorldContent content) =>
            content.Read<Dictionary<string, string>>($"../strings/War_{language}.json").ToDictionary(static x => $"War/{x.Key}", static x => x.Value);
    }

    /// <summary>Who says what, the same in all languages.</summary>
    internal sealed class Sayings
    {
        public Dictionary<string, Habit> Habits { get; set; } = [];

        /// <summary>By occasion.</summary>
        public Dictionary<string, Occasion> Lines { get; set; } = [];
        public List<Talk> Talks { get; set; } = [];
    }

    /// <summary>Topics of messages, the most urgent first, and of questions about the rules.</summary>
    internal sealed class Words
    {
        public Dictionary<string, List<string>> Hears { get; set; } = [];
        public Dictionary<string, List<string>> Help { get; set; } = [];
    }

    internal sealed record Occasion(List<string> By, List<string>? Places);
}

/// <param name="Writes">Lines that anybody may say.</param>
/// <param name="Hours">The first and last hour of being awake, by the shard's clock.</param>
/// <param name="Seconds">The shortest and longest time before an answer.</param>
/// <param name="Answers">The probability of an answer.</param>
/// <param name="About">Favourite topics.</param>
internal sealed record Habit(Handwriting Writes, List<int> Hours, List<int> Seconds, double Answers, List<string> About)
{
    public bool IsAwake(int hour) => Talk.IsWithin(Hours, hour);
}

/// <param name="By">A habit, or "any".</param>
/// <param name="Entry">Its name in the table "Talk".</param>
/// <param name="Places">What may be named in it.</param>
internal sealed record Line(string By, string Entry, string Text, List<string> Places);

/// <summary>What a neighbour says. Games show it in the reader's language.</summary>
internal sealed class Saying
{
    /// <summary>In the language in which it was chosen.</summary>
    public string Text { get; set; } = "";

    /// <summary>The name in the table "Talk".</summary>
    public string? Entry { get; set; }
    public List<string>? Arguments { get; set; }

    /// <summary>The key of a castle's name.</summary>
    public string? Castle { get; set; }

    public ChatMessage Write(long at = 0)
    {
        var message = new ChatMessage { Utx = at, ChatBody = Text, ChatBodyLocalizationKey = Entry is null ? null : $"{NeighbourLine.Table}/{Entry}", ChatBodyArgs = Arguments };
        if (Castle is not null && WarConstants.SplitTableAndEntryFromKey(Castle) is ({ } table, var name))
            (message.ChatBodyLocalizedArgs, message.ChatBodyLocalizedArgTables) = ([name], [table]);
        return message;
    }
}

/// <summary>Some lines between two or three neighbours.</summary>
/// <param name="Day">1 is Monday, 0 any day.</param>
/// <param name="Who">Who says each line: ABA or ABC.</param>
internal sealed record Talk(string Id, string About, int Day, List<int> Hours, string Who, List<string> By, List<string>? Places)
{
    public bool Fits(DayOfWeek day, int hour) => (Day == 0 || Day % 7 == (int)day) && IsWithin(Hours, hour);

    /// <summary>Whether the conversation fits this day and hour. Its hours may go past midnight.</summary>
    public static bool IsWithin(List<int> hours, int hour) => hours[0] <= hours[1] ? hour >= hours[0] && hour < hours[1] : hour >= hours[0] || hour < hours[1];
}

/// <summary>A neighbour who can speak.</summary>
/// <param name="Number">The neighbour's number on the shard, which decides the style of writing.</param>
internal sealed record Voice(string Uid, int Number)
{
    /// <summary>Null for players, and for neighbours who no longer exist.</summary>
    public static Voice? Of(string uid, World world) => world.See<Neighbour>(uid) is { } neighbour && world.See<UserDataIncidental>(uid) is not null ? new(uid, neighbour.Number) : null;
}

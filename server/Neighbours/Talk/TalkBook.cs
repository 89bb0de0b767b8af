using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What neighbours say and understand in one language, from files such as "Server/Talk_en.json".</summary>
internal sealed class TalkBook
{
    private const int DigitsOfNumber = 7;

    public string Language { get; set; } = "";

    /// <summary>Styles of writing. Each neighbour has one.</summary>
    public Dictionary<string, Habit> Habits { get; set; } = [];

    /// <summary>By occasion.</summary>
    public Dictionary<string, List<Line>> Lines { get; set; } = [];
    public List<Talk> Talks { get; set; } = [];

    /// <summary>Topics of messages, the most urgent first.</summary>
    public Dictionary<string, List<string>> Hears { get; set; } = [];
    public List<Help> Help { get; set; } = [];

    public static TalkBook In(string? language, WorldContent content)
    {
        var books = content.Once(static x => new TalkBooks(x));
        return books.All.GetValueOrDefault(language ?? "") ?? books.All["en"];
    }

    public (string Name, Habit Habit) HabitOf(Voice neighbour) => Habits.ElementAt(neighbour.Number % Habits.Count) is var (name, habit) ? (name, habit) : default;

    /// <summary>Finds the topic of a message.</summary>
    public Heard Hear(string text)
    {
        var words = text.ToLowerInvariant();
        if (CommentWords.All.Exists(x => Has(words, x)))
            return new("Answer.Rude");
        // These come before any question.
        foreach (var first in new[] { "Distress", "AreYouHuman", "PrivateDetails" })
        {
            if (Tells(first, words) || first == "PrivateDetails" && IsContact(words))
                return new($"Answer.{first}");
        }
        var isQuestion = Tells("Question", words);
        if (isQuestion && Help.Find(x => x.Words.Exists(y => Has(words, y))) is { } help)
            return new("Help", help.Text);
        var told = Hears.Keys.FirstOrDefault(x => x != "Question" && Tells(x, words));
        if (told is not null)
            return new($"Answer.{told}");
        return new(isQuestion ? "Answer.DontKnow" : "Answer.Nonsense");
    }

    /// <summary>The line in the neighbour's own style.</summary>
    public string Write(Line line, string habit, IReadOnlyDictionary<string, string> places)
    {
        var text = line.Text;
        if (line.By == "any")
        {
            // After several sentences, "..." would look like a cut text.
            var isOneSentence = text.IndexOfAny(['.', '。']) == text.Length - 1;
            if (isOneSentence || (habit != "dots" && (text.EndsWith('.') || text.EndsWith('。'))))
                text = text[..^1] + Habits[habit].End;
            if (habit == "lower" && Language == "en")
                text = text.ToLowerInvariant();
        }
        // Last, so that nothing in a name is taken for a placeholder.
        return places.Aggregate(text, static (all, x) => all.Replace($"{{{x.Key}}}", x.Value, StringComparison.OrdinalIgnoreCase));
    }

    private bool Tells(string what, string words) => Hears.GetValueOrDefault(what)?.Exists(x => Has(words, x)) == true;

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

    /// <summary>Latin words count only whole; other languages write without spaces.</summary>
    private static bool Has(string text, string word)
    {
        var isWhole = char.IsAsciiLetter(word[0]);
        for (var at = text.IndexOf(word, StringComparison.Ordinal); at >= 0; at = text.IndexOf(word, at + 1, StringComparison.Ordinal))
        {
            if (!isWhole || (at == 0 || !char.IsLetter(text[at - 1])) && (at + word.Length == text.Length || !char.IsLetter(text[at + word.Length])))
                return true;
        }
        return false;
    }

    /// <param name="Rule">An answer from the game's rules, if there is one.</param>
    public sealed record Heard(string Occasion, string? Rule = null)
    {
        public bool IsRude => Occasion == "Answer.Rude";
        public bool IsUrgent => Occasion is "Help" or "Answer.AreYouHuman" or "Answer.Distress";
    }

    private sealed class TalkBooks(WorldContent content)
    {
        public Dictionary<string, TalkBook> All { get; } = new[] { "en", "ja", "ko", "zh-CN", "zh-TW" }.ToDictionary(static x => x, x =>
        {
            var book = content.Read<TalkBook>($"Server/Talk_{x}.json");
            book.Language = x;
            return book;
        });
    }
}

/// <param name="End">Replaces the full stop at the end of a line.</param>
/// <param name="Hours">The first and last hour of being awake, by the shard's clock.</param>
/// <param name="Seconds">The shortest and longest time before an answer.</param>
/// <param name="Answers">The probability of an answer.</param>
/// <param name="About">Favourite topics.</param>
internal sealed record Habit(string End, List<int> Hours, List<int> Seconds, double Answers, List<string> About)
{
    public bool IsAwake(int hour) => Talk.IsWithin(Hours, hour);
}

/// <param name="By">A habit, or "any".</param>
internal sealed record Line(string By, string Text);

internal sealed record Help(List<string> Words, string Text);

/// <summary>Some lines between two or three neighbours.</summary>
/// <param name="Day">1 is Monday, 0 any day.</param>
/// <param name="Who">Who says each line: ABA or ABC.</param>
internal sealed record Talk(string Id, string About, int Day, List<int> Hours, string Who, List<string> By, List<string> Places, List<string> Lines)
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

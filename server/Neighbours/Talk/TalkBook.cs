using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What neighbours say in one language, and what they understand: "Server/Talk_en.json".</summary>
internal sealed class TalkBook
{
    private const int DigitsOfNumber = 7;

    public string Language { get; set; } = "";

    /// <summary>Ways to write, one for each neighbour in turn.</summary>
    public Dictionary<string, Habit> Habits { get; set; } = [];

    /// <summary>By occasion.</summary>
    public Dictionary<string, List<Line>> Lines { get; set; } = [];
    public List<Talk> Talks { get; set; } = [];

    /// <summary>By what they tell, the most urgent first.</summary>
    public Dictionary<string, List<string>> Hears { get; set; } = [];
    public List<Help> Help { get; set; } = [];

    public static TalkBook In(string? language, WorldContent content)
    {
        var books = content.Once(static x => new TalkBooks(x));
        return books.All.GetValueOrDefault(language ?? "") ?? books.All["en"];
    }

    public (string Name, Habit Habit) HabitOf(Voice neighbour) => Habits.ElementAt(neighbour.Number % Habits.Count) is var (name, habit) ? (name, habit) : default;

    /// <summary>The occasion, or the text itself where a rule answers.</summary>
    public Heard Hear(string text)
    {
        var words = text.ToLowerInvariant();
        if (CommentWords.All.Exists(x => Has(words, x)))
            return new("Answer.Rude");
        // These matter more than any question.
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

    /// <summary>As this neighbour writes it.</summary>
    public string Write(Line line, string habit, IReadOnlyDictionary<string, string> places)
    {
        var text = line.Text;
        if (line.By == "any")
        {
            // Who trails off after several sentences seems to be cut off.
            var isOneSentence = text.IndexOfAny(['.', '。']) == text.Length - 1;
            if (isOneSentence || (habit != "dots" && (text.EndsWith('.') || text.EndsWith('。'))))
                text = text[..^1] + Habits[habit].End;
            if (habit == "lower" && Language == "en")
                text = text.ToLowerInvariant();
        }
        // Last, so that nothing in a name is taken for a place.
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

    /// <param name="Rule">What the game's rules say about it.</param>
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

/// <param name="End">What stands at the end of a line instead of a full stop.</param>
/// <param name="Hours">From when until when one is awake, by the shard's clock.</param>
/// <param name="Seconds">The least and the most until an answer.</param>
/// <param name="Answers">How often one comes.</param>
/// <param name="About">What one likes to talk about.</param>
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

    /// <summary>Across midnight, too.</summary>
    public static bool IsWithin(List<int> hours, int hour) => hours[0] <= hours[1] ? hour >= hours[0] && hour < hours[1] : hour >= hours[0] || hour < hours[1];
}

/// <summary>Somebody who may speak.</summary>
/// <param name="Number">Among those of the shard: it decides how one writes.</param>
internal sealed record Voice(string Uid, int Number)
{
    /// <summary>Nothing for players, and for somebody who has left the world.</summary>
    public static Voice? Of(string uid, World world) => world.See<Neighbour>(uid) is { } neighbour && world.See<UserDataIncidental>(uid) is not null ? new(uid, neighbour.Number) : null;
}

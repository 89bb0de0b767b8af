using System.Globalization;

namespace Duskmere;

/// <summary>
/// Amounts of the campus: a 32-bit number and the index of its letters, which stand for powers of 1000, so 12a is twelve thousand.
/// Game and server must get exactly the same results, so the order of the steps and their odd limits matter.
/// </summary>
public static partial class CampusUtils
{
    public const int BUILDING_MAX_LEVEL = 20000;
    public const int REPORT_MAX_LEVEL = 840;

    /// <summary>Levels of buildings that one request raises. Whoever buys more sends several.</summary>
    public const int MOST_LEVELS_AT_ONCE = 5000;
    public const int MAX_BUILDING_UPGRADE_COST_LETTER_INDEX = 283;
    public const string MAX_BUILDING_UPGRADE_COST_FORMATTED = "9999jw";
    public const int CONVERSATIONS_PER_CHAR = 5;
    public const int MAX_MOBS_FF = 3;
    public const int FIRST_CAMP_FLOOR = 17;

    /// <summary>What a camp paid with stones earns in funds and inspiration. All other rewards count <see cref="STONE_SKIP_HOURS"/>.</summary>
    public const int STONE_SKIP_MINUTES = 15;
    public const int STONE_SKIP_HOURS = 2;
    public const int CAMP_AFFINITY_PER_HOUR = 5;
    public const int MANY_SEATS_FLOOR = 49;
    public const int CAT_SPAWN_SECONDS = 180;

    /// <summary>The longest absence for which the campus pays.</summary>
    public const long LONGEST_ABSENCE_SECONDS = Constants.SECONDS_IN_DAY;
    public const int CAT_TAPS_MAX = 5;

    internal static readonly (float Amount, int Index) MostExpensive = (9999f, MAX_BUILDING_UPGRADE_COST_LETTER_INDEX);

    internal static float Thousands(int power) => (float)Math.Pow(1000, power);

    public static (float Amount, int Index) FormattedStringToAmount(string number)
    {
        var (index, power, end) = (0, 1, number.Length);
        for (; end > 0 && char.IsLetter(number[end - 1]); end--)
        {
            index += (number[end - 1] - 96) * power;
            power *= 26;
        }
        return (float.Parse(number.AsSpan(0, end), CultureInfo.InvariantCulture), index);
    }

    public static string LetterIndexToString(int letterIndex) =>
        string.Concat(LettersForLetterIndex(letterIndex).AsEnumerable().Reverse().Select(x => (char)(96 + x)));

    /// <summary>Digits from 1 to 26, the lowest first.</summary>
    public static List<int> LettersForLetterIndex(int letterIndex)
    {
        var letters = new List<int>();
        for (; letterIndex > 0; letterIndex = (letterIndex - 1) / 26)
            letters.Add((letterIndex - 1) % 26 + 1);
        return letters;
    }

    public static string AmountToFormattedString(float amount, int index) =>
        ((int)amount).ToString(CultureInfo.InvariantCulture) + LetterIndexToString(index);

    /// <param name="capLowest">Whether nothing shows as the least that is kept.</param>
    public static string AmountArrayToFormattedString(float[] amounts, int topIndex, bool capLowest)
    {
        var first = Array.FindIndex(amounts, x => x != 0);
        if (first < 0)
        {
            var lowest = topIndex - amounts.Length + 1;
            return capLowest && lowest >= 0 ? "10" + LetterIndexToString(lowest) : "0";
        }

        var sum = 0f;
        for (var i = 0; i < amounts.Length; i++)
            sum += i > first ? amounts[i] / Thousands(i - first) : amounts[i] * Thousands(first - i);
        for (; sum < 10 && topIndex - first > 0; first++)
            sum *= 1000;
        return AmountToFormattedString(sum, topIndex - first);
    }

    public static string BigIntStringToFormattedString(string number, bool ceiling)
    {
        if (number.Length <= 4)
            return number;
        var digits = (number.Length - 2) % 3 + 2;
        var (head, rest) = (number[..digits], number[digits..]);
        var index = rest.Length / 3;
        if (ceiling && rest.Any(x => x != '0'))
        {
            if (head == "9999")
                (head, index) = ("10", index + 1);
            else
                head = (int.Parse(head, CultureInfo.InvariantCulture) + 1).ToString(CultureInfo.InvariantCulture);
        }
        return head + LetterIndexToString(index);
    }

    /// <summary>Keeps every entry below 10,000: one that grows further moves up whole.</summary>
    public static void AddAmountToLetterIndexedDictionary(Dictionary<int, float>? dictionary, float amount, int index)
    {
        if (dictionary == null)
            return;
        var sum = dictionary.GetValueOrDefault(index) + amount;
        dictionary[index] = sum;
        if (sum < ClientCampus.MAX_PER_INDEX)
            return;
        AddAmountToLetterIndexedDictionary(dictionary, sum / 1000, index + 1);
        dictionary[index] = 0;
    }

    public static void AddAmountsToLetterIndexedDictionary(Dictionary<int, float>? dictionary, Dictionary<int, float>? valuesToAdd)
    {
        if (dictionary == null || valuesToAdd == null)
            return;
        foreach (var (index, amount) in valuesToAdd)
            AddAmountToLetterIndexedDictionary(dictionary, amount, index);
    }

    /// <summary>A tenth more for each level past those with a price of their own, and the level's own share on top.</summary>
    public static (float Amount, int Index) FormattedUpgradeCostStringToCost(string formattedNumber, int levelsAfterStatic, int level, int levelOffset)
    {
        var (amount, index) = FormattedStringToAmount(formattedNumber);
        for (var i = 0; i < levelsAfterStatic; i++)
        {
            amount *= 1.1f;
            if (amount < ClientCampus.MAX_PER_INDEX)
                continue;
            if (++index > MAX_BUILDING_UPGRADE_COST_LETTER_INDEX)
                return MostExpensive;
            amount /= 1000;
        }
        var share = (level + levelOffset) / 24.158848f;
        share *= 0.1f;
        share += 1;
        amount = share * amount;
        if (amount < ClientCampus.MAX_PER_INDEX)
            return (amount, index);
        return index + 1 > MAX_BUILDING_UPGRADE_COST_LETTER_INDEX ? MostExpensive : (amount / 1000, index + 1);
    }

    /// <summary>Ten times as much for each level.</summary>
    public static (float Amount, int Index) FormattedReportUpgradeCostStringToCost(string formattedNumber, int level)
    {
        var (amount, index) = FormattedStringToAmount(formattedNumber);
        for (var i = 1; i < level; i++)
        {
            amount *= 10;
            if (amount >= ClientCampus.MAX_PER_INDEX)
                (amount, index) = (amount / 1000, index + 1);
        }
        return (amount, index);
    }
}

/// <summary>Orders amounts without a fraction, such as "999a" before "10b".</summary>
public sealed class CampusFormattedStringComparer : IComparer<string?>
{
    public int Compare(string? x, string? y)
    {
        if (x == y)
            return 0;
        if (x == null || y == null)
            return x == null ? -1 : 1;
        string a = Letters(x), b = Letters(y);
        if (a.Length != b.Length)
            return a.Length.CompareTo(b.Length);
        var letters = string.CompareOrdinal(a, b);
        return letters != 0 ? letters : Number(x, a.Length).CompareTo(Number(y, b.Length));
    }

    private static string Letters(string text) => string.Concat(text.Where(char.IsLetter));

    private static int Number(string text, int letters) => int.Parse(text.AsSpan(0, text.Length - letters), CultureInfo.InvariantCulture);
}

/*
 * Finds arguments in a command's parsed list and converts their values, with a fallback where one
 * is missing. Lookups by key, value or prefix go through FindIndex, so the earliest match decides;
 * lookups by place ask Has first. The typed readers find the argument and leave the conversion to
 * CommandArgs, handing the fallback on. Values gathers a run of arguments that belong together,
 * and the array methods build on it. Nothing here changes the list.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds arguments by key, by value and by place. Of several with the same key, the first counts.</summary>
public static class CommandArgsListExtensions
{
    public static bool ContainsKey(this List<CommandArgs> args, string key) => args.IndexOfKey(key) >= 0;

    public static bool ContainsValue(this List<CommandArgs> args, string value) => args.IndexOfValue(value) >= 0;

    public static bool ContainsKV(this List<CommandArgs> args, string word) => args.IndexOfKeyOrValue(word) >= 0;

    public static int IndexOfKey(this List<CommandArgs> args, string key) => args.FindIndex(x => x.EqualsKey(key));

    public static int IndexOfValue(this List<CommandArgs> args, string value) => args.FindIndex(x => x.EqualsValue(value));

    public static int IndexOfKeyOrValue(this List<CommandArgs> args, string word) => args.FindIndex(x => x.EqualsKV(word));

    /// <summary>
    /// The result tells only whether the key is there. The value may be null even then, so a caller
    /// that needs text has to check both.
    /// </summary>
    public static bool TryGetValue(this List<CommandArgs> args, string key, out string? value)
    {
        var isThere = args.TryGetCommandArgs(key, out var argument);
        value = argument.Value;
        return isThere;
    }

    /// <summary>The value, and those without a key that follow it.</summary>
    public static bool TryGetValues(this List<CommandArgs> args, string key, out string[]? values)
    {
        // A found index is in range, so ToArray can't throw here. With the arguments A=1, 2, 3,
        // B=4 the key A gives 1, 2 and 3.
        var index = args.IndexOfKey(key);
        values = index < 0 ? null : args.ToArray(index);
        return index >= 0;
    }

    public static bool TryGetCommandArgs(this List<CommandArgs> args, string key, out CommandArgs argument) =>
        args.TryFind(x => x.EqualsKey(key), out argument);

    public static bool TryGetCommandArgStartsWith(this List<CommandArgs> args, string prefix, out CommandArgs argument) =>
        args.TryFind(x => x.StartsWithKey(prefix), out argument);

    /// <summary>
    /// The fallback stands in for a missing key only; a key without a value gives null.
    /// </summary>
    public static string? ValueForKey(this List<CommandArgs> args, string key, string? otherwise = null) =>
        args.TryGetValue(key, out var value) ? value : otherwise;

    public static float ParseFloatForKey(this List<CommandArgs> args, string key, float otherwise = 0) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.ParseFloat(otherwise) : otherwise;

    public static int ParseIntForKey(this List<CommandArgs> args, string key, int otherwise = 0) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.ParseInt(otherwise) : otherwise;

    public static bool ParseBoolForKey(this List<CommandArgs> args, string key, bool otherwise = false) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.ParseBool(otherwise) : otherwise;

    /// <summary>
    /// Null for a missing key lets a caller tell it from a written false, which ParseBoolForKey
    /// with its default can't.
    /// </summary>
    public static bool? NullableBoolForKey(this List<CommandArgs> args, string key) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.NullableBool() : null;

    public static int? NullableIntForKey(this List<CommandArgs> args, string key) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.NullableInt() : null;

    public static float? NullableFloatForKey(this List<CommandArgs> args, string key) =>
        args.TryGetCommandArgs(key, out var argument) ? argument.NullableFloat() : null;

    public static Color ParseColorForKey(this List<CommandArgs> args, string key, Color otherwise) =>
        args.TryGetValue(key, out var value) && DialogueUtility.TryParseColor(value, out var color) ? color : otherwise;

    public static bool TryParseVector2ForKey(this List<CommandArgs> args, string key, out Vector2 value)
    {
        value = default;
        // Exactly two parts are accepted: 1,2 can pass, while 1 and 1,2,3 fail.
        if (!args.TryGetValue(key, out var text) || text?.Split(',') is not [var first, var second])
            return false;
        if (!CommandArgs.TryParseFloat(first, out var x) || !CommandArgs.TryParseFloat(second, out var y))
            return false;
        // Set only once both parts are read, so a failure leaves zero and not half a vector.
        value = new(x, y);
        return true;
    }

    public static float ParseFloatAt(this List<CommandArgs> args, int index, float otherwise = 0) =>
        args.Has(index) ? args[index].ParseFloat(otherwise) : otherwise;

    public static int ParseIntAt(this List<CommandArgs> args, int index, int otherwise = 0) => args.Has(index) ? args[index].ParseInt(otherwise) : otherwise;

    public static bool ParseBoolAt(this List<CommandArgs> args, int index, bool otherwise = false) =>
        args.Has(index) ? args[index].ParseBool(otherwise) : otherwise;

    public static string? ValueAt(this List<CommandArgs> args, int index, string? otherwise = null) => args.Has(index) ? args[index].Value : otherwise;

    /// <summary>
    /// An argument with a key counts as missing here, so FADE=2 at the index gives the fallback.
    /// </summary>
    public static string? KeylessValueAt(this List<CommandArgs> args, int index, string? otherwise = null) =>
        args.Has(index) && !args[index].HasKey ? args[index].Value : otherwise;

    /// <summary>The value at the start, whether it has a key or not, and those without one that follow it.</summary>
    /// <exception cref="ArgumentException">There is no such argument.</exception>
    public static List<string> Values(this List<CommandArgs> args, int start)
    {
        if (!args.Has(start))
            throw new ArgumentException($"Cannot get values array from a seperator at index {start}");
        // A missing value becomes an empty string, so that the entries keep their places.
        var values = new List<string> { args[start].Value ?? "" };
        // The run goes on behind the first argument, whose own key would otherwise end it at once.
        for (var i = start + 1; i < args.Count && !args[i].HasKey; i++)
            values.Add(args[i].Value ?? "");
        return values;
    }

    public static string[] ToArray(this List<CommandArgs> args, int start) => [.. args.Values(start)];

    public static string[] ToArrayOrEmpty(this List<CommandArgs> args, int start) => args.ToArrayOrDefault(start) ?? [];

    /// <summary>
    /// Asks Has first, because ToArray throws for an index outside the list.
    /// </summary>
    public static string[]? ToArrayOrDefault(this List<CommandArgs> args, int start) => args.Has(start) ? args.ToArray(start) : null;

    /// <summary>
    /// Negative counts as missing, so the -1 of a failed IndexOf lookup can go straight to the
    /// methods by place.
    /// </summary>
    private static bool Has(this List<CommandArgs> args, int index) => index >= 0 && index < args.Count;

    private static bool TryFind(this List<CommandArgs> args, Predicate<CommandArgs> predicate, out CommandArgs argument)
    {
        var index = args.FindIndex(predicate);
        // On a miss the argument is only a default; callers go by the result.
        argument = index < 0 ? default : args[index];
        return index >= 0;
    }
}

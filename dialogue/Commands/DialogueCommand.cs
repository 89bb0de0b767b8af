using System.Text;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One parsed command line of a story. Copies share their arguments.</summary>
public readonly struct DialogueCommand(string key, string alias, List<CommandArgs> args)
{
    /// <summary>The command whose handlers run it.</summary>
    public string KeyName { get; } = key;

    /// <summary>The command's word as written in the script.</summary>
    public string Alias { get; } = alias;
    public List<CommandArgs> Args { get; } = args;

    public DialogueCommand Clone() => new(KeyName, Alias, [.. Args]);

    public bool EqualsAliasName(string name) => string.Equals(Alias, name, StringComparison.OrdinalIgnoreCase);

    public bool EqualsKeyName(string name) => string.Equals(KeyName, name, StringComparison.OrdinalIgnoreCase);

    public bool ContainsKey(string key) => Args.ContainsKey(key);

    public bool ContainsValue(string value) => Args.ContainsValue(value);

    public bool ContainsKV(string word) => Args.ContainsKV(word);

    public int IndexOfKey(string key) => Args.IndexOfKey(key);

    public int IndexOfValue(string value) => Args.IndexOfValue(value);

    public int IndexOfKeyOrValue(string word) => Args.IndexOfKeyOrValue(word);

    public bool TryGetValue(string key, out string? value) => Args.TryGetValue(key, out value);

    public bool TryGetValues(string key, out string[]? values) => Args.TryGetValues(key, out values);

    public bool TryGetCommandArgs(string key, out CommandArgs argument) => Args.TryGetCommandArgs(key, out argument);

    public bool TryGetCommandArgStartsWith(string prefix, out CommandArgs argument) => Args.TryGetCommandArgStartsWith(prefix, out argument);

    public string? ValueForKey(string key, string? otherwise = null) => Args.ValueForKey(key, otherwise);

    public float ParseFloatForKey(string key, float otherwise = 0) => Args.ParseFloatForKey(key, otherwise);

    public int ParseIntForKey(string key, int otherwise = 0) => Args.ParseIntForKey(key, otherwise);

    public bool ParseBoolForKey(string key, bool otherwise = false) => Args.ParseBoolForKey(key, otherwise);

    public bool? NullableBool(string key) => Args.NullableBoolForKey(key);

    public int? NullableIntForKey(string key) => Args.NullableIntForKey(key);

    public float? NullableFloatForKey(string key) => Args.NullableFloatForKey(key);

    public Color ParseColorForKey(string key, Color otherwise) => Args.ParseColorForKey(key, otherwise);

    public bool TryParseVector2ForKey(string key, out System.Numerics.Vector2 value) => Args.TryParseVector2ForKey(key, out value);

    public float ParseFloatAt(int index, float otherwise = 0) => Args.ParseFloatAt(index, otherwise);

    public int ParseIntAt(int index, int otherwise = 0) => Args.ParseIntAt(index, otherwise);

    public bool ParseBoolAt(int index, bool otherwise = false) => Args.ParseBoolAt(index, otherwise);

    public string? ValueAt(int index, string? otherwise = null) => Args.ValueAt(index, otherwise);

    public string? KeylessValueAt(int index, string? otherwise = null) => Args.KeylessValueAt(index, otherwise);

    public List<string> Values(int start) => Args.Values(start);

    public string[] ToArray(int start) => Args.ToArray(start);

    public string[] ToArrayOrEmpty(int start) => Args.ToArrayOrEmpty(start);

    public string? FindFirstValue(Predicate<CommandArgs> predicate) => FindIndex(predicate) is var index and >= 0 ? Args[index].Value : null;

    public int FindIndex(Predicate<CommandArgs> predicate) => Args.FindIndex(predicate);

    public int FindIndex(int start, Predicate<CommandArgs> predicate) => Args.FindIndex(start, predicate);

    public int FindIndex(int start, int count, Predicate<CommandArgs> predicate) => Args.FindIndex(start, count, predicate);

    /// <summary>BackgroundFade becomes background_fade.</summary>
    public static string? ConvertCamelCaseToSnakeCase(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return text;
        var snake = new StringBuilder().Append(char.ToLowerInvariant(text[0]));
        foreach (var letter in text.AsSpan(1))
        {
            if (char.IsUpper(letter))
                snake.Append('_').Append(char.ToLowerInvariant(letter));
            else
                snake.Append(letter);
        }
        return snake.ToString();
    }

    public override string ToString() => $"{Alias} {string.Join(' ', Args ?? [])}";
}

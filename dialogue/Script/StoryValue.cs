using System.Globalization;

namespace Nightlore;

public enum StoryValueType
{
    Unknown,
    Number,
    Text,
    Flag,
}

/// <summary>A number, a text or a flag.</summary>
public readonly record struct StoryValue(StoryValueType Type, float Number, string? Text)
{
    public static StoryValue Of(float number) => new(StoryValueType.Number, number, null);

    public static StoryValue Of(string text) => new(StoryValueType.Text, 0, text);

    public static StoryValue Of(bool flag) => new(StoryValueType.Flag, flag ? 1 : 0, null);

    public static StoryValue ZeroOf(StoryValueType type) => new(type, 0, type == StoryValueType.Text ? "" : null);

    public bool Flag => Number != 0;

    /// <summary>The same in every language: 3, 0.5, True.</summary>
    public override string ToString() => Type switch
    {
        StoryValueType.Number => Number.ToString(CultureInfo.InvariantCulture),
        StoryValueType.Flag => Flag ? "True" : "False",
        _ => Text ?? "",
    };
}

/// <summary>Where a story keeps its variables. It asks for each with the type that it has in the script.</summary>
public interface IStoryVariables
{
    /// <summary>A value of another type is there, but zero.</summary>
    bool TryGetValue<T>(string name, out T? value);
    void SetValue(string name, string value);
    void SetValue(string name, float value);
    void SetValue(string name, bool value);
    void Clear();
    bool Contains(string name);
    void SetAllVariables(Dictionary<string, float> floats, Dictionary<string, string> strings, Dictionary<string, bool> bools, bool clear = true);
    (Dictionary<string, float> Floats, Dictionary<string, string> Strings, Dictionary<string, bool> Bools) GetAllVariables();
}

public static class StoryVariablesExtensions
{
    /// <summary>Nothing when it was never set.</summary>
    public static StoryValue? Find(this IStoryVariables variables, string name, StoryValueType type) => type switch
    {
        StoryValueType.Number => variables.TryGetValue<float>(name, out var number) ? StoryValue.Of(number) : null,
        StoryValueType.Flag => variables.TryGetValue<bool>(name, out var flag) ? StoryValue.Of(flag) : null,
        _ => variables.TryGetValue<string>(name, out var text) ? StoryValue.Of(text ?? "") : null,
    };

    public static void Set(this IStoryVariables variables, string name, StoryValue value)
    {
        switch (value.Type)
        {
            case StoryValueType.Number: variables.SetValue(name, value.Number); break;
            case StoryValueType.Flag: variables.SetValue(name, value.Flag); break;
            default: variables.SetValue(name, value.Text ?? ""); break;
        }
    }
}

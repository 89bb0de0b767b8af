using System.Reflection;
using System.Runtime.ExceptionServices;

namespace Nightlore;

/// <summary>Functions that stories may call: up to six numbers, texts or flags, and one of these back.</summary>
public sealed class StoryFunctions
{
    /// <summary>Every story can call these. Screens add their own, such as the phone's IsAnswered.</summary>
    private static readonly Dictionary<string, Delegate> common = new()
    {
        ["max"] = (float a, float b) => MathF.Max(a, b),
        ["max6"] = (float a, float b, float c, float d, float e, float f) => new[] { a, b, c, d, e, f }.Max(),
        ["count_if_equal"] = (float compare, float a) => CountEqual(compare, a),
        ["count_if_equal2"] = (float compare, float a, float b) => CountEqual(compare, a, b),
        ["count_if_equal5"] = (float compare, float a, float b, float c, float d, float e) => CountEqual(compare, a, b, c, d, e),
    };

    private readonly Dictionary<string, Delegate> functions = new(common);

    /// <returns>What the function gives; null for one that a screen adds, other than IsAnswered.</returns>
    internal static StoryValueType? ResultOf(string name) =>
        name == "IsAnswered" ? StoryValueType.Flag : common.ContainsKey(name) ? StoryValueType.Number : null;

    public bool Exists(string name) => functions.ContainsKey(name);

    public void Register(string name, Delegate implementation) => functions.Add(name, implementation);

    public bool Deregister(string name) => functions.Remove(name);

    /// <exception cref="StoryScriptException">There is none, or it takes something else.</exception>
    public StoryValue Call(string name, StoryValue[] arguments)
    {
        if (!functions.TryGetValue(name, out var function))
            throw new StoryScriptException($"No function is called '{name}'{Engine.NearMiss.Hint(name, functions.Keys)}");
        var parameters = function.GetType().GetMethod("Invoke")!.GetParameters();
        if (parameters.Length != arguments.Length)
            throw new StoryScriptException($"'{name}' takes {parameters.Length} values, not {arguments.Length}.");
        try
        {
            return function.DynamicInvoke([.. arguments.Select((x, i) => Convert(x, parameters[i].ParameterType))]) switch
            {
                float number => StoryValue.Of(number),
                bool flag => StoryValue.Of(flag),
                var other => StoryValue.Of($"{other}"),
            };
        }
        catch (TargetInvocationException e)
        {
            ExceptionDispatchInfo.Throw(e.InnerException!);
            throw;
        }
    }

    private static float CountEqual(float compare, params ReadOnlySpan<float> values) => values.Count(compare);

    private static object Convert(StoryValue value, Type type) =>
        type == typeof(float) ? value.Number : type == typeof(bool) ? value.Flag : value.ToString();
}

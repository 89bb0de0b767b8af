using System.Reflection;
using System.Runtime.ExceptionServices;

namespace Nightlore;

/// <summary>Functions that stories may call: up to six numbers, texts or flags, and one of these back.</summary>
public sealed class StoryFunctions
{
    private readonly Dictionary<string, Delegate> functions = [];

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

    private static object Convert(StoryValue value, Type type) =>
        type == typeof(float) ? value.Number : type == typeof(bool) ? value.Flag : value.ToString();
}

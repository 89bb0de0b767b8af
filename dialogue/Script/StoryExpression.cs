using System.Text;

namespace Nightlore;

/// <summary>A calculation in a script. Types are known before the story runs: what one side leaves open, the other decides.</summary>
public abstract class StoryExpression
{
    public StoryValueType Type { get; protected set; }

    public abstract StoryValue Evaluate(StoryMachine machine);

    /// <summary>Learns types from below, and from the variables that others have set.</summary>
    internal abstract void Infer(StoryTypes types);

    /// <summary>Learns the type from where the value is needed.</summary>
    internal virtual void Expect(StoryValueType type, StoryTypes types)
    {
        if (type == StoryValueType.Unknown)
            return;
        if (Type == StoryValueType.Unknown)
            Type = type;
        else if (Type != type)
            types.Report($"a {Describe(type)} is needed here, and {this} is a {Describe(Type)}");
    }

    internal static string Describe(StoryValueType type) => type.ToString().ToLowerInvariant();
}

/// <summary>The types of a story's variables while it is compiled.</summary>
internal sealed class StoryTypes(Action<int, string> report)
{
    private readonly HashSet<(int, string)> reported = [];

    public Dictionary<string, (StoryValueType Type, int Row)> Variables { get; } = [];

    /// <summary>Where each variable is asked for.</summary>
    public Dictionary<string, int> Reads { get; } = [];

    /// <summary>The line of the expression that is being read.</summary>
    public int Row { get; set; }

    public void Report(string message)
    {
        if (reported.Add((Row, message)))
            report(Row, message);
    }

    public void Learn(string variable, StoryValueType type)
    {
        if (type == StoryValueType.Unknown)
            return;
        if (!Variables.TryGetValue(variable, out var known))
            Variables.Add(variable, (type, Row));
        else if (known.Type != type)
            Report($"{variable} is a {StoryExpression.Describe(known.Type)} since line {known.Row}, and can't become a {StoryExpression.Describe(type)}");
    }
}

internal sealed class LiteralExpression : StoryExpression
{
    private readonly StoryValue value;

    public LiteralExpression(StoryValue value) => (this.value, Type) = (value, value.Type);

    public override StoryValue Evaluate(StoryMachine machine) => value;

    internal override void Infer(StoryTypes types) { }

    public override string ToString() => Type == StoryValueType.Text ? $"\"{value}\"" : value.ToString();
}

internal sealed class VariableExpression(string name) : StoryExpression
{
    public string Name => name;

    public override StoryValue Evaluate(StoryMachine machine) => machine.Read(name, Type);

    internal override void Infer(StoryTypes types)
    {
        types.Reads.TryAdd(name, types.Row);
        if (types.Variables.TryGetValue(name, out var known))
            Type = known.Type;
    }

    internal override void Expect(StoryValueType type, StoryTypes types)
    {
        types.Learn(name, type);
        Infer(types);
    }

    public override string ToString() => name;
}

internal sealed class FunctionExpression(string name, StoryExpression[] arguments) : StoryExpression
{
    public override StoryValue Evaluate(StoryMachine machine) => machine.Functions.Call(name, Array.ConvertAll(arguments, x => x.Evaluate(machine)));

    /// <summary>The type of an unknown function is inferred from its place in the expression.</summary>
    internal override void Infer(StoryTypes types)
    {
        var result = StoryFunctions.ResultOf(name);
        foreach (var argument in arguments)
        {
            argument.Infer(types);
            if (result == StoryValueType.Number)
                argument.Expect(StoryValueType.Number, types);
        }
        Type = result ?? Type;
    }

    public override string ToString() => $"{name}(...)";
}

internal sealed class UnaryExpression(string sign, StoryExpression operand) : StoryExpression
{
    public override StoryValue Evaluate(StoryMachine machine) =>
        sign == "-" ? StoryValue.Of(-operand.Evaluate(machine).Number) : StoryValue.Of(!operand.Evaluate(machine).Flag);

    internal override void Infer(StoryTypes types)
    {
        operand.Infer(types);
        Type = sign == "-" ? StoryValueType.Number : StoryValueType.Flag;
        operand.Expect(Type, types);
    }

    public override string ToString() => $"{sign} {operand}";
}

/// <summary>A text with expressions in it.</summary>
public sealed class StoryTemplate(string[] texts, StoryExpression[] values)
{
    public IReadOnlyList<StoryExpression> Values => values;

    public string Fill(StoryMachine machine)
    {
        if (values.Length == 0)
            return texts[0];
        var filled = new StringBuilder(texts[0]);
        for (var i = 0; i < values.Length; i++)
            filled.Append(values[i].Evaluate(machine)).Append(texts[i + 1]);
        return filled.ToString();
    }

    /// <summary>The text with {0}, {1} and so on in the places of the expressions.</summary>
    public string WithPlaces => string.Concat(texts.Select((text, i) => i == 0 ? text : $"{{{i - 1}}}{text}"));
}

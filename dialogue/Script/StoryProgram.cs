namespace Nightlore;

/// <summary>A compiled story. It contains its English texts; other languages are in the string table of its name.</summary>
public sealed class StoryProgram(string name, IReadOnlyList<StoryNode> nodes)
{
    public const string StartNode = "Start";
    public const string FileEnding = ".story";

    /// <summary>A look ahead must not go round in circles.</summary>
    private const int MostJumps = 8;

    private readonly Dictionary<string, StoryNode> nodesByName = nodes.ToDictionary(x => x.Name);

    public string Name { get; } = name;
    public IReadOnlyList<StoryNode> Nodes { get; } = nodes;

    /// <summary>Another one with other lines, choices, conditions or jumps. What happens on the stage doesn't count, nor how a line is said.</summary>
    public string Edition { get; init; } = "";

    /// <summary>Another one with each change of the file. Saves have places with it, too.</summary>
    public string TextEdition { get; init; } = "";

    /// <summary>Every line and option by its id, with the prefix "line:".</summary>
    public IReadOnlyDictionary<string, StoryLineText> Lines { get; init; } = new Dictionary<string, StoryLineText>();

    /// <summary>All variables that the story names, with their types. What was never set has these values.</summary>
    public IReadOnlyDictionary<string, StoryValue> Variables { get; init; } = new Dictionary<string, StoryValue>();

    /// <summary>In which row each variable is first asked for.</summary>
    public IReadOnlyDictionary<string, int> Reads { get; init; } = new Dictionary<string, int>();

    /// <summary>Variables that the story sets.</summary>
    public IEnumerable<string> Writes => Nodes.SelectMany(static x => x.Steps).OfType<SetVariableStep>().Select(static x => x.Variable);

    /// <summary>Whether a reader's place still means the same.</summary>
    public bool Holds(StoryPlace place) => place.Edition == Edition || place.Edition == TextEdition;

    public bool NodeExists(string node) => nodesByName.ContainsKey(node);

    public StoryNode? FindNode(string? node) => node is null ? null : nodesByName.GetValueOrDefault(node);

    /// <summary>The commands as written that come with the next lines, whatever the results of the story's conditions.</summary>
    public IEnumerable<string> CommandsFrom(string? node, int step, int lines)
    {
        for (var jumps = 0; jumps < MostJumps && FindNode(node) is { } at; jumps++, step = 0)
        {
            node = null;
            for (; step < at.Steps.Count && node is null; step++)
            {
                if (at.Steps[step] is RunCommandStep command)
                    yield return command.Text;
                else if (at.Steps[step] is RunLineStep && --lines < 0)
                    yield break;
                else if (at.Steps[step] is JumpStep jump)
                    node = jump.Node;
            }
        }
    }

    public StoryLineText? FindLine(string id) => Lines.GetValueOrDefault(id);
}

/// <param name="Headers">By name, whatever its case; one that is written twice has two values.</param>
public sealed record StoryNode(string Name, IReadOnlyDictionary<string, List<string>> Headers, string[] Tags, IReadOnlyList<StoryStep> Steps);

/// <param name="Speaker">The speaker's short name, or null.</param>
/// <param name="IsOption">A choice rather than a line.</param>
/// <param name="IsIdMissing">The file has no id here; the line has no voice and no translation.</param>
public sealed record StoryLineText(string Text, string[] Tags, string? Speaker, bool IsOption, int Row, bool IsIdMissing = false);

/// <summary>One step of a node.</summary>
public abstract record StoryStep;

/// <param name="Values">Fill {0}, {1} and so on.</param>
public sealed record RunLineStep(string Id, StoryExpression[] Values) : StoryStep;

/// <param name="Text">As written, with its expressions.</param>
/// <param name="Row">Of the file.</param>
public sealed record RunCommandStep(string Text, StoryTemplate Template, int Row) : StoryStep;

public sealed record ShowOptionsStep(StoryOptionStep[] Options) : StoryStep;

/// <param name="Target">The step with which it goes on.</param>
public sealed record StoryOptionStep(string Id, StoryExpression[] Values, StoryExpression? Condition, int Target);

public sealed record SetVariableStep(string Variable, StoryExpression Value) : StoryStep;

public sealed record GoToStep(int Target) : StoryStep;

public sealed record GoToUnlessStep(StoryExpression Condition, int Target) : StoryStep;

public sealed record JumpStep(string Node) : StoryStep;

using System.Text;

namespace Nightlore;

public enum StoryState
{
    Stopped = 0,
    WaitingOnOptionSelection = 1,
    WaitingForContinue = 2,
    DeliveringContent = 3,
    Running = 4,
}

/// <param name="Id">Its place in the set, those that can't be chosen included.</param>
public sealed record StoryOption(int Id, string LineId, string[] Substitutions, bool IsAvailable);

/// <summary>
/// Runs one compiled story, step by step. Each <see cref="Continue"/> brings the next line, command or choice; called from within a handler
/// it only marks that the story shall go on, so that hundreds of immediate commands don't nest.
/// </summary>
public sealed class StoryMachine(IStoryVariables variables)
{
    /// <summary>A story that jumps in circles without a word would hold up the game for ever.</summary>
    private const int MostSilentSteps = 100_000;

    private const char FirstWay = 'a';
    private const char Yes = 'Y';
    private const char No = 'N';

    private StoryNode? node;
    private int nextStep;
    private bool isEntered;
    private bool isRunning;
    private bool goesOn;
    private StoryOptionStep[] options = [];
    private readonly StringBuilder ways = new();
    private string? known;

    public StoryState State { get; private set; }

    /// <summary>The last node stays known when the story has ended.</summary>
    public string? Node => node?.Name;

    /// <summary>In its node.</summary>
    public int NextStep => nextStep;
    public StoryProgram? Program { get; private set; }
    public StoryFunctions Functions { get; } = new();
    public bool IsActive => State != StoryState.Stopped;

    /// <summary>A sign for each condition and each choice since the start: which way the story took.</summary>
    public string Ways => ways.ToString();

    /// <summary>The recorded way at this condition or choice; null when none is left.</summary>
    public int? NextWay => known is not null && ways.Length < known.Length ? known[ways.Length] - FirstWay : null;

    public Action<string, string[]>? Line { get; set; }
    public Action<StoryOption[]>? Options { get; set; }
    public Action<string>? Command { get; set; }
    public Action<string>? NodeStarted { get; set; }
    public Action<string>? NodeEnded { get; set; }
    public Action? Ended { get; set; }
    public Action<string>? LogError { get; set; }

    public void SetProgram(StoryProgram program)
    {
        (Program, node, State, isEntered) = (program, null, StoryState.Stopped, false);
    }

    public void UnloadAll() => (Program, node, State, isEntered) = (null, null, StoryState.Stopped, false);

    /// <summary>
    /// Takes the same ways as the last time, whatever the conditions are by now, and leaves the player's save as it is, because the story has
    /// changed it already. Null ends this.
    /// </summary>
    public void Follow(string? ways) => known = ways;

    /// <summary>Readers also decide outside of the text: whether they take a call.</summary>
    public void KeepAnswer(bool isYes) => ways.Append(isYes ? Yes : No);

    /// <summary>The reader's answer of the last time, if the story follows its old ways and they contain one.</summary>
    public bool? AnswerAgain()
    {
        if (known is null || ways.Length >= known.Length || known[ways.Length] is not (Yes or No))
            return null;
        KeepAnswer(known[ways.Length] == Yes);
        return ways[^1] == Yes;
    }

    /// <summary>The node's first step comes with the next <see cref="Continue"/>.</summary>
    public void SetNode(string name)
    {
        if (!Enter(name))
            return;
        ways.Clear();
        State = StoryState.Stopped;
        isEntered = true;
        NodeStarted?.Invoke(name);
    }

    /// <summary>Leaves the present node for another, whose first step is next. The caller has reported the end of the former one.</summary>
    public void JumpTo(string name)
    {
        if (!Enter(name))
            return;
        if (State == StoryState.WaitingOnOptionSelection)
            State = StoryState.WaitingForContinue;
        NodeStarted?.Invoke(name);
    }

    public void Continue()
    {
        if (State == StoryState.WaitingOnOptionSelection)
        {
            LogError?.Invoke($"The story can't go on in {Node}: it waits for a choice.");
            return;
        }
        // An ended story ignores late answers.
        if (State == StoryState.Stopped && !isEntered)
            return;
        goesOn = true;
        if (isRunning)
            return;

        isRunning = true;
        try
        {
            while (goesOn && (IsActive || isEntered))
                Deliver();
        }
        finally
        {
            isRunning = false;
        }
    }

    /// <summary>Chooses; the story goes on with the next <see cref="Continue"/>.</summary>
    public void Select(int option)
    {
        if (State != StoryState.WaitingOnOptionSelection && !(State == StoryState.DeliveringContent && options.Length > 0))
        {
            LogError?.Invoke($"Option {option} was chosen in {Node}, which waits for no choice.");
            return;
        }
        if (option < 0 || option >= options.Length)
        {
            LogError?.Invoke($"Option {option} was chosen in {Node}, which has {options.Length}.");
            return;
        }
        nextStep = options[option].Target;
        ways.Append((char)(FirstWay + option));
        options = [];
        State = StoryState.WaitingForContinue;
    }

    public void Stop()
    {
        if (!IsActive && !isEntered)
            return;
        End();
    }

    internal StoryValue Read(string variable, StoryValueType type) =>
        variables.Find(variable, type) ?? Program?.Variables.GetValueOrDefault(variable) ?? StoryValue.ZeroOf(type);

    private bool Enter(string name)
    {
        if (Program?.FindNode(name) is not { } found)
        {
            LogError?.Invoke($"The story {Program?.Name} has no node '{name}'{Engine.NearMiss.Hint(name, Program?.Nodes.Select(x => x.Name) ?? [])}");
            return false;
        }
        (node, nextStep, options) = (found, 0, []);
        return true;
    }

    /// <summary>Runs until there is something to present, presents it, and notes whether a component asked to go on.</summary>
    private void Deliver()
    {
        (isEntered, goesOn) = (false, false);
        State = StoryState.Running;
        for (var silent = 0; State == StoryState.Running; silent++)
        {
            if (silent == MostSilentSteps)
            {
                LogError?.Invoke($"The story {Program?.Name} runs in circles in {Node} without a line, and is ended.");
                End();
                return;
            }
            if (nextStep >= node!.Steps.Count)
            {
                NodeEnded?.Invoke(node.Name);
                if (State == StoryState.Running)
                    End();
                return;
            }
            try
            {
                Run(node.Steps[nextStep++]);
            }
            catch (Exception e) when (e is StoryScriptException or ArgumentException)
            {
                LogError?.Invoke($"{Program?.Name}, {Node}: {e.Message}");
                State = IsActive ? StoryState.Running : State;
            }
        }
    }

    private void Run(StoryStep step)
    {
        switch (step)
        {
            case RunLineStep line:
                var values = Array.ConvertAll(line.Values, x => x.Evaluate(this).ToString());
                Present(() => Line?.Invoke(line.Id, values), StoryState.WaitingForContinue);
                break;
            case RunCommandStep command:
                var text = command.Template.Fill(this);
                Present(() => Command?.Invoke(text), StoryState.WaitingForContinue);
                break;
            case ShowOptionsStep set:
                ShowOptions(set);
                break;
            case SetVariableStep set when known is null || !DialogueVariableStorage.IsVariableCustomSavePrefix(set.Variable):
                variables.Set(set.Variable, set.Value.Evaluate(this));
                break;
            case GoToStep go:
                nextStep = go.Target;
                break;
            case GoToUnlessStep go:
                var way = NextWay ?? (go.Condition.Evaluate(this).Flag ? 1 : 0);
                ways.Append((char)(FirstWay + way));
                nextStep = way == 0 ? go.Target : nextStep;
                break;
            case JumpStep jump:
                NodeEnded?.Invoke(node!.Name);
                if (State == StoryState.Running && Enter(jump.Node))
                    NodeStarted?.Invoke(jump.Node);
                break;
        }
    }

    private void ShowOptions(ShowOptionsStep set)
    {
        var shown = set.Options.Select((x, i) =>
            new StoryOption(i, x.Id, Array.ConvertAll(x.Values, value => value.Evaluate(this).ToString()), x.Condition?.Evaluate(this).Flag ?? true)).ToArray();
        if (!shown.Any(x => x.IsAvailable))
        {
            LogError?.Invoke($"{Program?.Name}, {Node}: none of the choices can be chosen, so the story goes on without.");
            return;
        }
        options = set.Options;
        Present(() => Options?.Invoke(shown), StoryState.WaitingOnOptionSelection);
    }

    private void Present(Action handler, StoryState afterwards)
    {
        State = StoryState.DeliveringContent;
        goesOn = false;
        try
        {
            handler();
        }
        finally
        {
            // A handler may have stopped the story, entered another node or chosen already.
            if (State == StoryState.DeliveringContent)
                State = afterwards;
        }
    }

    private void End()
    {
        State = StoryState.Stopped;
        (isEntered, goesOn, options) = (false, false, []);
        Ended?.Invoke();
    }
}

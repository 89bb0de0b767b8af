using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Walks through one compiled story: brings its lines, choices and commands to the components of the screen, and goes on when they are done.
/// </summary>
public sealed partial class DialoguePresenterRunner : Component
{
    private readonly List<IDialoguePlaybackBase> m_RuntimePlaybackViews = [];
    private readonly List<IDialoguePlaybackBase> m_PersistentPlaybackViews = [];
    private bool persistentPlaybackViewsInitialized;
    private DialogueScriptPresenterBase? presenter;
    private InjectableInstantiator instantiator = null!;
    private ReplayRecorderHandler replayHandle;
    private StoryMachine? dialogue;

    /// <summary>Showed the latest line.</summary>
    private IDialogueLineView? lineView;

    public event Action<string>? OnNodeStart;
    public event Action<string>? OnNodeComplete;
    public event Action? OnDialogueStart;

    /// <summary>Runs for every command, also one without a handler.</summary>
    public event Action<string>? OnCommand;
    public event Action? OnDialogueCompleted;

    public DialogueScriptPresenterBase? Presenter => presenter;
    public StoryEventScriptHeaders? Headers => presenter.Live()?.Headers as StoryEventScriptHeaders;
    public DialogueRunnerRecorder ScriptPlayer { get; private set; } = null!;
    public DialogueVariableStorage VariableStorage { get; set; } = null!;
    public DialogueScriptLineProvider LineProvider { get; set; } = null!;
    public PlaybackCommandDispatcher CommandDispatcher { get; private set; } = null!;
    public StoryMachine Dialogue => dialogue ?? throw new InvalidOperationException($"{this} isn't initialized: a presenter does so.");
    public StoryProgram? ScriptProject { get; private set; }
    public string StartNode { get; set; } = StoryProgram.StartNode;

    /// <summary>From a start that succeeded until the story's end.</summary>
    public bool IsDialogueRunning { get; private set; }

    /// <summary>The reader didn't want the rest of it.</summary>
    public bool IsSkipped { get; private set; }
    public bool VerboseLogging { get; set; } = true;

    /// <summary>After a choice, shows the chosen text as a line.</summary>
    public bool RunSelectedOptionAsLine { get; set; }
    public DialogueLocalizedLine? CurrentLine { get; set; }
    public DialogueOptionPlaybackState? CurrentOption { get; set; }
    public bool IsStoppingPlaybackProcess { get; private set; }
    public List<IVisualBase> Views { get; set; } = [];
    public IReadOnlyList<IDialoguePlaybackBase> PersistentPlaybackViews => m_PersistentPlaybackViews;
    public IReadOnlyList<IDialoguePlaybackBase> RuntimePlaybackViews => m_RuntimePlaybackViews;

    /// <summary>The components whose answers the story waits for.</summary>
    public IReadOnlyCollection<IDialoguePlaybackBase> ActivePlaybacks => pass?.Waiting ?? [];

    /// <summary>False while the story is replayed from its recording.</summary>
    public bool IsLive => ScriptPlayer is null || ScriptPlayer.IsLive;
    public bool IsPlayback => !IsLive;

    /// <summary>The reader has chosen an earlier line, and isn't there yet. What they answered on the way is answered.</summary>
    public bool IsReturning { get; private set; }
    private bool HasLostLineView => lineView is not null && lineView.Live() is null;
    public string? CurrentNodeName => dialogue?.Node;
    public bool IsExecutionStateStopped => dialogue is not { IsActive: true };
    public bool IsExecutionStateWaitingOnOptionSelection => dialogue?.State == StoryState.WaitingOnOptionSelection;
    public bool IsExecutionStateWaitingForContinue => dialogue?.State == StoryState.WaitingForContinue;
    public bool IsExecutionStateDeliveringContent => dialogue?.State == StoryState.DeliveringContent;
    public bool IsExecutionStateRunning => dialogue?.State == StoryState.Running;

    public void InitializeRunner(DialogueScriptPresenterBase presenter, ILogger logger)
    {
        this.presenter = presenter;
        instantiator = presenter.Instantiator;
        ScriptPlayer = new(this);
        CommandDispatcher = new(presenter, logger);
        VariableStorage ??= instantiator.GetOrAddComponent<DialogueVariableStorage>(SceneObject);
        LineProvider ??= instantiator.GetOrAddComponent<DialogueScriptLineProvider>(SceneObject);
        LineProvider.Presenter = presenter;
        dialogue = new(VariableStorage)
        {
            Line = HandleLine,
            Command = HandleCommand,
            Options = HandleOptions,
            NodeStarted = HandleNodeStarted,
            NodeEnded = HandleNodeComplete,
            Ended = DialogueComplete,
            // Errors in a script are for its writer, so they are logged whatever the story's header sets.
            LogError = message => Log.Error(message),
        };
    }

    /// <summary>Lists components on the runner's own object first.</summary>
    public void InitializePersistentPlaybacks()
    {
        if (persistentPlaybackViewsInitialized || presenter is null)
            return;
        persistentPlaybackViewsInitialized = true;
        m_PersistentPlaybackViews.AddRange(SceneObject.GetComponents<IDialoguePlaybackBase>().Where(x => x.Connect(presenter)));
    }

    public void InitializeScriptPlayer()
    {
        ScriptPlayer.Initialize(StartRoutine, GetParsedOptionLine);
        ScriptPlayer.OnRunPlaybackLine += HandlePlaybackLine;
        ScriptPlayer.OnOptions += HandlePlaybackOptions;
        ScriptPlayer.OnStartPlayback += HandleStartPlayback;
        ScriptPlayer.OnCommand += RunPlaybackCommand;
        ScriptPlayer.OnPlaybackEnded += ContinueLiveDialogue;
    }

    public void UnregisterScriptPlayerEvents()
    {
        ScriptPlayer.OnRunPlaybackLine -= HandlePlaybackLine;
        ScriptPlayer.OnOptions -= HandlePlaybackOptions;
        ScriptPlayer.OnStartPlayback -= HandleStartPlayback;
        ScriptPlayer.OnCommand -= RunPlaybackCommand;
        ScriptPlayer.OnPlaybackEnded -= ContinueLiveDialogue;
    }

    /// <summary>Adds a participant to the snapshots; the handler is empty while nothing is recorded.</summary>
    public ReplayRecorderHandler CreateReplayRecorderHandler(
        string name, SceneObject? owner, Action<SnapshotWriterScope>? onWrite, Action<SnapshotReaderScope>? onRead) =>
        ScriptPlayer is { Enabled: true } player ? player.CreateReplayRecorderHandler(name, owner, onWrite, onRead) : default;

    public void SetProject(StoryProgram program)
    {
        ScriptProject = program;
        Dialogue.SetProgram(program);
        LineProvider.Program = program;
    }

    public bool StartDialogue(string startNode)
    {
        if (Dialogue.IsActive)
        {
            presenter?.LogError($"Can't start dialogue from node {startNode}: the dialogue is currently in the middle of running. Stop the dialogue first.");
            return false;
        }
        if (ScriptProject?.NodeExists(startNode) != true)
        {
            Log.Error($"The story {ScriptProject?.Name} has no node '{startNode}' to start with.");
            return false;
        }

        presenter?.Log($"Starting dialogue from node {startNode}, {ScriptProject.Name}");
        StopPlaybackProcess();
        (IsDialogueRunning, IsSkipped, lineView, linesTold) = (true, false, null, 0);
        if (!replayHandle.IsValid)
            replayHandle = CreateReplayRecorderHandler(nameof(DialoguePresenterRunner), SceneObject, WriteSnapshot, ReadSnapshot);
        ScriptPlayer.RecordDialogueStart();
        OnDialogueStart?.Invoke();
        TellAll(nameof(DialogueStarted), x => x.DialogueStarted());
        Dialogue.SetNode(startNode);
        ContinueDialogue();
        return true;
    }

    /// <summary>Takes the next step: from the recording while the story is replayed, else from the story itself.</summary>
    /// <param name="dontRestart">A story that has ended stays so.</param>
    public void ContinueDialogue(bool dontRestart = false)
    {
        if (!HasLostLineView && !ScriptPlayer.ContinueFromRecording())
            ContinueScriptDialogue(dontRestart);
    }

    /// <summary>Ends the story; its presenter then brings it to its close.</summary>
    public void Stop()
    {
        EndCatchingUp();
        IsDialogueRunning = false;
        ScriptPlayer.EndPlayback();
        AbandonWaits();
        Dialogue.Stop();
    }

    public void StopAndUnloadScript()
    {
        Stop();
        Clear();
    }

    public void Clear() => Dialogue.UnloadAll();

    /// <summary>Counts once for each story.</summary>
    public void UserRequestedSkip()
    {
        if (IsSkipped)
            return;
        IsSkipped = true;
        Stop();
    }

    /// <summary>Stops whatever is under way for the story, here and in all components.</summary>
    public void StopPlaybackProcess()
    {
        IsStoppingPlaybackProcess = true;
        try
        {
            AbandonWaits();
            CommandDispatcher.StopCommandDispatchProcess();
            TellAll(nameof(StopPlaybackProcess), x => x.StopPlaybackProcess());
        }
        finally
        {
            IsStoppingPlaybackProcess = false;
        }
    }

    public void DialogueComplete()
    {
        if (IsCatchingUp)
        {
            BeginAnew();
            return;
        }
        ScriptPlayer.RecordDialogueComplete();
        IsDialogueRunning = false;
        AbandonWaits();
        TellAll(nameof(DialogueComplete), x => x.DialogueComplete());
        presenter.Live()?.OnDialogueComplete();
        OnDialogueCompleted?.Invoke();
    }

    public void DialogueStarted()
    {
        ScriptPlayer.RecordDialogueStart();
        TellAll(nameof(DialogueStarted), x => x.DialogueStarted());
    }

    /// <summary>Leaves the present node, and goes on at the start of another.</summary>
    public void CustomJump(string nodeName)
    {
        if (ScriptProject?.NodeExists(nodeName) != true)
        {
            Log.Error(
                $"A command of {ScriptProject?.Name} wants to jump to '{nodeName}', which is no node{NearMiss.Hint(nodeName, ScriptProject?.Nodes.Select(x => x.Name) ?? [])}");
            ContinueDialogue(dontRestart: true);
            return;
        }
        if (CurrentNodeName is { } left)
            HandleNodeComplete(left);
        Dialogue.JumpTo(nodeName);
        if (!IsExecutionStateStopped && !IsExecutionStateRunning)
            ContinueDialogue(dontRestart: true);
    }

    /// <summary>Tells the story again from the snapshot before a line. False when that line was never recorded.</summary>
    public bool StartReplayAtLine(string lineId)
    {
        if (string.IsNullOrEmpty(lineId) || !ScriptPlayer.TryGetReplayStreamPositionForLine(lineId, out var position))
            return false;
        StopPlaybackProcess();
        IsReturning = true;
        ScriptPlayer.StartReplayAtStreamPosition(position);
        return true;
    }

    public void OnResetPropertiesOnComplete()
    {
        AppendedLines.Current?.Clear();
        appendLineEnabled.Value = false;
        appendLineWasEnabled.Value = false;
    }

    public bool NodeExists(string name) => ScriptProject?.NodeExists(name) == true;

    public string[] GetTagsForNode(string name) => ScriptProject?.FindNode(name)?.Tags ?? [];

    /// <summary>A story without its text box can't be read on: it ends there, and doesn't count as read.</summary>
    protected override void OnUpdate()
    {
        if (IsDialogueRunning && HasLostLineView)
            SceneObject.Destroy();
        else
            WatchPass();
    }

    protected override void OnDestroyed()
    {
        hurry?.Dispose();
        AbandonWaits();
        ScriptPlayer?.Dispose();
    }

    private void ContinueScriptDialogue(bool dontRestart)
    {
        if (dontRestart && !Dialogue.IsActive || Dialogue.Node is null)
            return;
        CurrentLine = null;
        IsReturning = false;
        // After a replay the choice is still open, but its buttons are gone.
        if (wasToldAgain && IsExecutionStateWaitingOnOptionSelection)
        {
            wasToldAgain = false;
            ShowOptions(currentOptions);
            return;
        }
        wasToldAgain = false;
        Dialogue.Continue();
    }

    private void ContinueLiveDialogue() => ContinueScriptDialogue(dontRestart: true);

    private void HandleNodeStarted(string node)
    {
        ScriptPlayer.RecordNodeStartAndSnapshots(node);
        TellAll(nameof(IDialoguePlaybackBase.NodeStarted), x => x.NodeStarted(node));
        OnNodeStart?.Invoke(node);
    }

    private void HandleNodeComplete(string node)
    {
        ScriptPlayer.RecordNodeComplete(node);
        TellAll(nameof(IDialoguePlaybackBase.NodeCompleted), x => x.NodeCompleted(node));
        presenter.Live()?.OnNodeCompleted(node);
        OnNodeComplete?.Invoke(node);
    }

    private void HandleStartPlayback()
    {
        wasToldAgain = true;
        TellAll(nameof(IDialoguePlaybackBase.OnStartPlayback), x => x.OnStartPlayback());
    }

    private void WriteSnapshot(SnapshotWriterScope scope)
    {
        AppendedLines.Write(scope);
        appendLineEnabled.Write(scope);
        appendLineWasEnabled.Write(scope);
    }

    private void ReadSnapshot(SnapshotReaderScope scope)
    {
        AppendedLines.Read(scope);
        appendLineEnabled.Read(scope);
        appendLineWasEnabled.Read(scope);
    }
}

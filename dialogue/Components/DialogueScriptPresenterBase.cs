using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Plays a story: owns its runner, headers and assets, connects the components of the screen, and brings all to a close at the end.
/// The game derives one for each kind of screen.
/// </summary>
public abstract partial class DialogueScriptPresenterBase : Component, IDialogueScriptPresenter, IOnModifyLocalizedDialogueLine, IDisposable
{
    private const string LogTag = "StoryEvent";
    private const string SkipBlocker = nameof(UserRequestedSkip);
    private const float CoverSeconds = 0.2f;

    [Authored] protected LoadingErrorPromptType loadingErrorPromptType;

    private readonly List<(int Priority, Func<Task> Callback)> beforeScriptComplete = [];
    private readonly HashSet<object> autoPlayBlockers = [];
    private readonly List<object> dependants = [];
    private readonly Queue<StoryEventHeaderBase> queuedScripts = new();
    private DialoguePresenterRunner? dialogueRunner;
    private StoryEventResources? resources;
    private ILogger logger = null!;
    private IDialogueLineView? lineView;
    private bool initialized;
    private bool completed;

    /// <summary>Raised once, when the story is over or its presenter gone.</summary>
    public event Action? OnScriptCompleted;

    public StoryEventHeaderBase? Headers { get; private set; }
    public string PresenterKeyName { get; set; } = "";
    public DialoguePresenterRunner DialogueRunner =>
        dialogueRunner ?? throw new InvalidOperationException($"{this} has no runner: it isn't initialized, or its story is over.");
    public IAssetScope? AssetScope { get; set; }
    public bool DontDestroyOnComplete { get; set; }
    public IDisposable? ActiveDisposable { get; set; }
    public bool Disposed { get; private set; }
    public IStoryEventService StoryEventService { get; private set; } = null!;
    public IPopupFactory PopupFactory { get; private set; } = null!;
    public InjectableInstantiator Instantiator { get; private set; } = null!;
    public StoryEventResources Resources =>
        resources ?? throw new InvalidOperationException($"{this} has no resources yet: give them with {nameof(AcquireResources)}.");
    public StoryEventResources? ResourcesOrNone => resources;
    public virtual bool CanStart => true;
    public string? CurrentNodeName => dialogueRunner?.CurrentNodeName;
    public IDialogueLineView? LineView => lineView.Live();
    public DialogueVariableStorage VariableStorage => DialogueRunner.VariableStorage;
    public DialogueRunnerRecorder ScriptPlayer => DialogueRunner.ScriptPlayer;
    public DialogueScriptLineProvider LineProvider => DialogueRunner.LineProvider;
    public PlaybackCommandDispatcher CommandDispatcher => DialogueRunner.CommandDispatcher;
    public List<IVisualBase> ConnectedViews => DialogueRunner.Views;
    public bool IsLive => dialogueRunner?.IsLive ?? true;
    public bool IsPlayback => !IsLive;
    public virtual bool UIControlsShowing => LineView is { IsUIControlsVisible: true };

    public DialogueLocalizedLine? CurrentLine
    {
        get => dialogueRunner?.CurrentLine;
        set => DialogueRunner.CurrentLine = value;
    }

    public DialogueOptionPlaybackState? CurrentOption
    {
        get => dialogueRunner?.CurrentOption;
        set => DialogueRunner.CurrentOption = value;
    }

    [Inject]
    public void Construct(InjectableInstantiator instantiator, IPopupFactory popupFactory, IStoryEventService storyEventService, ILogger logger)
    {
        (Instantiator, PopupFactory, StoryEventService) = (instantiator, popupFactory, storyEventService);
        this.logger = logger;
    }

    public abstract Task OnBuildAsync(object storyEventBuilder);

    /// <summary>Sets the runner up, once. The first use does so by itself.</summary>
    public virtual void Initialize()
    {
        if (initialized)
            return;
        initialized = true;
        dialogueRunner = Instantiator.GetOrAddComponent<DialoguePresenterRunner>(SceneObject);
        dialogueRunner.InitializeRunner(this, logger);
        dialogueRunner.InitializePersistentPlaybacks();
        dialogueRunner.InitializeScriptPlayer();
        OnInitializeCommands();
        dialogueRunner.CommandDispatcher.StartCommandDispatcher();
    }

    public void InitializeHeaders(StoryEventHeaderBase headers)
    {
        Headers = headers;
        var script = headers as StoryEventScriptHeaders;
        Initialize();
        ApplyRecording();
        if (script is not null)
            DontDestroyOnComplete = script.DontDestroyOnComplete;
        OnInitializeHeaders();
        DialogueRunner.VerboseLogging = headers.Logging;
    }

    public void AcquireResources(StoryEventResources resources)
    {
        this.resources = resources;
        OnInitializeResources();
    }

    public bool ConnectPlayback(IDialoguePlaybackBase playback)
    {
        Initialize();
        return DialogueRunner.ConnectPlayback(playback);
    }

    public void ConnectPlaybacks(IVisualBase view)
    {
        Initialize();
        DialogueRunner.ConnectPlaybacks(view);
    }

    public void ConnectPlaybacks(SceneObject? sceneObject)
    {
        if (sceneObject == null)
            return;
        Initialize();
        DialogueRunner.ConnectPlaybacks(sceneObject);
    }

    public bool DisconnectPlayback(IDialoguePlaybackBase playback) => dialogueRunner.Live()?.DisconnectPlayback(playback) ?? false;

    public void DisconnectPlaybacks(IVisualBase view) => dialogueRunner.Live()?.DisconnectPlaybacks(view);

    public void DisconnectPlaybacks(SceneObject? sceneObject) => dialogueRunner.Live()?.DisconnectPlaybacks(sceneObject);

    public T AddPlaybackComponent<T>() where T : Component, IDialoguePlaybackBase, new()
    {
        Initialize();
        return DialogueRunner.AddPlaybackComponent<T>();
    }

    public T? GetPlaybackView<T>() where T : class => dialogueRunner.Live()?.GetPlaybackView<T>();

    public IReadOnlyList<IDialoguePlaybackBase> AllPlaybackViews(bool includeInactive = false) =>
        dialogueRunner.Live()?.AllPlaybackViews(includeInactive) ?? [];

    public virtual void OnPlaybacksConnected()
    {
        lineView = GetPlaybackView<IDialogueLineView>();
        InitializeUIControls();
        DialogueRunner.NotifyDialogueAwake();
    }

    public void StartScript()
    {
        if (Headers is StorySequenceHeaders sequence)
        {
            dependants.Select(x => (x as SceneObject)?.GetComponentInChildren<ITimelineSequenceView>() ?? x as ITimelineSequenceView)
                .FirstOrDefault(x => x.Live() is not null)?.PlayFromResource(sequence);
            return;
        }
        if (Headers is not StoryEventScriptHeaders { Project: { } program } script)
            throw new InvalidOperationException($"{this} has no story to start: give it headers with a program first.");
        if (DialogueRunner.Dialogue.IsActive)
            throw new InvalidOperationException("We cannot start a script while the current one is still active");
        var place = FindPlace() is { } kept && program.Holds(kept) ? kept : null;
        LineView?.CoverAsync(place is not null, place is null ? CoverSeconds : 0).Forget();
        LoadProject(program);
        OnScriptStarted();
        if (place is not null)
            DialogueRunner.CatchUpTo(place);
        DialogueRunner.StartDialogue(script.StartNode);
    }

    public void LoadProject(StoryProgram program, string? startNode = null)
    {
        DialogueRunner.SetProject(program);
        DialogueRunner.StartNode = startNode ?? StoryProgram.StartNode;
    }

    /// <summary>Plays on in another program, on the same screen.</summary>
    public async Task LoadProjectByAddressAsync(string address, string? startNode = null)
    {
        var program = await Resources.Scope.LoadAssetAssetAsync<StoryProgram>(address)
            ?? throw new StoryScriptException($"The story '{address}' can't be loaded; the log tells why.");
        // The screen may be gone by now.
        if (Disposed)
            return;
        if (Headers is StoryEventScriptHeaders script)
        {
            (script.Project, script.Address) = (program, address);
            script.ApplyHeadersFromScriptProject(program);
        }
        OnLoadProject_AfterApplyingHeaders();
        if (Headers is not null)
        {
            Resources.InitializeVoicesLocation(Headers);
            await StoryEventService.TryPreloadLocalizationAsync(Resources, Headers);
        }
        if (!Disposed)
            LoadProject(program, startNode);
    }

    public void EnqueueScript(StoryEventHeaderBase headers) => queuedScripts.Enqueue(headers);

    public void AddBeforeScriptComplete(int priority, Func<Task> callback)
    {
        var index = beforeScriptComplete.FindIndex(x => x.Priority > priority);
        beforeScriptComplete.Insert(index < 0 ? beforeScriptComplete.Count : index, (priority, callback));
    }

    public void AddAsDependant(object dependant)
    {
        if (dependants.Contains(dependant))
            return;
        dependants.Add(dependant);
        var item = dependant as SceneObject ?? (dependant as Component)?.SceneObject;
        if (item != null)
            item!.GetOrAddComponent<DependsOnDialogueScriptPresenter>().Presenter = this;
    }

    public async Task<bool> WaitForExitAsync()
    {
        var isOver = completed || Disposed;
        OnScriptCompleted += End;
        await Wait.Until(() => isOver);
        OnScriptCompleted -= End;
        return completed;

        void End() => isOver = true;
    }

    /// <summary>Keeps the player from reading on until the same blocker is removed.</summary>
    public void BlockContinue(object blocker) => autoPlayBlockers.Add(blocker);

    public void UnBlockContinue(object blocker) => autoPlayBlockers.Remove(blocker);

    public bool IsLineContinueBlocked() => autoPlayBlockers.Count > 0;

    public void UserRequestedViewAdvancement()
    {
        if (!IsLineContinueBlocked())
            dialogueRunner.Live()?.UserRequestedViewAdvancement();
    }

    public void CompleteLineViewAnimation()
    {
        if (IsLineContinueBlocked())
            return;
        foreach (var handler in AllPlaybackViews().OfType<IDialoguePlaybackEventHandler_LineViewCompleted>())
            handler.OnLineViewCompleted();
    }

    public virtual void UserRequestedRestartExistingScript(bool skipIfCurrentNotComplete)
    {
        if (!IsLineContinueBlocked())
            RestartExistingScriptAsync(skipIfCurrentNotComplete).Forget();
    }

    public void UserRequestedSkip() => SkipAsync().Forget();

    /// <summary>Leaving doesn't mark the story as read.</summary>
    public void UserRequestedLeave() => LeaveAsync().Forget();

    public void RequestVoiceLineComplete(IDialoguePlaybackBase notifier) => dialogueRunner.Live()?.RequestVoiceLineComplete(notifier);

    public void PlaybackViewIsRequestingLineTextDone(IDialoguePlaybackBase view) => dialogueRunner.Live()?.PlaybackViewIsRequestingLineTextDone(view);

    /// <summary>Goes on at another node when the running command has ended.</summary>
    public void Jump(string nodeName) => CommandDispatcher.CommandWantsToJump = nodeName;

    public void EnableAppendLine(bool on) => DialogueRunner.EnableAppendLine(on);

    public bool StartReplayAtLine(string lineId) => dialogueRunner.Live()?.StartReplayAtLine(lineId) ?? false;

    public virtual void DialogueComplete() => dialogueRunner.Live()?.DialogueComplete();

    public virtual void ShowUIControls(bool enable) => LineView?.ShowUIControls(enable);

    public void ResetPropertiesOnComplete()
    {
        dialogueRunner.Live()?.OnResetPropertiesOnComplete();
        NameTagOverride.Value = null;
    }

    public void AddCommandHandler(IPlaybackCommandHandler handler)
    {
        Initialize();
        DialogueRunner.AddCommandHandler(handler);
    }

    public void RemoveCommandHandler(IPlaybackCommandHandler handler) => dialogueRunner.Live()?.RemoveCommandHandler(handler);

    public ReplayRecorderHandler CreateReplayRecorderHandler(
        string name, SceneObject? owner, Action<SnapshotWriterScope>? onWrite, Action<SnapshotReaderScope>? onRead) =>
        DialogueRunner.CreateReplayRecorderHandler(name, owner, onWrite, onRead);

    public void RemoveReplayRecorderHandler(ReplayRecorderHandler handler) => dialogueRunner.Live()?.ScriptPlayer?.RemoveReplayRecorderHandler(handler);

    public T CreateCommandKey<T>() where T : StoryCommandKeyBase => StoryEventService.CreateCommandKey<T>();

    public virtual bool CanConnectPlayback(IDialoguePlaybackBase playback) => !playback.IsConnected;

    public virtual void OnBeginPlaybackConnect() { }

    public virtual void OnNodeCompleted(string nodeName) { }

    /// <summary>Called when a line is shown for the first time.</summary>
    public virtual void OnLineReached() { }

    /// <summary>The reader is back where they left the story.</summary>
    public void OnCaughtUp() => LineView?.CoverAsync(false, CoverSeconds).Forget();

    /// <summary>The player wants the story to read on by itself, or no longer.</summary>
    public virtual void OnAutoAdvanceChanged(bool on) { }

    public virtual void OnDialogueComplete() => CompleteScriptAsync().Forget();

    /// <summary>Where the reader left the story that starts; none, and it begins at its beginning.</summary>
    protected virtual StoryPlace? FindPlace() => null;

    protected virtual void OnInitializeHeaders() { }
    protected virtual void OnInitializeResources() { }
    protected virtual void OnLoadProject_AfterApplyingHeaders() { }
    protected virtual void InitializeUIControls() { }
    protected virtual void OnScriptStarted() => AutoAdvanceSetup();

    /// <summary>Reads on by itself, if the player wants so.</summary>
    protected internal virtual void AutoAdvanceSetup() { }
    protected virtual Task<bool> RestartExistingScriptAsync(bool skipIfCurrentNotComplete) => Task.FromResult(false);

    /// <summary>The story is skipped: whatever it would still have reported is reported now.</summary>
    protected virtual void OnSkipSendLeftoverAttributionEvents() { }

    protected override void OnDestroyed() => Dispose();

    public void Log(string message, bool forceLog = false) => Log(LogTag, message, forceLog);

    public void LogError(string message) => LogError(LogTag, message);

    public void LogWarning(string message) => LogWarning(LogTag, message);

    public void Log(string tag, string message, bool forceLog = false)
    {
        if (forceLog || Headers is { Logging: true })
            logger.Log(tag, message);
    }

    public void LogError(string tag, string message)
    {
        if (Headers is { Logging: true })
            logger.LogError(tag, message);
    }

    public void LogWarning(string tag, string message)
    {
        if (Headers is { Logging: true })
            logger.LogWarning(tag, message);
    }

    public void LogException(Exception e) => logger.LogException(e);

    private bool IsRecordingWanted => Headers is StoryEventScriptHeaders { EnableRecording: true };

    private void ApplyRecording()
    {
        var player = DialogueRunner.ScriptPlayer;
        player.Enabled = IsRecordingWanted;
        player.Logging = player.DebugLogShowStreamPosition = Headers is { Logging: true };
    }
}

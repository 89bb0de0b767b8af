/*
 * Builds a story from a StoryEventBuilder and runs it. OnBuildAsync gets the resources, creates
 * screen and stage, connects their playbacks, loads through LoadAsync and only then starts the
 * script. While the story plays, OnLineReached records the place under the name in kept, and the
 * next build reads it back into start, which the base class gets from FindPlace. Player input is
 * blocked under one key during the preparation.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays the chapters of the game, each on a screen and a stage of its own.</summary>
public class NLStoryEventPresenter : DialogueScriptPresenterBase
{
    /// <summary>In the save: lines go on by themselves.</summary>
    public const string AutoAdvanceKey = "StoryEvent.AutoAdvance";

    private const string PreloadingBlock = "StoryEventPreloading";
    private const string PlainTextBox = "Dialogue/PlainTextBox";
    /// <summary>
    /// Handed to the prompt's state; the loop in LoadAsync doesn't count by itself but stops when
    /// that state is done.
    /// </summary>
    private const int MostAttempts = 3;

    /// <summary>
    /// The constant's own name is the header key, so renaming it changes which header is read.
    /// </summary>
    private const string OnComplete = nameof(OnComplete);
    private const int NamesPriority = -100;

    private PlayerProfile player = null!;
    private PlayerSave playerSave = null!;
    private AccountVariables variables = null!;
    private ShowPopupCommandLoader showPopupCommandLoader = null!;
    private IAttributionEvents attributionEvents = null!;

    /// <summary>The story whose place is kept.</summary>
    private string? kept;

    /// <summary>Where the first story begins, if not at its beginning.</summary>
    private StoryPlace? start;

    public InputService InputService { get; private set; } = null!;

    [Inject]
    public void Construct(
        PlayerProfile player, PlayerSave save, AccountVariables variables,
        ShowPopupCommandLoader showPopupCommandLoader, InputService inputService, IAttributionEvents attributionEvents)
    {
        (this.player, this.playerSave, this.variables, InputService) = (player, save, variables, inputService);
        (this.showPopupCommandLoader, this.attributionEvents) = (showPopupCommandLoader, attributionEvents);
    }

    /// <summary>
    /// The order matters: the builder is applied to the resources before screen and stage are made
    /// from them, and commands need the connected playbacks before the script starts.
    /// </summary>
    public override async Task OnBuildAsync(object storyEventBuilder)
    {
        InputService.SetBlock(PreloadingBlock);
        try
        {
            var builder = (StoryEventBuilder)storyEventBuilder;
            var service = (StoryEventService)StoryEventService;
            loadingErrorPromptType = builder.LoadingErrorPrompt;
            var resources = await service.CreateOrGetPreloadedResourcesAsync(Headers!);
            builder.Apply(resources);
            AcquireResources(resources);
            // Both are awaited before Connect, which searches the open popups for playbacks.
            await Task.WhenAll(service.CreatePopupFromHeader(this), service.CreateSceneFromResource(this));
            Host.Part<MemoryTrimmer>().MakeRoom();
            OnBeginPlaybackConnect();
            Connect(builder);
            OnPlaybacksConnected();
            // LoadAsync takes the input block off on its way out, so the script starts with input
            // free. The finally below covers a failure before that point.
            if (await LoadAsync())
            {
                service.CollectAttributionEvents(resources, Headers!);
                kept = builder.KeepsPlace ? builder.StoryEventName : null;
                // A place given by the builder wins over the saved one, and the saved one is
                // looked up only for a story that keeps its place.
                start = builder.Place ?? (kept is null ? null : playerSave.FindStoryPlace(kept));
                if (builder.ForgetsPlaceAtEnd)
                    AddBeforeScriptComplete(int.MaxValue, ForgetPlaceAsync);
                StartScript();
                // Cleared once the script has started, so FindPlace gives null to a story that
                // follows in this presenter, and it begins at its beginning.
                start = null;
            }
            else if (!IsDestroyed)
                SceneObject.Destroy();
        }
        finally
        {
            InputService.RemoveBlock(PreloadingBlock);
        }
    }

    /// <summary>Adds the story's sound, which is part of no screen.</summary>
    public override void OnBeginPlaybackConnect() => AddPlaybackComponent<AudioPlaybackController>();

    /// <summary>A screen that took part in an earlier story takes part in this one, too.</summary>
    public override bool CanConnectPlayback(IDialoguePlaybackBase playback) => true;

    public override void OnAutoAdvanceChanged(bool on)
    {
        // A save without the entry counts as true, the same default AutoAdvanceSetup uses, so
        // switching on in a new save writes nothing.
        if (playerSave.Data is not { } save || on == save.GetCustomBool(AutoAdvanceKey, true))
            return;
        save.SetCustomBool(AutoAdvanceKey, on);
        playerSave.WriteAsync().Forget();
    }

    /// <summary>At the first line there is no place to come back to.</summary>
    public override void OnLineReached()
    {
        // Not awaited, so reading ahead doesn't hold up the line.
        if (DialogueRunner.Dialogue is { Program: { } program, Node: var node, NextStep: var step })
            ((StoryEventService)StoryEventService).ReadAheadAsync(Resources, program, node, step).Forget();
        // The address is compared because another story may have taken over the headers; its place
        // must not be stored under the first one's name.
        if (kept is { } story && story == Headers?.Address && DialogueRunner.Place is { Lines: > 1 } place)
            playerSave.KeepStoryPlace(story, place);
    }

    private Task ForgetPlaceAsync()
    {
        playerSave.ForgetStoryPlace(kept!);
        return Task.CompletedTask;
    }

    protected override StoryPlace? FindPlace() => start;

    /// <summary>As the player left it.</summary>
    protected override void AutoAdvanceSetup() =>
        GetPlaybackView<DialogueScriptPlaybackLineView>()?.SetAutoAdvance(playerSave.Data?.GetCustomBool(AutoAdvanceKey, true) ?? true, notifyPresenter: false);

    protected override void OnInitializeCommands()
    {
        base.OnInitializeCommands();
        AddCommandHandler(new OverlayTransitionPlaybackCommandHandler(CreateCommandKey<OverlayTransitionCommandKey>()));
        AddCommandHandler(new ShowPopupPlaybackCommandHandler(CreateCommandKey<ShowPopupCommandKey>(), PopupFactory, showPopupCommandLoader));
        AddCommandHandler(new ShowNameInputPopupPlaybackCommandHandler(CreateCommandKey<ShowNameInputPopupCommandKey>(), player, variables));
        AddCommandHandler(new AttributionCommandHandler(CreateCommandKey<AttributionCommandKey>(), attributionEvents));
        ShowNameInputPopupPlaybackCommandHandler.UseName(this, player);
    }

    protected override void OnInitializeHeaders()
    {
        base.OnInitializeHeaders();
        // A story can ask for the names at its end through its header alone, without a command in
        // the script.
        if (Headers!.GetStringValue(OnComplete) == ShowNameInputPopupCommandKey.COMMAND_NAME)
            AddBeforeScriptComplete(NamesPriority, () => ShowNameInputPopupPlaybackCommandHandler.AskAsync(this, player, variables));
    }

    protected override void OnSkipSendLeftoverAttributionEvents() => AttributionCommandHandler.SendAll(Resources, attributionEvents);

    /// <summary>
    /// Gathers playbacks from the builder's lists first, then from the current popup and the popup
    /// that owns the builder's view model. The check for a line view has to come last, as any of
    /// these may have brought one.
    /// </summary>
    private void Connect(StoryEventBuilder builder)
    {
        foreach (var playback in builder.Playbacks)
            ConnectPlayback(playback);
        foreach (var view in builder.Views)
            ConnectPlaybacks(view);
        foreach (var item in builder.SceneObjects)
            ConnectPlaybacks(item);
        if (builder.ConnectsToCurrentView && PopupFactory.GetCurrentPopup() is { } current)
            ConnectPlaybacks(current);
        // Compared by reference, so an equal but different view model doesn't match.
        if (builder.ViewModel is { } model && PopupFactory.FindTopPopup<IVisualCanvasBase>(x => ReferenceEquals(x.ViewModelHandle, model)) is { } owner)
            ConnectPlaybacks(owner);
        if (Headers is not StorySequenceHeaders && GetPlaybackView<IDialogueLineView>() is null)
            AddPlainTextBox();
    }

    /// <summary>No story is without words, whatever became of its screen. A comic brings its own.</summary>
    private void AddPlainTextBox()
    {
        var box = Instantiator.Builder(Host.Part<TemplateLibrary>().Get(PlainTextBox)).Instantiate()!;
        AddAsDependant(box);
        // Connected like any other screen, which is how its line view gets found.
        ConnectPlaybacks(box);
    }

    /// <summary>False when it failed, and the player wants to leave.</summary>
    private async Task<bool> LoadAsync()
    {
        var state = new LoadingErrorPromptState(LoadingErrorAction.None, 0, MostAttempts);
        do
        {
            // Taken off between the attempts: the player answers a question then.
            if (!InputService.HasBlock(PreloadingBlock))
                InputService.SetBlock(PreloadingBlock);
            try
            {
                await LoadResourcesAsync(new() { SkipWhenDisabled = true, ShowLoadingIndicator = true });
            }
            finally
            {
                InputService.RemoveBlock(PreloadingBlock);
            }
            // The presenter may have been disposed during the load, and then no question may be
            // shown.
            if (Disposed)
                return false;
            // A failure shows up in HasLoadException. The prompt gets the previous state and
            // returns the next, which carries the attempts from round to round.
            if (Resources.HasLoadException)
                state = await ShowLoadingErrorPromptIfResourcesFailed(state);
        }
        while (!Disposed && Resources.HasLoadException && !state.IsDone);
        // Resources may still have failed here. Unless the player chose Close, the result is true
        // and the story starts with what has loaded.
        return !Disposed && !(Resources.HasLoadException && state.Action == LoadingErrorAction.Close);
    }
}

/*
 * Runs a tutorial chapter as a dialogue script on top of the game's own screens. Building creates
 * the chapter's resources, popup and scene, connects the playbacks of the screen it starts from,
 * and only then starts the script. While the script runs, command handlers act on injected
 * services, navigation connects the playbacks of each newly opened screen, and network answers are
 * passed to listeners by class name. The name of the last connected screen is remembered to tell
 * whether the player has left, and a skip flag outlasts the run for whoever started the chapter.
 */
using System.Collections;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Plays a tutorial over the real screens of the game. Its script opens screens, waits for them and points at their buttons.
/// </summary>
public sealed class NLTutorialPresenter : DialogueScriptPresenterBase
{
    /// <summary>
    /// Keyed by the class name of the answer. A value becomes null once its last callback is
    /// removed, so callers must invoke it with a null check.
    /// </summary>
    private readonly Dictionary<string, Action<GameRequest, GameResponse>?> networkResponseListeners = [];
    private PopupNavigation navigation = null!;
    private PlayerProfile player = null!;
    private AccountVariables variables = null!;
    private HouseMembership house = null!;
    private NetworkService networkService = null!;
    private ShowPopupCommandLoader showPopupCommandLoader = null!;
    private IAttributionEvents attributionEvents = null!;
    private TutorialRelogin relogin = null!;

    /// <summary>The last screen to which the chapter has led.</summary>
    private string? place;

    /// <summary>Called for each button that the player is to press, with an offset for the pointer.</summary>
    public Action<Button, int, int>? OnButtonHighlighted { get; set; }
    public Action? OnButtonHighlightedEnded { get; set; }

    /// <summary>The player didn't want the rest of the chapter.</summary>
    public bool IsSkipped { get; private set; }

    /// <summary>The player has gone home or to the campus from where the chapter is.</summary>
    public bool IsLeft =>
        place is not null && PopupFactory.GetCurrentPopup()?.PopupCreationSettings?.Name is ("Home" or "Campus") and var here && here != place;

    /// <summary>
    /// Must run before the command handlers are created, because OnInitializeCommands passes these
    /// fields on as they are at that moment.
    /// </summary>
    [Inject]
    public void Construct(
        PopupNavigation navigation, PlayerProfile player, AccountVariables variables, HouseMembership house, NetworkService networkService,
        ShowPopupCommandLoader showPopupCommandLoader, IAttributionEvents attributionEvents, TutorialRelogin relogin)
    {
        (this.navigation, this.player, this.variables, this.house, this.networkService) = (navigation, player, variables, house, networkService);
        (this.showPopupCommandLoader, this.attributionEvents, this.relogin) = (showPopupCommandLoader, attributionEvents, relogin);
    }

    public override async Task OnBuildAsync(object storyEventBuilder)
    {
        var service = (StoryEventService)StoryEventService;
        AcquireResources(await service.CreateResourcesAsync(Headers!));
        await Task.WhenAll(service.CreatePopupFromHeader(this), service.CreateSceneFromResource(this));
        AddPlaybackComponent<AudioPlaybackController>().UseActiveScope = true;
        // Looks for the open screen that shows this very view model, compared by reference.
        // Without a builder or a model nothing is connected, and IsLeft stays false until a
        // navigation names a screen.
        if ((storyEventBuilder as StoryEventBuilder)?.ViewModel is { } model)
            ConnectTutorialOnlyPlaybacks(PopupFactory.FindTopPopup<IVisualCanvasBase>(x => ReferenceEquals(x.ViewModelHandle, model)));
        OnPlaybacksConnected();
        try
        {
            await LoadResourcesAsync(new() { SkipWhenDisabled = true, ShowLoadingIndicator = true });
        }
        catch (Exception e)
        {
            // A failed load is only logged: the script still starts, with whatever has been
            // loaded.
            Engine.Log.Exception(e, "Failed to load resources");
        }
        // The presenter may have been disposed of during the waits above, and a script must not
        // start on it then.
        if (Disposed)
            return;
        service.CollectAttributionEvents(Resources, Headers!);
        StartScript();
        // The player may have skipped the chapter while it was loaded.
        if (IsSkipped)
            UserRequestedSkip();
    }

    /// <summary>
    /// May be called while the chapter is still loading. The flag is set first, so that
    /// OnBuildAsync can repeat the request after StartScript; FirstVisits also reads it after the
    /// exit, to save the chapter's step itself.
    /// </summary>
    public void Skip()
    {
        IsSkipped = true;
        UserRequestedSkip();
    }

    public Routine Navigate(string route) => StartRoutine(NavigateRoutine(route));

    /// <summary>Connects the screen's playbacks that are made for tutorials.</summary>
    public void ConnectTutorialOnlyPlaybacks(IVisualBase? view)
    {
        Initialize();
        // A null view, or one without a name, keeps the former place, so a navigation that yields
        // no screen doesn't make IsLeft forget where the chapter was.
        place = view?.PopupCreationSettings?.Name ?? place;
        foreach (var playback in view.Live()?.SceneObject.GetComponentsInChildren<IDialogueTutorialPlaybackBase>().ToArray() ?? [])
            ConnectPlayback(playback);
    }

    /// <summary>Finds an active object by its name or path: first in the navigation bar, then on the top screen, then anywhere else.</summary>
    public SceneObject? FindObject(string path)
    {
        var parts = path.Split('/');
        // The loop variable hides the field of the same name; searching doesn't change where the
        // chapter is.
        foreach (var place in (SceneObject?[])[PopupFactory.GetVisualNavigationBar()?.SceneObject, PopupFactory.GetCurrentPopup().Live()?.SceneObject,
            .. Host.Scenes.All.SelectMany(static x => x.Roots)])
        {
            if (place.Live()?.GetComponentsInChildren<Transform>().FirstOrDefault(x => x.SceneObject.ActiveInHierarchy && IsCalled(x, parts)) is { } found)
                return found.SceneObject;
        }
        return null;

        // Compares from the last part upwards through direct parents. For "Footer/Buy", an object
        // "Buy" whose parent is "Footer" matches, wherever "Footer" itself lies; "Footer/Row/Buy"
        // doesn't. Running out of parents gives a null name, which equals no part.
        static bool IsCalled(Transform? at, string[] parts)
        {
            for (var i = parts.Length - 1; i >= 0; i--, at = at.Parent)
            {
                if (at?.Name != parts[i])
                    return false;
            }
            return true;
        }
    }

    /// <param name="response">The name of the answer's class, such as "SummonResponse".</param>
    public void AddNetworkResponseListener(string response, Action<GameRequest, GameResponse> callback) =>
        networkResponseListeners[response] = networkResponseListeners.GetValueOrDefault(response) + callback;

    /// <summary>
    /// Needs the same delegate that was added. Removing the last one leaves a null entry, and
    /// removing an unknown one does no harm.
    /// </summary>
    public void RemoveNetworkReponseListener(string response, Action<GameRequest, GameResponse> callback) =>
        networkResponseListeners[response] = networkResponseListeners.GetValueOrDefault(response) - callback;

    /// <summary>An error message is open.</summary>
    public bool IsErrorPopup() => PopupFactory.FindTopPopup<GenericOneButtonPopupView>() is not null;

    protected override void OnInitializeHeaders()
    {
        base.OnInitializeHeaders();
        // Set after the base call, so that this value stands whatever the base has chosen.
        Headers!.AudioScope = DialogueHeaderAudioScopeOptions.None;
    }

    protected override void OnInitializeCommands()
    {
        base.OnInitializeCommands();
        AddCommandHandler(new TutorialNavigateCommandHandler(CreateCommandKey<TutorialNavigateCommandKey>(), this));
        AddCommandHandler(new OverlayTransitionPlaybackCommandHandler(CreateCommandKey<OverlayTransitionCommandKey>()));
        AddCommandHandler(new ShowPopupPlaybackCommandHandler(CreateCommandKey<ShowPopupCommandKey>(), PopupFactory, showPopupCommandLoader));
        AddCommandHandler(new TextPlaybackCommandHandler(CreateCommandKey<TextCommandKey>()));
        AddCommandHandler(new TutorialSaveCommandHandler(CreateCommandKey<SaveCommandKey>(), variables));
        AddCommandHandler(new PlaybackCommandHandlerAction(CreateCommandKey<TutorialReloginCommandKey>(), HandleReloginCommand));
        AddCommandHandler(new AttributionCommandHandler(CreateCommandKey<AttributionCommandKey>(), attributionEvents));
        AddCommandHandler(new GuildTutorialCommandHandler(CreateCommandKey<GuildTutorialCommandKey>(), house));
        AddCommandHandler(new ShowNameInputPopupPlaybackCommandHandler(CreateCommandKey<ShowNameInputPopupCommandKey>(), player, variables));
        ShowNameInputPopupPlaybackCommandHandler.UseName(this, player);
    }

    protected override void OnSkipSendLeftoverAttributionEvents() => AttributionCommandHandler.SendAll(Resources, attributionEvents);

    protected override void OnStarted() => networkService.OnNetworkResponse += Hear;

    /// <summary>
    /// Undoes the subscription of OnStarted; otherwise the network service would keep this
    /// presenter reachable and go on calling it. Unsubscribing is harmless if the script never
    /// started.
    /// </summary>
    protected override void OnDestroyed()
    {
        networkService.OnNetworkResponse -= Hear;
        base.OnDestroyed();
    }

    /// <summary>
    /// The relogin runs on by itself. Success is set at once and says nothing about how the relogin
    /// ends.
    /// </summary>
    private void HandleReloginCommand(IRunDialogueCommandContext context)
    {
        relogin.RunAsync().Forget();
        context.Success = true;
    }

    private void Hear(GameRequest request, GameResponse? response)
    {
        // Looks up the exact runtime class, so a listener for a base class's name isn't called for
        // derived answers. A callback may remove itself while it runs, since delegates are
        // immutable; the change counts from the next answer.
        if (response is not null)
            networkResponseListeners.GetValueOrDefault(response.GetType().Name)?.Invoke(request, response);
    }

    private IEnumerator NavigateRoutine(string route)
    {
        var opening = navigation.NavigateAsync(route);
        // The screen has to be open before its playbacks can be found, so the result is read only
        // after this wait.
        yield return opening;
        ConnectTutorialOnlyPlaybacks(opening.Result);
    }
}

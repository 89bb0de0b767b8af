/*
 * Ties the stack, navigation bar, columns and sorting together, and turns messages and engine
 * events into popup work. The constructor builds these helpers around one shared PopupStack;
 * OnBeforeInitialize then builds the lookups and subscribes, and Dispose unsubscribes. A message
 * names a popup by key, which is looked up, checked and passed to one of two opening methods,
 * depending on the view type.
 */
using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Opens and closes what is on the screen: a stack of screens and popups, and the pinned popups above it. Every popup has a container scope and an
/// entry that gives everything back. An opening that fails is rolled back: the player stays on the former screen and is told.
/// </summary>
[GameService]
public sealed partial class PopupFactory : IPopupFactory, IGameEntryBeforeInitialization, IDisposable
{
    private const string Tag = nameof(PopupFactory);

    private readonly IInputService inputService;
    private readonly IAssetCatalogService assetCatalogService;
    private readonly ILogger logger;
    private readonly IMessenger messenger;
    private readonly PopupViewsConfigurationAsset settings;
    private readonly CameraManager cameraManager;
    private readonly InjectableInstantiator rootInstantiator;
    private readonly ILifetimeScope scope;
    private readonly Host host = Host.Current;
    private readonly PopupStack stack;
    private IVisualCanvasView? parentPopup;
    private IVisualBase? currentlyInPopupShowTransition;
    private bool isDisposed;

    public PopupFactory(
        IInputService inputService, IAssetCatalogService assetCatalogService, ILogger logger, IMessenger messenger, PopupViewsConfigurationAsset settings,
        CameraManager cameraManager, InjectableInstantiator rootInstantiator, ILifetimeScope scope)
    {
        (this.inputService, this.assetCatalogService, this.logger, this.messenger) = (inputService, assetCatalogService, logger, messenger);
        (this.settings, this.cameraManager, this.rootInstantiator, this.scope) = (settings, cameraManager, rootInstantiator, scope);
        // The order counts: the bar and the columns take the stack, and the sorting takes all
        // three, so each must exist before it is passed on.
        stack = new(host);
        navigationBar = new(this, stack);
        columns = new(stack, host);
        sorting = new(stack, columns, navigationBar, host);
        columns.Closed += HandleColumnsClosed;
        sorting.Sorted += NotifyStackChanged;
    }

    public event Action? OnStackChanged;
    public event Action? OnTransitionStarted;
    public event Action? OnTransitionCompleted;

    public PopupViewsConfigurationAsset Settings => settings;
    public InjectableInstantiator InjectableInstantiator => rootInstantiator;

    /// <summary>Top first.</summary>
    public IReadOnlyCollection<PopupStackEntry> AllEntriesOnStack => stack.Entries;
    /// <summary>
    /// The live list, not a copy, lowest first: a caller that adds or removes a pinned popup while
    /// enumerating it gets an exception.
    /// </summary>
    public IReadOnlyList<PopupStackEntry> AllPinnedPopups => stack.Pinned;

    /// <summary>
    /// A restart counts only until its clean-up ends, whether that succeeds or throws.
    /// </summary>
    private bool IsClosed => Restarting || isDisposed;

    public void OnBeforeInitialize()
    {
        BuildLookups();
        messenger.Register<PopupFactory, IChangeToPopupMessage>(this, static (self, message) => self.HandleChangeToPopupMessages(message));
        // Removing a handler that isn't attached does nothing, so this pair leaves one
        // subscription even if the handler was there before.
        host.Scenes.Unloaded -= HandleSceneUnloaded;
        host.Scenes.Unloaded += HandleSceneUnloaded;
        host.Part<GameScreen>().Resized -= ArrangeColumnsAnew;
        host.Part<GameScreen>().Resized += ArrangeColumnsAnew;
        FollowKeys();
        InitializeTooltipTemplate().Forget();
    }

    public void Dispose()
    {
        // Set first, so that IsClosed is already true for whatever runs during the steps below.
        isDisposed = true;
        LeaveKeys();
        host.Scenes.Unloaded -= HandleSceneUnloaded;
        host.Part<GameScreen>().Resized -= ArrangeColumnsAnew;
        messenger.UnregisterAll(this);
    }

    private void HandleChangeToPopupMessages(IChangeToPopupMessage message)
    {
        if (!TryGetPopupSettingByAddressOrType(message.PopupKey, out PopupAssetReferenceSetting? setting) || setting.ViewType is not { } type)
        {
            logger.Log(Tag, "Message not provided with valid popup key");
            return;
        }
        if (!CanPopup(type))
            return;
        // A type that fits both interfaces takes the first path, the only one that passes
        // InitBeforeTransition on. A type that fits neither opens nothing, without a log entry.
        if (typeof(IVisualCanvasView).IsAssignableFrom(type))
            ChangeToPopupByAddressAsync(message.PopupKey, null, message.InitBeforeTransition, message.UserObjects).Forget();
        else if (typeof(IVisualComponentCanvasView).IsAssignableFrom(type))
            ShowPopupOnTopByAddressAsync(message.PopupKey, message.UserObjects).Forget();
    }
}

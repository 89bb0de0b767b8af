using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of specials, and the page of the selected one.</summary>
public sealed partial class SpecialViewModel(SpecialsService specialsService, INLInventoryProvider inventory, ILogger logger)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    private const float ScrollStart = 0.015f;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(WaitsBefore), nameof(WaitsBehind))] private List<SpecialsDetailsViewModelBase> specials = [];

    /// <summary>The first and last button in view.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(WaitsBefore), nameof(WaitsBehind))] private (int First, int End) seen = (0, int.MaxValue);

    [ObservableProperty] private Task<List<SpecialsDetailsViewModelBase>>? specialsAsync;
    [ObservableProperty] private int selectedIndex;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanScroll))] private bool atScrollStart = true;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanScroll))] private bool atScrollEnd = true;

    /// <summary>Whether nothing is offered at present.</summary>
    [ObservableProperty] private bool isEmpty;

    /// <summary>Raised when another special was selected.</summary>
    public event Action? PageOpened;

    /// <summary>Raised when the last free spin of a page was used, and its button has disappeared.</summary>
    public event Action? FreeSpinLeft;

    private RectTransform? shopContainer;
    private SceneObject? activeShop;
    private string? activeShopName;
    private string? activeTemplate;
    private ISpecialDetailsController? controller;
    private readonly LatestTask opening = new();

    public bool CanScroll => !AtScrollStart || !AtScrollEnd;

    /// <summary>Whether something can be collected further up or left in the row.</summary>
    public bool WaitsBefore => Specials.Take(Seen.First).Any(static x => x.HasNotification);
    public bool WaitsBehind => Specials.Skip(Seen.End).Any(static x => x.HasNotification);
    public long StonesAmount => inventory.GetAmount(InventoryKeys.TotalStones);

    /// <summary>The thing for which the player was sent here.</summary>
    public string? Sought { get; set; }

    public void Initialize(RectTransform container)
    {
        shopContainer = container;
        viewMessenger.Register(this);
        FollowServiceAsync().Forget();
    }

    /// <summary>Opens a special; the first one if no name is given or the special has ended.</summary>
    public void OpenShop(string? name) => OpenShopAsync(name).Forget();

    /// <summary>Opens a special's page. Null only cancels the one that is being opened.</summary>
    [RelayCommand]
    public void OpenShop(SpecialsDetailsViewModelBase? special)
    {
        opening.Cancel();
        if (special is not null && !Leaving.IsCancellationRequested)
            OpenPageAsync(special, opening.Begin(Leaving)).Forget();
    }

    /// <summary>
    /// Reads the list again. Pages call this when they have changed it or its red dots. A special that has ended keeps its page until the player leaves
    /// it, except that a new week replaces the old one.
    /// </summary>
    public void RefreshSpecialsList()
    {
        ReadList();
        UpdateSelectedIndex();
        if (!Specials.Exists(x => x.Name == activeShopName) && Specials.Find(x => x.Template == activeTemplate) is { } successor)
            OpenShop(successor);
    }

    public void LeaveFreeSpin() => FreeSpinLeft?.Invoke();

    public void UpdateSelectedIndex()
    {
        if (Specials.FindIndex(x => x.Name == activeShopName) is >= 0 and var index)
            SelectedIndex = index;
    }

    /// <param name="position">The position along the row of buttons, from 0 to 1.</param>
    public void Scrolled(float position) => (AtScrollStart, AtScrollEnd) = (position <= ScrollStart, position >= 1);

    public override void OnReturned()
    {
        base.OnReturned();
        controller?.OnReturn();
    }

    public void Receive(OwnedChangedMessage message) => OnPropertyChanged(nameof(StonesAmount));

    public override void OnExited()
    {
        base.OnExited();
        specialsService.CleanupNotificationBubblesCheck();
    }

    public override void OnViewModelDestroyed()
    {
        specialsService.OnSpecialsUpdated -= RefreshSpecialsList;
        OpenShop((SpecialsDetailsViewModelBase?)null);
        base.OnViewModelDestroyed();
    }

    private void ReadList()
    {
        Specials = specialsService.Specials;
        IsEmpty = Specials.Count == 0;
    }

    private async Task FollowServiceAsync()
    {
        await (SpecialsAsync ??= specialsService.SpecialsAsync());
        if (!Leaving.IsCancellationRequested)
            specialsService.OnSpecialsUpdated += RefreshSpecialsList;
    }

    private async Task OpenShopAsync(string? name)
    {
        await (SpecialsAsync ??= specialsService.SpecialsAsync());
        // The first list may be out of date by now.
        ReadList();
        var wanted = Specials.Find(x => x.Name == name);
        if (wanted is null && (string.IsNullOrEmpty(name) || activeShop is null))
            wanted = Specials.FirstOrDefault();
        if (wanted is not null)
            OpenShop(wanted);
    }

    /// <summary>Loads the page and then replaces the old one in one go, so that an earlier call can't change a later page.</summary>
    private async Task OpenPageAsync(SpecialsDetailsViewModelBase special, CancellationToken token)
    {
        var template = await LoadAssetAssetAsync<SceneObject>(special.Template);
        if (template == null || token.IsCancellationRequested || special.Name == activeShopName)
            return;

        var (outgoing, outgoingPage) = (activeShop, controller);
        if (InstantiatorBuild(template).SetParent(shopContainer).Instantiate() is not { } incoming)
            return;
        var page = incoming.GetComponent<ISpecialDetailsController>();
        try
        {
            page?.InitializeSpecialDetailViewModel(special, this);
        }
        catch (Exception e)
        {
            logger.LogException(e);
            incoming.Destroy();
            return;
        }
        (activeShop, activeShopName, activeTemplate, controller) = (incoming, special.Name, special.Template, page);
        UpdateSelectedIndex();
        PageOpened?.Invoke();

        await Animations.FadeThroughTransition(page?.RootCanvas, page?.View, outgoingPage?.RootCanvas, outgoingPage?.View, token: token);
        if (outgoing != null)
            outgoing.Destroy();
        if (incoming == null)
            return;
        // An interrupted transition leaves the page half faded in.
        if (page?.RootCanvas is { } canvas)
            canvas.Alpha = 1;
        if (page?.View is { } view)
            view.LocalScale = System.Numerics.Vector3.One;
        page?.OnShown();
    }
}

using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;
using IModelMultiContainerProvider = Brindle.Battle.IModelMultiContainerProvider;
using Monster = Brindle.Battle.Monster;

namespace Nightlore;

public interface IVisualHud
{
    Canvas AttachedCanvas { get; }
}

public interface IPlayerHeader
{
    bool Enabled { get; set; }
}

/// <summary>Shows or hides the header for a while. The screen's own setting stays.</summary>
public sealed class HeaderVisibilityMessage(bool show)
{
    public bool Show { get; } = show;
}

/// <summary>The player header: picture, name, rank, power, stamina and stones.</summary>
public sealed class PlayerHeaderReceiver
    : ObservableComponent, IRecipient<HeaderVisibilityMessage>, IRecipient<PlayerChangedMessage>,
        IRecipient<TotalPowerChangedMessage>, IRecipient<OwnedChangedMessage>,
        IPlayerHeader
{
    private const string DefaultAvatar = "Assets/UI/Textures/HomeScreen/avatar.png";
    private const string ProfileRoute = "Profile";
    private const string StaminaRoute = "RefillStamina";
    private const float SafeAreaShare = 1.5f;

    [Authored] private CanvasGroup? m_CanvasGroup;
    [Authored] private RectTransform Content = null!;
    [Authored] private SafeAreaView? SafeArea;
    [Authored] private float HeaderHeight = 300;
    [Authored] private LocalizeTextEvent? TotalPowerTextEvent;
    [Authored] private LocalizeTextEvent? PlayerRankTextEvent;
    [Authored] private Image? PlayerExpFill;
    [Authored] private Image? Avatar;
    [Authored] private Label? PlayerNameText;

    /// <summary>Shown in place of the name while there is none.</summary>
    [Authored] private SceneObject? Nameless;
    [Authored] private Button? ProfileButton;

    private Animator? headerAnimator;
    private IShellPlayer player = null!;
    private IInventoryProvider inventory = null!;
    private PopupFactory popupFactory = null!;
    private IAssetCatalogService assetCatalogService = null!;
    private IMessenger messenger = null!;
    private ILogger logger = null!;
    private IModelMultiContainerProvider? models;
    private string? currentAvatarAddress;
    private AssetHandle<Sprite> currentAvatar;
    private Monster? icon;
    private long stamina;

    public bool HasAvatar => !string.IsNullOrEmpty(player.Icon);
    public string AvatarAddress => HasAvatar ? $"Thumbnails/{player.Icon}.png" : DefaultAvatar;
    public long StonesAmount => inventory.GetAmount(InventoryKeys.TotalStones);
    public long Stamina { get => stamina; private set => SetProperty(ref stamina, value); }
    public long MostStamina => Constants.MAX_STAMINA;
    public Monster? Icon { get => icon; private set => SetProperty(ref icon, value); }

    [Inject]
    public void Construct(
        IShellPlayer shellPlayer, IInventoryProvider inventoryProvider, PopupFactory factory, IMessenger hub, IAssetCatalogService assets,
        IEnumerable<IModelMultiContainerProvider> modelProviders, ILogger log)
    {
        (player, inventory, popupFactory, messenger, assetCatalogService, logger) = (shellPlayer, inventoryProvider, factory, hub, assets, log);
        models = modelProviders.LastOrDefault();
    }

    public void Receive(HeaderVisibilityMessage message)
    {
        if (IsRunning)
            ShowSafe(message.Show);
    }

    public void Receive(PlayerChangedMessage message)
    {
        if (IsRunning)
            UpdatePlayerDetails();
    }

    public void Receive(TotalPowerChangedMessage message) => UpdateTotalPowerDetails();

    public void Receive(OwnedChangedMessage message) => UpdateStones();

    [Wired]
    public void ShowPlayerProfile() => popupFactory.ShowPopupOnTopByAddressAsync(ProfileRoute).Forget();

    [Wired]
    public void ShowStamina() => popupFactory.ShowPopupOnTopByAddressAsync(StaminaRoute).Forget();

    /// <summary>Asks for a first name. A player with a name changes it in the profile, which shows the price.</summary>
    [Wired]
    public void ShowNameInput() => popupFactory.ShowPopupOnTopByAddressAsync(string.IsNullOrEmpty(player.CustomName) ? "NameInput" : ProfileRoute).Forget();

    public void UpdatePlayerDetails()
    {
        PlayerRankTextEvent.Live()?.SetArg("variable", player.Rank);
        if (PlayerExpFill != null)
            PlayerExpFill.FillAmount = player.ExpFill;
        if (PlayerNameText != null)
            PlayerNameText.Text = player.CustomName ?? "";
        if (Nameless != null)
            Nameless.SetActive(string.IsNullOrEmpty(player.CustomName));
        Icon = HasAvatar ? models?.Get<Monster>(player.Icon) : null;
        UpdateStones();
        UpdateTotalPowerDetails();
        UpdateAvatar();
    }

    public void UpdateStones() => OnPropertyChanged(nameof(StonesAmount));

    public void UpdateTotalPowerDetails() => TotalPowerTextEvent.Live()?.SetArg("variable", player.TotalPower);

    [Wired]
    public void UpdateAvatar() => UpdateAvatarAsync().Forget();

    protected override void OnAwake()
    {
        messenger.RegisterAll(this);
        headerAnimator = Content.GetComponent<Animator>();
        AdjustHeaderHeightWithSafeArea();
        // The portrait is a button only where the game has a profile screen.
        if (ProfileButton != null)
            ProfileButton.Enabled = popupFactory.TryGetPopupSettingByRoute(ProfileRoute, out _);
    }

    protected override void OnEnabled()
    {
        ShowSafe(true);
        UpdatePlayerDetails();
    }

    protected override void OnUpdate() => Stamina = player.Stamina;

    protected override void OnDisabled() => ShowSafe(false);

    protected override void OnBindingDestroyed()
    {
        messenger.UnregisterAll(this);
        assetCatalogService.Release(currentAvatar);
        currentAvatar = default;
    }

    private void ShowSafe(bool show)
    {
        AdjustHeaderHeightWithSafeArea();
        headerAnimator.Live()?.SetBool("Show", show);
        if (m_CanvasGroup != null)
            m_CanvasGroup.BlocksRaycasts = show;
    }

    private void AdjustHeaderHeightWithSafeArea()
    {
        if (SafeArea is { IsDestroyed: false, Top: true } area)
            Content.SetSizeWithCurrentAnchors(1, area.GetTopMargin() * SafeAreaShare + HeaderHeight);
    }

    /// <summary>After two quick changes the later picture is shown, whichever loads first.</summary>
    private async Task UpdateAvatarAsync()
    {
        var address = AvatarAddress;
        if (address == currentAvatarAddress || Avatar == null)
            return;
        var former = currentAvatar;
        (currentAvatarAddress, currentAvatar) = (address, default);
        var handle = HasAvatar ? assetCatalogService.LoadAsset<Sprite>(address) : default;
        currentAvatar = handle;
        var sprite = handle.IsValid ? await handle.WaitAsync() : null;
        if (currentAvatarAddress == address && Avatar != null)
        {
            Avatar.Sprite = sprite;
            Avatar.Enabled = HasAvatar && sprite is not null;
            if (handle.Failure is { } failure)
                logger.LogError(nameof(PlayerHeaderReceiver), failure.Message);
        }
        // The old picture is shown until the new one has come.
        assetCatalogService.Release(former);
    }
}

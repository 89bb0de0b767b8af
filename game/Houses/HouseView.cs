using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A member who sits by the fire.</summary>
public sealed record HouseGuest(string? Character, string? Uid);

/// <summary>The player's house with its cats, fish tank and noticeboard. Without a house, a search for one.</summary>
public sealed partial class HouseViewModel(
    IPopupFactory popups, PlayerProfile player, HomeChoice homeChoice, HouseMembership house, HouseService houses, ChatService chat, RaidService raids, RaidDoor raidDoor, IncidentalService incidentals,
    IModelContainerProviderEnumerable<Monster> characters, NLNotificationBubbleService redDots)
    : VisualViewModelBase
{
    private const int GuestsShown = 3;

    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(Name), nameof(GuildXp), nameof(LevelProgress), nameof(GuildMaxMembers), nameof(GuildLevel),
        nameof(NoticeLine), nameof(HasNotice), nameof(CanWriteNotice), nameof(CrestAddress))]
    private GuildIncidental? myGuild;

    /// <summary>The head of the house.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasLeader))] private UserDataIncidental? guildLeader;

    [ObservableProperty] private bool canOverthrow;
    [ObservableProperty] private List<GuildFishClient>? fishes;
    [ObservableProperty] private List<GuildCatClient>? cats;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasGuests))] private List<HouseGuest> guests = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(VisitorLineKey))] private int visitorLine = 1;

    /// <summary>Whether raids are open and the player has wins left today.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RaidTextKey))] private bool canRaid;

    private bool isRaidTime;

    public string RaidTextKey => CanRaid ? "RaidNow" : raids.RaidOpenOnShard(player.Shard) ? "RaidText" : "RaidSleeps";
    public bool IsInGuild => house.Guild is not null;
    public string MyHouse => house.Guild?.Gid ?? "";
    public string Name => MyGuild?.Name ?? "";
    public string CrestAddress => MyGuild?.IconAddress ?? "";
    public long GuildXp => house.Xp;
    public float LevelProgress => house.LevelProgress;
    public int GuildLevel => house.Level;
    public int GuildMaxMembers => house.MostMembers;

    public bool HasNotice => !string.IsNullOrEmpty(MyGuild?.Message);
    public bool CanWriteNotice => house.Role?.CanUpdateSettings(minTotalPower: false, autoAccept: false, intro: false, message: true) == true;
    public bool HasGuests => Guests.Count > 0;
    public bool HasLeader => GuildLeader is not null;
    public string ButtonRaidImageAddress => ButtonOf("Raid");
    public string ButtonGuildWarImageAddress => ButtonOf("GuildWar");
    public string ButtonFishingImageAddress => ButtonOf("Fishing");

    /// <summary>The notice on one line.</summary>
    public string NoticeLine => NeighbourNotices.Read(MyGuild?.Message).ReplaceLineEndings(" ");
    public string VisitorLineKey => $"HouseVisitorLine{VisitorLine}";
    public bool CanFish => house.CanFish;

    /// <summary>Raised when cats or fish have changed.</summary>
    public event Action? SceneChanged;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register<HouseViewModel, KnocksChangedMessage>(this, static (x, _) => x.GuildList = x.GuildList is { } list ? [.. list] : null);
        viewMessenger.Register<HouseViewModel, CanIGoHere_NavigateRequestMessage>(this, static (x, request) =>
        {
            if (request is { HasReceivedResponse: false, DesiredNavigateTo: "HouseFishing" })
                request.Reply(x.MayFish());
        });
        viewMessenger.ProvideUserObjects(this, static (x, route) => route == "HouseFishing" ? [x.Fishes, x.Cats] : null);
    }

    public async Task InitializeAsync()
    {
        MyGuild = house.Guild;
        incidentals.RegisterPostListener(ReceiveGuildData, Leaving);
        await FetchSceneAsync();
        await FetchLeaderDataAsync();
        await LookForRaidAsync();
        await FetchGuestsAsync();
        await LogInAsync();
        await CheckOverthrowAsync();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        if (house.Guild is null)
            return;
        MyGuild = house.Guild;
        OnPropertyChanged(nameof(CanFish));
        SceneChanged?.Invoke();
        LookForRaidAsync().Forget();
        FetchGuestsAsync().Forget();
    }

    [RelayCommand]
    private async Task ShowGuest(int place) => await NavigateUserProfile.NavigateAsync(Guests[place].Uid, player, popups);

    [RelayCommand]
    private async Task ShowLeader() => await NavigateUserProfile.NavigateAsync(GuildLeader?.Uid, player, popups);

    [RelayCommand]
    private async Task ShowPage() => await popups.ShowPopupOnTopAsync<HouseDetailsView>();

    [RelayCommand]
    private async Task ShowRankings() => await popups.ShowPopupOnTopAsync<HouseRankingsView>();

    [RelayCommand]
    private async Task ShowChat() => await popups.ShowPopupOnTopByAddressAsync("Chat", ChatRoomType.Guild);

    [RelayCommand]
    private async Task ShowBulletin() => await popups.ShowPopupOnTopAsync<HouseBulletinView>();

    [RelayCommand]
    private async Task ShowReward() => await popups.ShowPopupOnTopAsync<HouseRewardView>(Fishes, Cats);

    [RelayCommand]
    private async Task ShowRaid()
    {
        if (raids.RaidOpenOnShard(player.Shard))
            await popups.ShowPopupOnTopByAddressAsync("Raid");
        else
            raidDoor.Explain();
    }

    /// <summary>Where no houses of other servers take part, the way leads straight to the server's own war.</summary>
    [RelayCommand]
    private async Task ShowWar()
    {
        if (player.Cluster is null)
            await popups.ShowPopupOnTopByAddressAsync("War", new WarArgs(null));
        else
            await popups.ShowPopupOnTopByAddressAsync("WarEntry");
    }

    [RelayCommand]
    private async Task ShowFishing() => await popups.ShowPopupOnTopAsync<HouseFishingView>(Fishes, Cats);

    [RelayCommand]
    private async Task ShowFishTank() => await popups.ShowPopupOnTopAsync<HouseFishTankView>(Fishes, Cats);

    [RelayCommand]
    private async Task ShowCatDex() => await popups.ShowPopupOnTopAsync<HouseCatIndexView>();

    [RelayCommand]
    private async Task ShowCatGift() => await popups.ShowPopupOnTopAsync<HouseCatGiftView>();

    [RelayCommand]
    private async Task Overthrow()
    {
        if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("GuildOverthrow", "HouseTakeOver"))
            return;
        if (await houses.CommandAsync(new() { GuildOverthrow = true }) is null)
        {
            // The head may have come back meanwhile.
            await CheckOverthrowAsync();
            return;
        }
        CanOverthrow = false;
        await popups.ShowWarningPopupOnTopForKeyAsync("GuildOverthrown");
    }

    public bool IsBountyOpen(string cat) => !house.CatBounties.ContainsKey(cat);

    /// <returns>Whether the bounty was paid.</returns>
    public async Task<bool> ClaimCatBountyAsync(GuildCatClient cat)
    {
        if (await houses.CommandAsync(new() { SpotCat = cat.Name }) is not { } reply)
            return false;
        await RewardsLootView.ShowAsync(popups, reply.PayoutGiven);
        return true;
    }

    public async Task FetchSceneAsync()
    {
        // Renews the red dots, which home does otherwise: players also come here without passing through it.
        redDots.SyncBubblesAsync(ResponseHandling.None);
        using var cleared = new ClearedDots(viewMessenger);
        if (await houses.AskQuietlyAsync(new() { GuildFishAndCatsCheck = true, GiftsList = true, GuildGiftDetails = true, GuildApplicationList = true }) is not { } reply)
            return;
        ShowDot(NotificationFlags.CatGifts, reply.GuildGifts is { Count: > 0 });
        ShowDot(NotificationFlags.HouseGift, reply.GuildGiftClaimEnabled);
        ShowDot(NotificationFlags.GuildApplicants, reply.Applications is { Count: > 0 });
        (Fishes, Cats) = (houses.Known(reply.Fish), houses.Known(reply.Cats));
        SceneChanged?.Invoke();

        void ShowDot(string flag, bool isWaiting) => viewMessenger.ShowDot(flag, isWaiting && !cleared.Contains(flag));
    }

    /// <summary>Looks again when raids open or close while this screen is open.</summary>
    public void FollowRaidTime()
    {
        if (raids.RaidOpenOnShard(player.Shard) != isRaidTime)
            LookForRaidAsync().Forget();
    }

    private async Task LookForRaidAsync()
    {
        isRaidTime = raids.RaidOpenOnShard(player.Shard);
        CanRaid = isRaidTime && await raids.AskAsync(new() { GetRaids = true }, ResponseHandling.None) is { RaidTiming: > 0 } && raids.WinsLeft > 0;
        OnPropertyChanged(nameof(RaidTextKey));
    }

    /// <summary>Shows the members who were here last, each character only once.</summary>
    private async Task FetchGuestsAsync()
    {
        if (MyGuild?.Members is not { } members || await houses.FindPeopleAsync([.. members.Keys.Where(x => x != player.Uid)]) is not { } others)
            return;
        var latest = others.OrderByDescending(static x => x.LastLogin).DistinctBy(static x => x.Icon).Take(GuestsShown);
        // A newcomer's card has no character, but a figure of its own.
        Guests = [.. latest.Select(x => new HouseGuest(characters.AllModels().FirstOrDefault(y => y.Name == x.Icon)?.CharacterName ?? x.Icon, x.Uid))];
        VisitorLine = Host.Current.Random.Next(1, HouseService.VisitorLines + 1);
    }

    private async Task FetchLeaderDataAsync()
    {
        if (MyGuild?.Members?.FirstOrDefault(static x => x.Value.Role == GuildRole.GrandMaster).Key is { } head && head != GuildLeader?.Uid && await houses.FindPeopleAsync([head]) is { } found)
            GuildLeader = found.FirstOrDefault();
    }

    /// <summary>Address of a button's picture, which shows the character at home.</summary>
    private string ButtonOf(string way) => homeChoice.MenuCharacter is null ? "" : $"BTNSD{homeChoice.FavoriteMobNameShort}{way}";

    private async Task LogInAsync()
    {
        if (await houses.LogInAsync())
            await popups.ShowPopupOnTopAsync<HouseLoginView>();
    }

    private async Task CheckOverthrowAsync()
    {
        if (await houses.AskQuietlyAsync(new() { GuildOverthrowCheck = true }) is { } reply)
            CanOverthrow = house.Role is { } role and not GuildRole.GrandMaster && role <= reply.OverthrowRole;
    }

    /// <summary>Whoever is invited to a raid needs no house, and finds the room again here.</summary>
    public async Task ReturnToRaidAsync()
    {
        if (await raids.AskAsync(new() { GetRaids = true }, ResponseHandling.None) is { RaidState: not null } && !Leaving.IsCancellationRequested)
            await popups.ShowPopupOnTopByAddressAsync("Raid");
    }

    /// <summary>Only members of a house may fish; other players see a message.</summary>
    public bool MayFish()
    {
        if (!IsInGuild)
            popups.ShowWarningPopupOnTopForKeyAsync("PleaseJoinGuildToFish", "PleaseJoinGuildToFishConfirm").Forget();
        return IsInGuild;
    }

    private void ReceiveGuildData(GameResponse response)
    {
        if (response is GuildCommandResponse { FishCaught: { } fish })
            Fishes = [.. Fishes ?? [], .. houses.Known([new GuildFishClient { Name = fish, CatchUTX = houses.Now }])];
        if (house.Guild is not { } guild || guild == MyGuild)
            return;
        MyGuild = guild;
        FetchLeaderDataAsync().Forget();
    }
}

public sealed class HouseView : UICanvasView<HouseViewModel>
{
    private const string Fishing = "HouseFishing";
    private const string Raid = nameof(Raid);
    private const float SecondsBetweenLooks = 30;

    /// <summary>Screens in which the fire isn't heard. It goes on below all others.</summary>
    private static readonly HashSet<string> placesAway = ["HouseDetails", Raid, "WarEntry", "War", Fishing];

    [Authored] private SceneObject inGuildParent = null!;
    [Authored] private SceneObject noGuildParent = null!;
    [Authored] private List<HouseCatSlot> rareCatSlots = [];
    [Authored] private List<HouseCatSlot> commonCatSlots = [];
    [Authored] private HouseFishTank fishTank = null!;
    [Authored] private TextField nameInput = null!;
    [Authored] private TextField searchInput = null!;
    [Authored] private AudioClip? aquariumSound;
    [Inject] private ILogger logger = null!;
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private IPopupFactory popups = null!;
    private AudioUnit? crackle;
    private float sinceLook;
    private Task welcome = Task.CompletedTask;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>Id of the house shown; empty for the search, null before the screen is initialized.</summary>
    public string? Home { get; private set; }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        Home = ViewModel.MyHouse;
        inGuildParent.SetActive(ViewModel.IsInGuild);
        noGuildParent.SetActive(!ViewModel.IsInGuild);
        if (!ViewModel.IsInGuild)
        {
            ViewModel.GuildAutoSearch().Forget();
            return;
        }
        ViewModel.SceneChanged += ShowScene;
        welcome = ViewModel.InitializeAsync();
        welcome.Forget();
    }

    protected override void OnViewEnter(object?[]? userObjects)
    {
        // The sound belongs to this screen's scope and ends with it.
        if (ViewModel.IsInGuild && aquariumSound is not null)
            crackle = audioManager.PlayAudioUnit(aquariumSound, AudioChannelType.SFX, new() { LoopForever = true, fadePause = AudioManagerConstants.FadeDefaultTime }, GetComponent<AudioManagerScopeHandler>()!.CreateOrGetScope());
        GoOn(userObjects);
    }

    /// <summary>Called when a link leads here while the house is already open.</summary>
    protected override void OnViewReload(object?[]? userObjects) => GoOn(userObjects);

    private void GoOn(object?[]? userObjects)
    {
        // Whoever is sent here for a thing brings more than the wish.
        var wish = userObjects?.OfType<string>().FirstOrDefault();
        if (ViewModel.IsInGuild && wish is Fishing or Raid)
            GoOnAsync(wish == Fishing ? ViewModel.ShowFishingCommand : ViewModel.ShowRaidCommand).Forget();
        else if (wish == Fishing)
            ViewModel.MayFish();
        else if (wish == Raid)
            ViewModel.ReturnToRaidAsync().Forget();
    }

    /// <summary>Waits for the daily greeting before it opens fishing or the raid.</summary>
    private async Task GoOnAsync(IAsyncRelayCommand way)
    {
        await welcome;
        await Wait.Until(() => ReferenceEquals(popups.GetCurrentPopup(), this), DestroyToken);
        way.Execute(null);
    }

    /// <summary>Asks for fish, cats and dots again while the screen is open.</summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        sinceLook += Host.Time.Delta;
        var isOnTop = ReferenceEquals(popups.GetCurrentPopup(), this);
        crackle?.SetPause(popups.FindTopEntry(static x => placesAway.Contains(x.Settings.Name)) is not null);
        if (sinceLook < SecondsBetweenLooks || !ViewModel.IsInGuild || !isOnTop)
            return;
        sinceLook = 0;
        ViewModel.FetchSceneAsync().Forget();
        ViewModel.FollowRaidTime();
    }

    [Wired]
    public async Task DoGuildSearch() => await ViewModel.SearchAsync(searchInput.Text);

    [Wired]
    public void SetName(string typed) => ViewModel.HasName = !string.IsNullOrWhiteSpace(typed);

    [Wired]
    public async Task DoCreateHouse() => await ViewModel.CreateHouseAsync(nameInput.Text);

    private void ShowScene()
    {
        fishTank.UpdateFish(ViewModel.Fishes, ViewModel.Cats);
        var places = rareCatSlots.Concat(commonCatSlots).ToHashSet();
        foreach (var cat in ViewModel.Cats ?? [])
        {
            var slots = cat.Cat!.Rarity >= HouseCat.RARE_CAT_RARITY ? rareCatSlots : commonCatSlots;
            if (cat.Slot < 0 || cat.Slot >= slots.Count)
            {
                logger.LogWarning(nameof(HouseView), $"{cat.Name} has no place {cat.Slot} to sit.");
                continue;
            }
            places.Remove(slots[cat.Slot]);
            slots[cat.Slot].UpdateToCat(cat, ViewModel.ClaimCatBountyAsync, ViewModel.IsBountyOpen(cat.Name!));
        }
        foreach (var empty in places)
            empty.UpdateToCat(null, null, bountyAvailable: false);
    }
}

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's house with its cats, fish tank and noticeboard. Without a house, a search for one.</summary>
public sealed partial class HouseViewModel(
    IPopupFactory popups, PlayerProfile player, HomeChoice homeChoice, HouseMembership house, HouseService houses, ChatService chat,
    RaidService raids, RaidDoor raidDoor, IncidentalService incidentals,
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
        if (await houses.AskQuietlyAsync(new()
        {
            GuildFishAndCatsCheck = true, GiftsList = true, GuildGiftDetails = true,
            GuildApplicationList = true
        }) is not { } reply)
        {
            return;
        }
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
        if (MyGuild?.Members?.FirstOrDefault(static x => x.Value.Role == GuildRole.GrandMaster).Key is { } head && head != GuildLeader?.Uid
            && await houses.FindPeopleAsync([head]) is { } found)
        {
            GuildLeader = found.FirstOrDefault();
        }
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

using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How the server decided a fight. Without a replay there was no fight.</summary>
/// <param name="Progress">From one tier to another, where there are tiers.</param>
public sealed record ArenaFight(GameResponse? Answer, ReplayDesc? Replay, PackagePayout? Reward, ClusterArenaProgressViewModel? Progress = null);

/// <summary>The ladder of the player's world: opponents to challenge, the player's own score and tries, and the next nightly prize.</summary>
public partial class ArenaViewModel(
    INetworkService networkService, IPopupFactory popupFactory, PlayerProfile player,
    HouseMembership house, Refills refills, ChibiService chibiService, AnswerOrder answerOrder)
    : VisualViewModelBase, IRecipient<RefillableCurrencyResetMessage>, IRecipient<ArenaChangedMessage>
{
    private const string ExchangeShopRoute = "ArenaExchangeShop";

    /// <summary>True when a fight has changed the server's data, so that it must be fetched again.</summary>
    private bool dataDirty;

    private bool isChallenging;

    /// <summary>The next handout as the server has named it.</summary>
    private long handout;

    /// <summary>The player's place; before the first fight, the one to begin from. 0 until it is known.</summary>
    [ObservableProperty] private int rank;

    /// <summary>True when the player must fight first to get the night's prizes.</summary>
    [ObservableProperty] private bool needsFirstFight;

    /// <summary>When the next rewards are handed out, and what they would be for the player's place now.</summary>
    [ObservableProperty] private long nextHandout;
    [ObservableProperty] private long fStones;
    [ObservableProperty] private int prizeMoney;
    [ObservableProperty] private int emptyBottles;

    [ObservableProperty] private List<UserLeaderboardEntryDetails> opponents = [];
    [ObservableProperty] private Task<List<UserLeaderboardEntryDetails>>? opponentsRequestAsync;
    [ObservableProperty] private UserLeaderboardEntryDetails user = null!;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(CanBattle), nameof(IsResting))]
    private RefillableCurrencyProgress? arenaCurrency;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(CanBattle), nameof(IsResting))]
    private bool cooldownActive;

    /// <summary>Whole seconds until the next challenge.</summary>
    [ObservableProperty] private int countDown;
    [ObservableProperty] private bool canRefresh = true;

    public PlayerProfile Player { get; } = player;
    public HouseMembership House { get; } = house;
    public Monster? FavoriteMob { get; } = player.FavoriteMob;

    /// <summary>Some of the player's strongest characters, who stand about and talk.</summary>
    public List<string> Chibis { get; } = chibiService.GetChibiAssignmentByPower();

    protected INetworkService Network => networkService;
    protected IPopupFactory Popups => popupFactory;
    protected virtual RefillableCurrency Currency => RefillableCurrency.Arena;

    /// <summary>The shop that takes what is won here.</summary>
    protected virtual string ExchangeShop => ExchangeShopRoute;

    /// <summary>The next challenge is a few seconds away. Without one left, only the new ones count.</summary>
    public bool IsResting => ArenaCurrency is { Amount: > 0 } && CooldownActive;

    public virtual bool CanBattle => ArenaCurrency is { Amount: > 0 } && !CooldownActive;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        UpdateUser(0);
        viewMessenger.RegisterAll(this);
    }

    public virtual void Initialize() => ArenaCurrency = refills.Progress.GetValueOrDefault(Currency);

    public void UpdateUser(ulong score) => User = new(
        new()
        {
            Uid = Player.Uid ?? "",
            UserName = Player.CustomName,
            TotalPower = (ulong)Player.TotalPower,
            Exp = (ulong)Player.Exp,
            Score = score,
        },
        House.Guild?.Name ?? "");

    public void Refresh(ResponseHandling responseHandling) => OpponentsRequestAsync = DoRefreshRequestAndUpdateDataAsync(responseHandling);

    public void RefreshIfDirty()
    {
        if (dataDirty)
            Refresh(ResponseHandling.None);
    }

    /// <summary>The list stays while the player is choosing an opponent.</summary>
    public void RefreshAfterHandout()
    {
        dataDirty = true;
        if (popupFactory.IsCurrentPopup(this))
            Refresh(ResponseHandling.None);
    }

    /// <returns>Without an answer, the opponents who were there before. A countdown that has ended begins again,
    /// and with its end the server is asked once more.</returns>
    public async Task<List<UserLeaderboardEntryDetails>> DoRefreshRequestAndUpdateDataAsync(ResponseHandling responseHandling)
    {
        CanRefresh = false;
        try
        {
            if (await FetchAsync(responseHandling, withOpponents: true) is not { } found)
            {
                ShowTimes();
                return Opponents;
            }
            dataDirty = false;
            return Opponents = found;
        }
        finally
        {
            CanRefresh = true;
        }
    }

    /// <summary>Fetches the player's own standing, and new opponents if they are wanted. Null without an answer, or when it comes after the screen.</summary>
    protected virtual async Task<List<UserLeaderboardEntryDetails>?> FetchAsync(ResponseHandling responseHandling, bool withOpponents)
    {
        var request = new ArenaRequest { GetTargets = withOpponents, GetScore = !withOpponents };
        var response = await networkService.Do(request).ResponseHandling(responseHandling).FetchForPageAsync<ArenaResponse>();
        if (Leaving.IsCancellationRequested || response is null)
            return null;
        if (IsNewestStanding(response))
        {
            handout = response.NextHandout;
            ShowTimes();
            UpdateUser(response.MyScore);
            (Rank, NeedsFirstFight) = (response.MyRank, !response.HasFought);
            UpdateReward(response.CurrentHandoutReward);
        }
        ShowTries();
        return [.. UserLeaderboardEntryDetails.ToList(response, Instantiator).OrderBy(static x => x.Score)];
    }

    protected virtual void ShowTimes() => NextHandout = TimeService.StillToCome(handout);

    /// <summary>Whether no newer answer has told the player's standing. Whoever is challenged during a fight asks for it twice.</summary>
    protected bool IsNewestStanding(GameResponse response) => answerOrder.IsNewest(response, nameof(ArenaResponse.MyScore), $"{Currency}");

    /// <summary>
    /// Every answer that changes the tries tells them to the <see cref="Refills"/>, so theirs are the newest. A copy, so that widgets see a new value.
    /// </summary>
    protected void ShowTries()
    {
        if (refills.Progress.GetValueOrDefault(Currency) is { } progress)
            ArenaCurrency = Copy(progress);
    }

    protected virtual async Task<ArenaFight> FightAsync(string uid)
    {
        var response = await networkService.Do(new ArenaRequest { Challenge = uid }).FetchAsync<ArenaResponse>();
        return new(response, response?.Replay, response?.FightReward);
    }

    /// <summary>What a reward doesn't name stays as it was.</summary>
    public virtual void UpdateReward(PackagePayout? payout)
    {
        if (payout?.Currency?.TryGetValue(Constants.FSTONES, out var stones) == true)
            FStones = stones;
        if (payout?.Tickets?.TryGetValue("PrizeMoney", out var money) == true)
            PrizeMoney = money;
        if (payout?.Tickets?.TryGetValue("EmptyBottle", out var bottles) == true)
            EmptyBottles = bottles;
    }

    [RelayCommand]
    public void DoChallenge(UserLeaderboardEntryDetails? opponent)
    {
        if (opponent is not null)
            DoChallengeAsync(opponent.Uid).Forget();
    }

    /// <summary>The server fights; the screen plays its fight back. Ends with the time that must pass until the next challenge.</summary>
    public virtual async Task DoChallengeAsync(string uid)
    {
        if (!CanBattle || isChallenging)
            return;
        isChallenging = true;
        var cooldown = Task.CompletedTask;
        try
        {
            using var held = viewMessenger.HoldBack(NotificationOverlayType.ServerNotification);
            PlayVoice(ChibiVoiceTiming.BattleStart);
            var fight = await FightAsync(uid);
            CooldownActive = true;
            cooldown = DoCooldownAsync();
            if (fight.Answer is not { IsErroredOrMaintenance: false })
            {
                // The server offers other opponents by now, perhaps because the player has fought on another device.
                if (fight.Answer?.ExpectedErrorKey == APIExceptionConstants.NOT_FOUND)
                    Refresh(ResponseHandling.None);
                return;
            }

            dataDirty = true;
            IsNewestStanding(fight.Answer);
            ShowTries();
            var over = fight.Replay is { } replay
                ? await OpenBattleAsync(replay, fight)
                : popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/ArenaOpponentNoPlatoon", waitForClose: true);
            Refresh(ResponseHandling.None);
            await over;
            if (fight.Reward is { } reward)
                await RewardsLootView.ShowAsync(popupFactory, reward);
        }
        finally
        {
            isChallenging = false;
        }
        await cooldown;
    }

    public async Task DoCooldownAsync()
    {
        var (elapsed, time) = (0f, Host.Current.Time);
        CountDown = Constants.ARENA_COOLDOWN_SECONDS;
        for (; elapsed < Constants.ARENA_COOLDOWN_SECONDS; CountDown = (int)Math.Max(0, Constants.ARENA_COOLDOWN_SECONDS - elapsed))
        {
            await Wait.NextFrame();
            elapsed += time.Delta;
        }
        CooldownActive = false;
    }

    /// <summary>Any reset may have refilled the arena, too.</summary>
    public virtual void Receive(RefillableCurrencyResetMessage message) => ShowTries();

    /// <summary>Somebody has challenged the player. The opponents stay, so that the player can go on choosing.</summary>
    public void Receive(ArenaChangedMessage message) => FetchAsync(ResponseHandling.None, withOpponents: false).Forget();

    public virtual void ShowReplays() => popupFactory.ShowPopupOnTopAsync<ArenaReplaysView>().Forget();

    public async Task ShowAddChallengesAsync()
    {
        if (ArenaCurrency is null || await OpenAddChallengesAsync(ArenaCurrency) is not { } view)
            return;
        await view.WaitForExitAsync();
        ShowTries();
    }

    protected virtual async Task<IVisualCanvasBase?> OpenAddChallengesAsync(RefillableCurrencyProgress currency) =>
        await popupFactory.ShowPopupOnTopAsync<ArenaAddChallengesView>(currency);

    public void ShowExchangeShop() => viewMessenger.Send(new NavigateMessage(ExchangeShopRoute, [ExchangeShop]));

    /// <summary>Shops are a feature of their own.</summary>
    public bool HasExchangeShop => popupFactory.TryGetPopupSettingByRoute(ExchangeShopRoute, out _);

    public virtual void ShowRankings() => popupFactory.ShowPopupOnTopAsync<ArenaRankingsView>().Forget();

    public void PlayEntryVoice() => PlayVoice(ChibiVoiceTiming.ArenaEnter);

    /// <summary>Returns a power for players whose power the server doesn't send. The same seed always gives the same value.</summary>
    public static ulong RandomizeTotalPower(int seed, int min, int max) => UntoldPower.Of(seed, min, max);

    private async Task<Task> OpenBattleAsync(ReplayDesc replay, ArenaFight fight)
    {
        if (await FightScreens.ShowAsync(popupFactory, replay, fight.Progress) is not { } battle)
            return Task.CompletedTask;
        await battle.WaitForIntroAsync();
        return battle.WaitForExitAsync();
    }

    private void PlayVoice(ChibiVoiceTiming timing)
    {
        if (Chibis.Count > 0)
            chibiService.PlayRandomVoiceForTimingAsync(Chibis[Host.Current.Random.Next(Chibis.Count)], timing, this, stopExistingVoices: true).Forget();
    }

    private static RefillableCurrencyProgress Copy(RefillableCurrencyProgress x) => new()
    {
        Amount = x.Amount,
        TimeUntilReset = x.TimeUntilReset,
        TimeUntilNextRegen = x.TimeUntilNextRegen,
        SecondsPerRegen = x.SecondsPerRegen,
        FreeStoneRefills = x.FreeStoneRefills,
        ProgressPerStoneRefill = x.ProgressPerStoneRefill,
    };
}

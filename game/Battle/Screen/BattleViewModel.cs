/*
 * Runs one battle screen from start to result. The first user object decides the kind of fight: a
 * local one is built from battle data, while a replay or server config brings its own lineups and
 * seed; both paths meet in CreateAndStartBattle. During the fight the view reports packets, news
 * and speed here. FinishBattle then waits for the screen to be on top, claims a local victory,
 * shows the result and either restarts or closes. The sleep blocker and the hidden views below are
 * taken once and given back once, whichever way the screen ends.
 */
using Autofac;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Owns the engine while a battle is shown: builds both sides, keeps the packets for another look, and leads on when it is over.</summary>
public sealed partial class BattleViewModel(
    ILifetimeScope lifetimeScope, IPopupFactory popupFactory, PlayerProfile player, PlayerSave save, TeamService teamService,
    ClientBattleDataService localBattles, ICampusStatBonusProvider campus, INetworkService networkService, InputService inputService,
    ILocalization localization) : VisualViewModelBase
{
    private const int MostFighters = 24;
    private const float SecondsForNews = 8;

    /// <summary>
    /// At most one engine lives at a time: it is disposed before the next is resolved, and again
    /// when the view model is destroyed.
    /// </summary>
    private Battle? currentBattle;
    /// <summary>
    /// Null except between OnTransitionInComplete and OnBattleViewExited, so the views below are
    /// restored only if they were hidden.
    /// </summary>
    private List<(IVisualCanvasBase View, bool IsHidden)>? savedBelowStatus;
    private Tween? newsTold;
    /// <summary>
    /// True while this view model holds a sleep blocker. It keeps adding and removing in pairs,
    /// however often either is asked for.
    /// </summary>
    private bool keepsAwake;

    /// <summary>A victory that is watched again pays nothing more.</summary>
    private bool isClaimed;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(ReserveText))] private int team1ReinforcementsCount;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ReserveText))] private int team2ReinforcementsCount;

    /// <summary>Shown for a while in place of the numbers of waiting fighters.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasReserveNews))]
    private string? reserveNews;

    [ObservableProperty] private int team1Spirit;
    [ObservableProperty] private int team2Spirit;

    /// <summary>Who waits for the player's choice.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsPicking), nameof(ActiveFighterMonster))]
    private BattleMonsterInstance? activeFighter;

    /// <summary>The key of the hint that is shown while the player chooses.</summary>
    [ObservableProperty] private string pickHint = "UI/BattleChooseAbility";

    /// <summary>True when the hint explains why an ability can't be used now.</summary>
    [ObservableProperty] private bool isPickRefused;
    [ObservableProperty] private bool isPaused;
    [ObservableProperty] private bool isAuto;

    /// <summary>The fights of others, and recorded ones, are only watched.</summary>
    [ObservableProperty] private bool canPick;
    [ObservableProperty] private bool canRewind;

    /// <summary>How many wait on either side. In a fight between others, none of them is the player's.</summary>
    public string ReserveText => localization.GetLocalizedString(IsBetweenOthers ? "UI/BattleWaitingOfOthers" : "UI/BattleWaiting", null,
        [Team1ReinforcementsCount, Team2ReinforcementsCount]) ?? "";
    public bool HasReserveNews => ReserveNews is not null;
    public bool IsPicking => ActiveFighter is not null;
    public Monster? ActiveFighterMonster => ActiveFighter?.Mi?.Monster;

    /// <summary>The template of the backdrop.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(TitleKey))]
    private string? backgroundAddress;

    /// <summary>Of a fight between two players.</summary>
    [ObservableProperty] private string? ownName;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasOpponent))]
    private string? opponentName;

    public bool HasOpponent => !string.IsNullOrEmpty(OpponentName);

    /// <summary>The name of the guest who is fought, or else of the place.</summary>
    public string TitleKey => LocalBattle?.Guest is { } guest ? $"UI/{guest}Name" : $"UI/{BackgroundAddress}Name";

    /// <summary>Shown after a victory.</summary>
    public PackagePayout? RewardPackage { get; private set; }

    /// <summary>How a fight between worlds moved the player's score.</summary>
    public ClusterArenaProgressViewModel? ClusterArenaProgress { get; private set; }

    /// <summary>After a defeat, the screen that opened the fight can start another one.</summary>
    public bool CanBeWantedAnew { get; set; }
    /// <summary>
    /// Set by FinishBattle just before the screen closes, for the screen that opened the fight to
    /// read afterwards.
    /// </summary>
    public bool IsWantedAnew { get; private set; }

    public float StartingBattleSpeed => save.Data?.GameSettings?.BattleSpeed ?? 1;

    /// <summary>
    /// The first user object is a LocalBattleInfo, a ReplayDesc or a bare ServerBattleConfig.
    /// LocalBattle and Config are null for the kinds they don't fit, and much of the code below
    /// chooses its path by that.
    /// </summary>
    private object? Shown => UserObjects?.ElementAtOrDefault(0);
    private LocalBattleInfo? LocalBattle => Shown as LocalBattleInfo;
    private ServerBattleConfig? Config => Shown is ReplayDesc replay ? replay.Config : Shown as ServerBattleConfig;
    /// <summary>
    /// A local fight has no config and so never counts as one between others.
    /// </summary>
    private bool IsBetweenOthers => Config is { } config && config.P1 != player.Uid && config.P2 != player.Uid;

    /// <summary>
    /// Has to be called before the result is shown, because ShowResultAsync reads both values then.
    /// A claimed local victory replaces the package.
    /// </summary>
    public void InitializePostBattle(PackagePayout? rewardPackage, ClusterArenaProgressViewModel? clusterArenaProgress) =>
        (RewardPackage, ClusterArenaProgress) = (rewardPackage, clusterArenaProgress);

    /// <summary>The player's side stands in front, also when it was attacked.</summary>
    public bool IsOwn(BattleTeam team) => team.Id == player.Uid;

    /// <summary>
    /// Every kind of fight starts here, a restarted one too. The view is handed over before
    /// StartBattle, so that the engine has it from the first moment. Both lineups must have a list
    /// of fighters.
    /// </summary>
    public void CreateAndStartBattle(IBattleView view, BattleLineup one, BattleLineup two, int seed)
    {
        currentBattle?.Dispose();
        currentBattle = lifetimeScope.Resolve<Battle>();
        currentBattle.SetBattleView(view);
        currentBattle.StartBattle(one, two, seed);
        PreloadMonsterAssets(one.Lineup!);
        PreloadMonsterAssets(two.Lineup!);
    }

    public async Task StartBattleLocal(IBattleView view, string battleName)
    {
        var info = LocalBattle ?? throw new InvalidOperationException($"'{battleName}' is fought here only when the screen was opened with it.");
        // A fresh list for each start, so that packets of an earlier round don't mix with those of
        // this one.
        info.battleReplayStream = [];
        var data = info.battleData = localBattles.GetBattle(battleName);
        BackgroundAddress = data.Background;
        var one = await LineupForBattleDataAsync(data.TeamOneIsPlayerLineup, data.TeamOneIsAi, data.TeamOneLineupOverride);
        var two = await LineupForBattleDataAsync(data.TeamTwoIsPlayerLineup, data.TeamTwoIsAi, data.TeamTwoLineupOverride);
        // Building a lineup may wait for the network. If the player has left meanwhile, no engine
        // may be started for a screen that is going away.
        if (Leaving.IsCancellationRequested)
            return;
        // FindOwnTeam returns this list after the fight, to choose who appears on the result
        // screen. It is side one in any case.
        info.userStartingLineup = one.Lineup;
        // Only a player's lineup larger than one platoon gets this news, with the full number of
        // fighters.
        if (data.TeamOneIsPlayerLineup && one.Lineup!.Count > Constants.PLATOON_SIZE)
            TellReserveNews("UI/BattleAllTeams", one.Lineup.Count);
        // A new seed for each start, so a local fight that is tried again can go differently. A
        // replay takes its seed from the config instead.
        CreateAndStartBattle(view, one, two, Host.Current.Random.Next());
    }

    public void StartBattleReplay(IBattleView view, ReplayDesc replay) =>
        StartBattleReplay(view, replay.Config ?? throw new ArgumentException("The replay doesn't say who fought.", nameof(replay)));

    /// <summary>The same input and seed as on the server, and so the same fight.</summary>
    public void StartBattleReplay(IBattleView view, ServerBattleConfig config)
    {
        BackgroundAddress = config.BattleBackground;
        (OwnName, OpponentName) = config.P2 == player.Uid ? (config.P2Name, config.P1Name) : (config.P1Name, config.P2Name);
        // The sides stay in the order of the config, even when the player is P2 and the names
        // above were swapped. The seed belongs to this order; which side is the player's is told
        // by IsOwn.
        var (one, two) = config.CreateLineups();
        CreateAndStartBattle(view, one, two, config.Seed);
    }

    /// <summary>
    /// The player's lineup wins over an override when both are given. With neither, the side has no
    /// fighters. Only the player's lineup gets campus bonus, relationship buffs and rank.
    /// </summary>
    public async Task<BattleLineup> LineupForBattleDataAsync(bool usePlayerLineup, bool isComputer, string? lineupOverride)
    {
        var lineup = new BattleLineup([], isComputer ? BattleLineup.AI_ID : player.Uid) { AI = isComputer };
        if (usePlayerLineup)
        {
            lineup.Lineup!.AddRange(teamService.GetLineupMonsterInstances(PlatoonType.Main, MostFighters));
            lineup.CampusStatBonus = campus.GetCampusStatBonus();
            // Without an answer the characters fight without the strength of their relationships.
            lineup.StatBuffs = (await networkService.Do(NetworkCacheUtility.RelationshipsRequest).FetchGoodAsync<RelationshipsResponse>())?.Buffs;
            lineup.PlayerRank = player.Rank;
        }
        else if (!string.IsNullOrEmpty(lineupOverride))
        {
            // The stats are looked up by the very instance that was added to the lineup, so both
            // must get the same object.
            lineup.OverrideStats = [];
            foreach (var name in localBattles.GetLineup(lineupOverride).Monsters ?? [])
            {
                var data = localBattles.GetMonster(name);
                var monster = data.GenerateMonsterInstance();
                lineup.Lineup!.Add(monster);
                lineup.OverrideStats[monster] = data.GenerateStatDictionary();
            }
        }
        return lineup;
    }

    /// <summary>Loads figures and faces ahead. Screens that need them wait for them in any case.</summary>
    public void PreloadMonsterAssets(List<MonsterInstance> monsters)
    {
        // Fighters of the same model share figure and face: five fighters of two models start
        // loads for two.
        foreach (var monster in monsters.DistinctBy(static x => x.ModelType))
        {
            LoadAssetAsset<SceneObject>(ChibiService.GetBattleChibi(monster.ModelType), null);
            if (monster.Monster is { } model)
                LoadAssetAsset<Sprite>($"{model.SpriteThumbnailAddress()}[{IconShapeType.Rectangle}]", null);
        }
    }

    /// <summary>Announces a fighter who was called and waits in reserve.</summary>
    public void TellNewcomer(Monster newcomer, bool isOwn) => TellReserveNews(isOwn ? "UI/BattleCalled" : "UI/BattleCalledByThem", NameOf(newcomer));

    public void TellSubstitute(Monster substitute, Monster fallen) => TellReserveNews("UI/BattleSubstitute", NameOf(substitute), NameOf(fallen));

    private void TellReserveNews(string key, params object?[] about)
    {
        // The text is set at once and replaces news that is still shown.
        ReserveNews = localization.GetLocalizedString(key, null, about);
        // The old timer would otherwise clear the newer text. With news at 0 and 5 seconds, it
        // would vanish at 8, after only 3 seconds; with the timer cancelled it stays until 13.
        newsTold?.Cancel();
        newsTold = Tween.Delay(null, SecondsForNews, () => ReserveNews = null);
    }

    /// <summary>
    /// Keeps packets for local fights only, and only while there is a list: after a retry has
    /// dropped it, nothing is added until StartBattleLocal makes a new one.
    /// </summary>
    public void AddPacketToReplayStream(RemoteBattlePacket packet) => LocalBattle?.battleReplayStream?.Add(packet);

    public Task<SceneObject?> GetBackgroundTemplateAsync() =>
        BackgroundAddress is { Length: > 0 } address ? LoadAssetAssetAsync<SceneObject>(address) : Task.FromResult<SceneObject?>(null);

    public void UpdateBattleSpeedSetting(float speed)
    {
        // An unchanged speed causes no write, and without loaded settings there is nothing to
        // change.
        if (save.Data?.GameSettings is not { } settings || settings.BattleSpeed == speed)
            return;
        settings.BattleSpeed = speed;
        save.WriteAsync().Forget();
    }

    public void OnTransitionInComplete(IVisualCanvasBase view)
    {
        // The state is saved before the views are hidden; the other way round, restoring would
        // bring back the hidden state.
        savedBelowStatus = popupFactory.SaveBelowViewStatus(view, true);
        popupFactory.HideBelowViews(view, true);
    }

    public void OnBattleViewExited()
    {
        ReleaseSleepTimeoutBlock();
        if (savedBelowStatus is not null)
            popupFactory.RestoreBelowViewStatus(savedBelowStatus);
        // A second call then finds nothing to restore.
        savedBelowStatus = null;
    }

    /// <summary>Who only watches touches nothing for long.</summary>
    public void SetSleepTimeoutBlock()
    {
        if (!keepsAwake)
            inputService.AddSleepTimeoutBlocker();
        keepsAwake = true;
    }

    public void DoFinishBattle(IVisualBase view, string? winner, Action<object?> restart) => FinishBattle(view, winner, restart).Forget();

    /// <summary>
    /// Claims, shows the result and acts on the player's choice. A restart gets the object to fight
    /// with and keeps this screen open; every other way out closes it.
    /// </summary>
    public async Task FinishBattle(IVisualBase view, string? winner, Action<object?> restart)
    {
        // Another popup, such as a fighter's sheet, may still lie on top. The result waits until
        // it is gone, or until the battle itself has been left.
        await Wait.Until(() => view.IsExited || popupFactory.IsCurrentPopup(this));
        // Comes before the check for an exit, so that the blocker is given back on both ways.
        ReleaseSleepTimeoutBlock();
        if (view.IsExited)
            return;
        // Fights that were only watched, and local ones without a ClaimVictory, end here without a
        // result.
        if (FindOwnTeam() is not { } own)
        {
            popupFactory.CloseThisPopup(view);
            return;
        }

        // A random fighter of the player's side is shown with the result, or none if the list is
        // empty.
        var inFront = own.Count > 0 ? own[Host.Current.Random.Next(own.Count)].Monster : null;
        // The server has decided, maybe by other catalogues than this game has.
        var isWon = ((Shown as ReplayDesc)?.Winner ?? winner) == player.Uid;
        if (isWon && !isClaimed && LocalBattle is { ClaimVictory: { } claim })
        {
            // Set before the wait, so that finishing again while the claim is under way can't
            // claim twice. The package stays, and a later victory on this screen shows the same
            // one.
            isClaimed = true;
            RewardPackage = await claim();
        }
        // The order of the cases matters: a local fight is tried again right here, even when
        // CanBeWantedAnew is set.
        switch (await ShowResultAsync(isWon, inFront, isLadder: Shown is ReplayDesc { Type: not ReplayType.Event }))
        {
            case BattleNavigationOption.Retry when LocalBattle is { } fight:
                // Without the packets, the restart gets a fight that has no recording. Choosing
                // Replay leaves them in place, which is the difference between the two choices for
                // a local fight.
                fight.battleReplayStream = null;
                restart(fight);
                break;
            case BattleNavigationOption.Retry when CanBeWantedAnew:
                // Nothing is restarted here: the flag tells the opener to start another fight once
                // this screen has closed.
                IsWantedAnew = true;
                popupFactory.CloseThisPopup(view);
                break;
            // Also takes a retry that neither case above wanted. The same user object goes back
            // with its config or its packets.
            case BattleNavigationOption.Retry or BattleNavigationOption.Replay:
                restart(Shown);
                break;
            case BattleNavigationOption.Continue:
                popupFactory.CloseThisPopup(view);
                break;
        }
    }

    public Task<bool> IsSureToSkipAsync() =>
        popupFactory.ShowConfirmationPopupOnTopForKeyAsync("UI/BattleHandOver", "UI/BattleHandOver", "UI/BattleHandOverCancel", kind: QuestionKind.Mishap);

    /// <summary>Ends when the player has seen enough.</summary>
    public async Task ShowFighterAsync(BattleMonsterInstance fighter)
    {
        // If no sheet could be opened, this ends at once.
        if (await popupFactory.ShowPopupOnTopAsync<BattleCharacterStatsView>(fighter) is { } sheet)
            await sheet.WaitForExitAsync();
    }

    public async Task CloseWithError(IVisualBase view, string key)
    {
        // The battle is closed first, so that the warning opens over what remains and not over a
        // screen that is about to go.
        await popupFactory.CloseThisPopupAsync(view);
        ShowBattleErrorForKey(key);
    }

    public void ShowBattleErrorForKey(string key) => popupFactory.ShowWarningPopupOnTopForKeyAsync(key).Forget();

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        newsTold?.Cancel();
        // The screen may be destroyed without a result or a regular exit; the flag makes this do
        // nothing if the blocker was already given back.
        ReleaseSleepTimeoutBlock();
        currentBattle?.Dispose();
    }

    /// <summary>None when the player took no part: such a battle has no result screen.</summary>
    private List<MonsterInstance>? FindOwnTeam() => LocalBattle is { ClaimVictory: not null } local ? local.userStartingLineup
        : Config?.P1 == player.Uid ? Config?.P1Mobs
        : Config?.P2 == player.Uid ? Config?.P2Mobs
        : null;

    /// <summary>
    /// Waits for the player's choice. If the popup doesn't open, the answer is Continue, so that
    /// FinishBattle closes the battle instead of leaving it stuck.
    /// </summary>
    private async Task<BattleNavigationOption> ShowResultAsync(bool isWon, Monster? inFront, bool isLadder)
    {
        var guest = LocalBattle?.Guest;
        if (isWon)
        {
            return await popupFactory.ShowPopupOnTopAsync<BattleVictoryView>(inFront, RewardPackage, isLadder, ClusterArenaProgress, guest) is { } victory
                ? await victory.ViewModel.WaitForNavigationInputAsync()
                : BattleNavigationOption.Continue;
        }
        // A defeat gets no reward package. The last argument is true for a fight against a guest,
        // or when the opener can start another one.
        return await popupFactory.ShowPopupOnTopAsync<BattleDefeatView>(inFront, isLadder, ClusterArenaProgress,
            guest, guest is not null || CanBeWantedAnew) is { } defeat
            ? await defeat.ViewModel.WaitForNavigationInputAsync()
            : BattleNavigationOption.Continue;
    }

    private string? NameOf(Monster fighter) => localization.GetLocalizedString(fighter.NameKey, "Monsters");

    /// <summary>
    /// Called on finish, exit and destruction; only the first call after SetSleepTimeoutBlock
    /// removes the blocker.
    /// </summary>
    private void ReleaseSleepTimeoutBlock()
    {
        if (keepsAwake)
            inputService.RemoveSleepTimeoutBlocker();
        keepsAwake = false;
    }
}

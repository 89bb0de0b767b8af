using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the first three, who stand on their steps: a player's favourite, or a house's sign.</summary>
public sealed record RankedGuest(string Name, ulong Score, string? Character, string? Icon, Action Show)
{
    public bool IsHouse => Icon is not null;
    public bool IsPerson => !IsHouse;

    public static RankedGuest Of(UserLeaderboardEntryDetails row, PlayerDataService player, IPopupFactory popups) =>
        new(row.UserName, row.Score, FigureOf(row.FavoriteMob ?? (row.Uid == player.Uid ? player.FavoriteMob : null)), null, () => PlayerPages.ShowAsync(row.Uid, player, popups).Forget());

    /// <summary>Who has chosen nobody stands there all the same.</summary>
    private static string? FigureOf(Monster? favorite) => favorite?.CharacterName ?? favorite?.Name;
}

/// <summary>Who is first in what. Each list is asked for when it is first looked at; what can't be had is asked for again the next time.</summary>
public sealed partial class RankingsViewModel(PlayerDataService player, IPopupFactory popups, INetworkService network, INLInventoryProvider inventory) : VisualViewModelBase
{
    private const int MostPlayers = 500;
    private const int MostHouses = 20;
    private const int Steps = 3;

    /// <summary>The tabs by their names.</summary>
    private static readonly Dictionary<string, (UserLeaderboard? Players, GuildLeaderboard? Houses)> boards = new(StringComparer.OrdinalIgnoreCase)
    {
        ["TotalPower"] = (UserLeaderboard.TotalPower, null),
        [RankingsView.Tower] = (UserLeaderboard.Event, null),
        ["PlayerRank"] = (UserLeaderboard.Rank, null),
        ["HouseLevel"] = (null, GuildLeaderboard.GuildLevel),
        ["HouseFame"] = (null, GuildLeaderboard.GuildFame),
    };

    private readonly Dictionary<string, Task<LeaderboardResponse?>> answers = [];
    private readonly LocalRankings seen = new();
    private string shown = RankingsView.FirstTab;
    private bool isGone;

    [ObservableProperty] private List<UserLeaderboardEntryDetails> people = [];
    [ObservableProperty] private List<GuildLeaderboardEntryDetails> houses = [];
    [ObservableProperty] private RankedGuest? first;
    [ObservableProperty] private RankedGuest? second;
    [ObservableProperty] private RankedGuest? third;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsShowingGuildRank), nameof(IsHomeless), nameof(HasPlace))] private bool isShowingUserRank = true;

    [ObservableProperty] private string currentRank = "-";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))] private int delta;
    [ObservableProperty] private long ownScore;

    /// <summary>What is missing for the place above, which is 0 when nobody is there.</summary>
    [ObservableProperty] private long missingScore;
    [ObservableProperty] private int nextPlace;

    public bool IsShowingGuildRank => !IsShowingUserRank;

    /// <summary>Whoever lives in no house has no place among them.</summary>
    public bool IsHomeless => IsShowingGuildRank && player.Gid is not { Length: > 0 };
    public bool HasPlace => !IsHomeless;

    /// <summary>The favourite, if such are ranked; else the best of those who are.</summary>
    public Monster? RankedMob { get; } = player.FavoriteMob is { Rarity: MonsterRarity.SSR } favourite
        ? favourite
        : inventory.GetMonsters().Where(static x => x.Monster?.Rarity == MonsterRarity.SSR).MaxBy(static x => x.Xp)?.Monster;
    public bool HasRankedMob => RankedMob is not null;
    public string OwnName => IsShowingUserRank ? player.CustomName : player.Guild?.Name ?? "";
    public string GuildIcon => player.Guild is { } guild ? "GuildIcon_" + guild.GetIcon() : "";

    /// <summary>What the numbers are.</summary>
    public string CountedKey => $"UI/RankingsBy{shown}";
    public int DeltaDisplay => Math.Abs(Delta);
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;
    public bool DeltaChanged => Delta != 0;

    public async Task ShowAsync(string name)
    {
        if (!boards.TryGetValue(name, out var board))
            return;
        (shown, IsShowingUserRank) = (name, board.Players is not null);
        OnPropertyChanged(nameof(CountedKey));
        Clear();
        if (!answers.TryGetValue(name, out var asking))
            answers[name] = asking = AskAsync(board.Players, board.Houses);
        var answer = await asking;
        if (answer is null)
            answers.Remove(name);
        // Somebody may have gone on to another list meanwhile.
        if (isGone || answer is null || shown != name)
            return;
        if (board.Players is { } players)
            Show(players, answer);
        else
            Show(board.Houses!.Value, answer);
    }

    [RelayCommand]
    private void ShowGuest(int place) => (place switch { 1 => First, 2 => Second, _ => Third })?.Show();

    public void ShowCharacters()
    {
        if (RankedMob is { } character)
            CharactersRanking.Show(popups, character);
    }

    public void ShowTeams() => popups.ShowPopupOnTopAsync<PlatoonsRankingsView>().Forget();

    public void ShowYesterday() => popups.ShowPopupOnTopAsync<YesterdayFameRankingsView>().Forget();

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        isGone = true;
    }

    /// <summary>What was seen now is what the next visit compares with.</summary>
    public override void OnExited()
    {
        base.OnExited();
        if (player.LocalSaveData is not { } save || seen.User.Count + seen.Guild.Count == 0)
            return;
        save.Rankings ??= new();
        foreach (var (board, place) in seen.User)
            save.Rankings.User[board] = place;
        foreach (var (board, place) in seen.Guild)
            save.Rankings.Guild[board] = place;
        player.SaveLocalData().Forget();
    }

    private async Task<LeaderboardResponse?> AskAsync(UserLeaderboard? players, GuildLeaderboard? ofHouses)
    {
        var request = new LeaderboardRequest { UserLeaderboard = players, GuildLeaderboard = ofHouses, StoryTable = players is not (null or UserLeaderboard.Event) };
        return await network.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<LeaderboardResponse>() is { IsErroredOrMaintenance: false } answer ? answer : null;
    }

    private void Show(UserLeaderboard board, LeaderboardResponse answer)
    {
        // Levels say more than experience.
        if (board == UserLeaderboard.Rank)
            (answer.UserRows ?? []).Append(answer.MyUserRow).OfType<UserLeaderboardEntry>().ToList().ForEach(static x => x.Score = (ulong)Tables.HeroLevel((long)x.Exp));
        var rows = UserLeaderboardEntryDetails.ToList(answer, Instantiator);
        for (var i = 0; i < rows.Count; i++)
            rows[i].Place = i + 1;
        var (text, place, moved) = UserLeaderboardEntryDetailsUtility.GetCurrentRanking(rows, board, player, MostPlayers, answer.MyUserRow);
        if (text != "-")
            seen.User[board] = place;
        (CurrentRank, Delta, OwnScore) = (text, moved, (long)(answer.MyUserRow?.Score ?? 0));
        ShowNext(rows.ConvertAll(static x => x.Score), rows.FindIndex(x => x.Uid == player.Uid));
        ShowGuests([.. rows.Take(Steps).Select(x => RankedGuest.Of(x, player, popups))]);
        People = [.. rows.Skip(Steps)];
    }

    private void Show(GuildLeaderboard board, LeaderboardResponse answer)
    {
        if (board == GuildLeaderboard.GuildLevel)
            (answer.GuildRows ?? []).Append(answer.MyGuildRow).OfType<GuildLeaderboardEntry>().ToList().ForEach(static x => x.Score = (ulong)Tables.GuildLevel((long)x.Gxp));
        var rows = (answer.GuildRows ?? []).ConvertAll(static x => new GuildLeaderboardEntryDetails(x, null));
        for (var i = 0; i < rows.Count; i++)
            rows[i].Place = i + 1;
        var index = player.Gid is { Length: > 0 } gid ? rows.FindIndex(x => x.Gid == gid) : -1;
        if (player.Gid is { Length: > 0 })
        {
            var place = index >= 0 ? index + 1 : answer.MyGuildRow is { InternalRankIndex: < MostHouses } own ? own.InternalRankIndex : MostHouses;
            var before = player.LocalSaveData?.Rankings?.Guild.GetValueOrDefault(board) ?? 0;
            (CurrentRank, Delta, OwnScore) = (place == MostHouses && index < 0 ? $"{MostHouses}+" : $"{place}", before > 0 ? before - place : 0, (long)(answer.MyGuildRow?.Score ?? 0));
            seen.Guild[board] = place;
        }
        ShowNext(rows.ConvertAll(static x => x.Score), index);
        ShowGuests([.. rows.Take(Steps).Select(x => new RankedGuest(x.GuildName ?? "", x.Score, null, x.IconAddress, () => HouseVisit.Show(x.Gid, player, popups)))]);
        Houses = [.. rows.Skip(Steps)];
    }

    private void ShowGuests(RankedGuest[] guests) => (First, Second, Third) = (guests.ElementAtOrDefault(0), guests.ElementAtOrDefault(1), guests.ElementAtOrDefault(2));

    private void ShowNext(List<ulong> scores, int own) =>
        (MissingScore, NextPlace) = own > 0 ? ((long)(scores[own - 1] - scores[own]) + 1, own) : (0, 0);

    private void Clear()
    {
        (People, Houses, CurrentRank, Delta, OwnScore, MissingScore, NextPlace) = ([], [], "-", 0, 0, 0, 0);
        ShowGuests([]);
        OnPropertyChanged(nameof(OwnName));
    }
}

/// <remarks>User object: the name of the tab that is open first.</remarks>
public sealed class RankingsView : UICanvasComponentView<RankingsViewModel>
{
    public const string Tower = "TowerProgress";
    internal const string FirstTab = "TotalPower";

    [Authored] private TabGroupSelection TabsGroupSelection = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public static void Show(IPopupFactory popups, string tab) => popups.ShowPopupOnTopAsync<RankingsView>(tab).Forget();

    public static void ShowTowerProgress(IPopupFactory popups) => Show(popups, Tower);

    [Wired]
    public void DoChangeTab(Tab tab) => ViewModel.ShowAsync(tab.Name).Forget();

    [Wired]
    public void DoShowCharacters() => ViewModel.ShowCharacters();

    [Wired]
    public void DoShowTeams() => ViewModel.ShowTeams();

    [Wired]
    public void DoShowYesterday() => ViewModel.ShowYesterday();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        var wanted = GetUserObjectOrDefault<string>(userObjects, 0);
        if (TabsGroupSelection.Find(x => string.Equals(x.Name, wanted, StringComparison.OrdinalIgnoreCase)) is { isOn: false } tab)
            TabsGroupSelection.Select(tab);
        else
            ViewModel.ShowAsync(FirstTab).Forget();
    }
}

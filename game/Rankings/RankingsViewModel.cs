/*
 * Shows one ranking at a time, of players or of houses, chosen by the name of its tab. ShowAsync
 * finds the board, clears the screen, awaits a stored or new request and hands the answer to the
 * Show overload for players or for houses. Both overloads give the first rows, as many as Steps,
 * to ShowGuests and the rest to People or Houses. The field shown names the open tab, so that an
 * answer arriving late for another tab is not displayed.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The game's rankings. Each list is loaded when it is first opened; after an error, opening it again tries once more.</summary>
public sealed partial class RankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, IPopupFactory popups, INetworkService network, INLInventoryProvider inventory)
    : RankingViewModelBase(player, save, house)
{
    /// <summary>The tabs by their names, with the ranking that each shows.</summary>
    private static readonly Dictionary<string, (UserLeaderboard? Players, GuildLeaderboard? Houses)> boards = new(StringComparer.OrdinalIgnoreCase)
    {
        ["TotalPower"] = (UserLeaderboard.TotalPower, null),
        [RankingsView.Tower] = (UserLeaderboard.Event, null),
        ["PlayerRank"] = (UserLeaderboard.Rank, null),
        ["HouseLevel"] = (null, GuildLeaderboard.GuildLevel),
        ["HouseFame"] = (null, GuildLeaderboard.GuildFame),
    };

    /// <summary>
    /// Holds the tasks and not their results, so a tab that is reopened while loading awaits the
    /// same request instead of sending another.
    /// </summary>
    private readonly Dictionary<string, Task<LeaderboardResponse?>> answers = [];
    private string shown = RankingsView.FirstTab;

    [ObservableProperty] private List<UserLeaderboardEntryDetails> people = [];
    [ObservableProperty] private List<GuildLeaderboardEntryDetails> houses = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsShowingGuildRank), nameof(IsHomeless), nameof(HasPlace), nameof(IsShowingOwnHouse))]
    private bool isShowingUserRank = true;

    [ObservableProperty] private long ownScore;

    /// <summary>The open list has no rows, or didn't come.</summary>
    [ObservableProperty] private bool isEmpty;

    public bool IsShowingGuildRank => !IsShowingUserRank;

    /// <summary>Whether the ranking is about houses and the player belongs to none.</summary>
    public bool IsHomeless => IsShowingGuildRank && House.Gid is not { Length: > 0 };
    public bool HasPlace => !IsHomeless;
    public bool IsShowingOwnHouse => IsShowingGuildRank && HasPlace;

    /// <summary>The character shown for the player: the favourite if it is an SSR, otherwise the SSR with the most experience.</summary>
    public Monster? RankedMob { get; } = player.FavoriteMob is { Rarity: MonsterRarity.SSR } favourite
        ? favourite
        : inventory.GetMonsters().Where(static x => x.Monster?.Rarity == MonsterRarity.SSR).MaxBy(static x => x.Xp)?.Monster;
    public bool HasRankedMob => RankedMob is not null;
    public string OwnName => IsShowingUserRank ? Player.CustomName : House.Guild?.Name ?? "";
    public int PlayerRank => Player.Rank;
    public long TotalPower => Player.TotalPower;
    public bool HasGuild => House.Guild is not null;
    public string GuildName => House.Guild?.Name ?? "";
    public int GuildLevel => House.Level;
    public int MemberCount => House.Guild?.MemberCount ?? 0;
    public int GuildMaxMembers => House.MostMembers;
    public string GuildIcon => House.Guild is { } guild ? guild.IconAddress : "";

    /// <summary>The key of the text that names what is counted.</summary>
    public string CountedKey => $"UI/RankingsBy{shown}";

    public async Task ShowAsync(string name)
    {
        // An unknown name leaves the open list as it is.
        if (!boards.TryGetValue(name, out var board))
            return;
        (shown, IsShowingUserRank) = (name, board.Players is not null);
        // Going from TotalPower to PlayerRank leaves IsShowingUserRank true, so the new key has to
        // be announced separately.
        OnPropertyChanged(nameof(CountedKey));
        // Done before the await, so the former list's rows don't stand under the new tab while it
        // loads. It also resets IsEmpty, which is decided only after the answer.
        Clear();
        if (!answers.TryGetValue(name, out var asking))
            answers[name] = asking = AskAsync(board.Players, board.Houses);
        var answer = await asking;
        // Forgets the failed request even if another tab is open by now; otherwise its stored null
        // would be returned at each later opening.
        if (answer is null)
            answers.Remove(name);
        // The player may have opened another list meanwhile.
        if (Leaving.IsCancellationRequested || shown != name)
            return;
        // Each entry of boards has either Players or Houses, so Houses has a value whenever
        // Players is null.
        if (answer is not null && board.Players is { } players)
            Show(players, answer);
        else if (answer is not null)
            Show(board.Houses!.Value, answer);
        // Reached after a failed request too, when neither Show has run and the guests are still
        // the empty list from Clear.
        IsEmpty = First is null;
    }

    public void ShowCharacters()
    {
        if (RankedMob is { } character)
            InfoPopups.ShowRanking(character, popups);
    }

    public void ShowTeams() => popups.ShowPopupOnTopAsync<PlatoonsRankingsView>().Forget();

    public void ShowYesterday() => popups.ShowPopupOnTopAsync<YesterdayFameRankingsView>().Forget();

    private async Task<LeaderboardResponse?> AskAsync(UserLeaderboard? players, GuildLeaderboard? ofHouses)
    {
        // StoryTable comes out true for TotalPower and Rank, and false for Event and for the house
        // rankings, where players is null.
        var request = new LeaderboardRequest
        {
            UserLeaderboard = players, GuildLeaderboard = ofHouses,
            StoryTable = players is not (null or UserLeaderboard.Event)
        };
        return await network.Do(request).AskQuietly().FetchGoodAsync<LeaderboardResponse>();
    }

    /// <summary>
    /// The answer is stored and comes through here again when the tab is reopened. The level is
    /// therefore computed from Exp, which stays untouched, and not from Score, so a repeat gives
    /// the same result. It is written before the rows are made, and also to the player's own row,
    /// which may be null and is then dropped by OfType.
    /// </summary>
    private void Show(UserLeaderboard board, LeaderboardResponse answer)
    {
        // The rank is shown in levels instead of experience.
        if (board == UserLeaderboard.Rank)
            (answer.UserRows ?? []).Append(answer.MyUserRow).OfType<UserLeaderboardEntry>().ToList()
                .ForEach(static x => x.Score = (ulong)Tables.HeroLevel((long)x.Exp));
        var rows = UserLeaderboardEntryDetails.ToList(answer, Instantiator);
        // Places are given before the list is split, so they run on from the guests: if Steps is
        // 3, the first row in People has place 4.
        for (var i = 0; i < rows.Count; i++)
            rows[i].Place = i + 1;
        ShowPlace(rows, board, Constants.RANKED_PLAYERS, answer.MyUserRow);
        OwnScore = (long)(answer.MyUserRow?.Score ?? 0);
        ShowGuests([.. rows.Take(Steps).Select(x => RankedGuest.Of(x, Player, popups))]);
        People = [.. rows.Skip(Steps)];
    }

    /// <summary>
    /// Works like the overload for players, but sets neither scores nor places on the rows itself.
    /// </summary>
    private void Show(GuildLeaderboard board, LeaderboardResponse answer)
    {
        var rows = GuildLeaderboardEntryDetails.ToList(answer, board);
        ShowPlace(rows, board, Constants.RANKED_GUILDS, answer.MyGuildRow);
        OwnScore = (long)(answer.MyGuildRow?.Score ?? 0);
        ShowGuests([.. rows.Take(Steps)
            .Select(x => new RankedGuest(x.GuildName ?? "", x.Score, null, x.IconAddress, () => NavigateHouseDetails.Navigate(x.Gid, House, popups)))]);
        Houses = [.. rows.Skip(Steps)];
    }

    /// <summary>
    /// Empties both lists, since the next answer fills just one of them. OwnName depends on
    /// IsShowingUserRank but isn't among the properties which that one announces, so it is raised
    /// here.
    /// </summary>
    private void Clear()
    {
        (People, Houses, CurrentRank, Delta, OwnScore, IsEmpty) = ([], [], "-", 0, 0, false);
        ShowGuests([]);
        OnPropertyChanged(nameof(OwnName));
    }
}

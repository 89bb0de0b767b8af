/*
 * Holds the state of a search for people and runs it in two steps: ids are found on the chosen
 * shard, then details are fetched for those ids. The kind of search decides which text is used,
 * both for enabling the command and for the query. Results are published as a task, so a bound
 * view can follow the loading, and their count is set once that task ends.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds people by name or number, on one shard at a time.</summary>
public sealed partial class UserSearchViewModel(
    FriendsService friendsService, ShardService shardService, PlayerProfile player, IPopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>
    /// The command is told as well, because switching the kind switches the text that CanSearch
    /// measures: with a name typed and no id, choosing Id disables it.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsNameSearch), nameof(IsIdSearch), nameof(HintKey)), NotifyCanExecuteChangedFor(nameof(SearchCommand))]
    private UserSearchType searchType;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(ServerName))] private int shard = player.Shard;
    [ObservableProperty, NotifyCanExecuteChangedFor(nameof(SearchCommand))] private string searchIDText = "";
    [ObservableProperty, NotifyCanExecuteChangedFor(nameof(SearchCommand))] private string searchNameText = "";
    [ObservableProperty] private Task<List<FriendDetails>>? detailsAsync;
    [ObservableProperty] private int resultsCount;

    public string ServerName => shardService.ShardName(Shard);
    public bool IsNameSearch => SearchType == UserSearchType.Name;
    public bool IsIdSearch => SearchType == UserSearchType.Id;
    public string HintKey => IsNameSearch ? "UserSearchByNameHint" : "UserSearchByIdHint";

    public bool CanSearch() => (IsIdSearch ? SearchIDText : SearchNameText).Length > 0;

    [RelayCommand(CanExecute = nameof(CanSearch))]
    public async Task Search()
    {
        // The id task is kept apart from the rows so it can be awaited again below. Ten ids with
        // no details give a count of 0 but no warning; an empty id list gives the warning.
        var found = FindAsync();
        var rows = ShowAsync(found);
        DetailsAsync = rows;
        ResultsCount = (await rows).Count;
        // Who was found, but couldn't be fetched, isn't nobody.
        if ((await found).Count == 0)
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UserSearchFoundNoResults").Forget();
    }

    /// <summary>Clears the results when the player chooses another shard.</summary>
    public void ChangeShard(int chosen)
    {
        // Choosing the same shard again keeps the results on show.
        if (chosen == Shard)
            return;
        (Shard, ResultsCount) = (chosen, 0);
        // A finished task with an empty list, so whoever awaits the rows gets zero of them without
        // a wait.
        DetailsAsync = Task.FromResult(new List<FriendDetails>());
    }

    private Task<List<string>> FindAsync() =>
        IsIdSearch ? friendsService.SearchIDAsync(TextValidation.ReadCode(SearchIDText), Shard) : friendsService.SearchNameAsync(SearchNameText, Shard);

    /// <summary>
    /// Null details become an empty list, which lets Search read Count without a check.
    /// </summary>
    private async Task<List<FriendDetails>> ShowAsync(Task<List<string>> found) =>
        await friendsService.DoCreateDetailsListAsync(await found, FriendActionType.DirectMessage | FriendActionType.Ask) ?? [];
}

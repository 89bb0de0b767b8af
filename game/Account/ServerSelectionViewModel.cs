using System.Runtime.InteropServices;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A server with the player's account there.</summary>
public sealed record ServerItemDetails(int Shard, string ServerName)
{
    public bool HasAccount { get; init; }
    public string PlayerName { get; init; } = "";
    public long PlayerXp { get; init; }
    public string? Icon { get; init; }
    public bool IsCurrentServer { get; init; }
    public bool IsNew { get; init; }
    public long Rank => Tables.HeroLevel(PlayerXp);
    public long Last { get; init; }

    /// <summary>Only the server's name is shown, as in the search for players.</summary>
    public bool IsPlace { get; init; }
    public bool IsKnown => HasAccount && !IsPlace;
    public bool IsFree => !HasAccount && !IsPlace;
    public string IconAddress => $"Thumbnails/{(string.IsNullOrEmpty(Icon) ? Constants.DEFAULT_FAVORITE : Icon)}.png[Square]";
}

/// <summary>Servers of one region.</summary>
public sealed record RegionDetails(string Region, string Language, bool IsCurrentRegion)
{
    public string RegionKey => Region + "Region";
    public string LanguageKey => Language + "Language";
}

/// <summary>Moves to the player's account on another server, or creates one there. Other screens use it to choose a server only.</summary>
public sealed partial class ServerSelectionViewModel(
    PlayerProfile player, AccountVariables variables, ShardService shards, IPopupFactory popups, INetworkService network, SignIn signIn)
    : VisualViewModelBase
{
    private Dictionary<int, SubAccount> accounts = [];

    /// <summary>There may be an account that isn't listed, because the answer to its creation was lost.</summary>
    private bool isOutdated;
    private FrameTaskSource<ServerItemDetails?>? pick;

    [ObservableProperty] private ListModel<ServerItemDetails> allServers = [];
    [ObservableProperty] private ListModel<RegionDetails> regions = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TitleKey), nameof(HintKey))] private bool isPicking;

    /// <summary>Servers of the chosen region and language with an account of the player, the latest used first.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSeveral))] private ListModel<ServerItemDetails> currentServers = [];

    public bool HasSeveral => !IsPicking && CurrentServers.Count > 1;
    public string TitleKey => IsPicking ? "UI/ServerPick" : "UI/ServerSelection";
    public string HintKey => IsPicking ? "UI/ServerPickHint" : "UI/ServerSelectionHint";

    /// <summary>Null when the player leaves without a choice.</summary>
    public Task<ServerItemDetails?> OverrideServerSelectionAsync()
    {
        IsPicking = true;
        pick = new();
        var here = shards.GetShardConfig(player.Shard);
        ChangeToRegion(here.Region, here.Lang);
        return pick.Task;
    }

    /// <returns>False when the list of accounts couldn't be loaded.</returns>
    public async Task<bool> InitializeAsync()
    {
        var here = shards.GetShardConfig(player.Shard);
        ChangeToRegion(here.Region, here.Lang);
        return await ReadAccountsAsync(here);
    }

    public override void OnExited()
    {
        base.OnExited();
        pick?.TrySetResult(null);
    }

    [RelayCommand]
    private void SelectRegion(int row) => ChangeToRegion(Regions[row].Region, Regions[row].Language);

    [RelayCommand]
    private Task SelectServer(int row) => SelectAsync(AllServers[row]);

    [RelayCommand]
    private Task SelectOwnServer(int row) => SelectAsync(CurrentServers[row]);

    private async Task SelectAsync(ServerItemDetails server)
    {
        if (pick is not null)
            pick.TrySetResult(server);
        else if (!server.IsCurrentServer && (!isOutdated || await ReadAccountsAsync(shards.GetShardConfig(server.Shard))))
            await (accounts.ContainsKey(server.Shard) ? ChangeServerAsync(server) : CreateOnServerAsync(server));
    }

    /// <returns>False when the server didn't answer.</returns>
    private async Task<bool> ReadAccountsAsync(ShardConfig shown, ResponseHandling handling = ResponseHandling.BlockInput | ResponseHandling.ShowError)
    {
        var found = await variables.GetSubAccountsAsync(handling, forceRefetch: true);
        (accounts, isOutdated) = (found ?? accounts, found is null);
        ChangeToRegion(shown.Region, shown.Lang);
        return !isOutdated;
    }

    private void ChangeToRegion(string? region, string? language)
    {
        var open = shards.OpenShards.Select(x => (Shard: x, Config: shards.GetShardConfig(x))).ToList();
        Regions = new([.. open.Select(static x => (x.Config.Region, x.Config.Lang)).Distinct()
            .Select(x => new RegionDetails(x.Region ?? "", x.Lang ?? "", x == (region, language)))]);
        AllServers = new([.. open.Where(x => x.Config.Region == region && x.Config.Lang == language).Select(x => Describe(x.Shard, x.Config))
            .OrderByDescending(static x => x.Shard)]);
        CurrentServers = new([.. AllServers.Where(static x => x.HasAccount).OrderByDescending(static x => x.Last)]);
    }

    private ServerItemDetails Describe(int shard, ShardConfig config)
    {
        var server = new ServerItemDetails(shard, shards.ShardName(shard)) { IsNew = config.State == ShardState.New, IsPlace = IsPicking };
        if (shard == player.Shard)
            return server with
            {
                HasAccount = true,
                IsCurrentServer = true,
                PlayerName = player.CustomName,
                Icon = player.Icon,
                PlayerXp = player.Exp,
                Last = long.MaxValue
            };
        return accounts.GetValueOrDefault(shard) is { } account
            ? server with { HasAccount = true, PlayerName = account.Name ?? "", Icon = account.Favorite, PlayerXp = account.Xp, Last = account.Last }
            : server;
    }

    /// <summary>Both accounts have one restore code, so whatever happens on the way, the next start finds one of them.</summary>
    private async Task ChangeServerAsync(ServerItemDetails server)
    {
        if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("ChangeToServer", "ChangeToServerConfirm",
            args: [server.ServerName], kind: QuestionKind.Payment))
        {
            return;
        }
        var request = new RestoreRequest { Shard = server.Shard, FromShard = player.Shard, RestoreCode = player.RCode };
        if (await network.Do(request).FetchGoodAsync<RestoreResponse>() is not { } response)
            return;
        if (await signIn.MoveAsync(response.Clid, response.Uid, player.RCode, response.ClientVariables))
            await GameEntryPoint.RestartGameAsync(popups);
    }

    private async Task CreateOnServerAsync(ServerItemDetails server)
    {
        if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("CreateNewOnServer", "CreateNewOnServerConfirm",
            args: [server.ServerName], kind: QuestionKind.Payment))
        {
            return;
        }
        var request = new CreateRequest
        {
            Account = player.RCode,
            Shard = server.Shard,
            Lang = signIn.Language,
            Platform = "android",
            Adid = await PlayerDataService.GetAdidAsync(),
            Device = RuntimeInformation.OSDescription,
        };
        if (await network.Do(request).FetchGoodAsync<CreateResponse>() is not { } response)
        {
            await ReadAccountsAsync(shards.GetShardConfig(server.Shard), ResponseHandling.BlockInput);
            return;
        }
        if (await signIn.MoveAsync(response.Clid, response.Uid, response.RCode, variables: null))
            await GameEntryPoint.RestartGameAsync(popups);
    }
}

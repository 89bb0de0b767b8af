using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>The teams of other players, to look at.</summary>
public sealed partial class TeamService
{
    private const int OthersLineups = 4;

    private readonly Dictionary<string, Task> othersFetches = [];

    /// <summary>By player, according to the server's last answer.</summary>
    public Dictionary<string, Dictionary<int, PlatoonPage>?> OtherPlatoonPages { get; set; } = [];
    public Dictionary<string, Dictionary<string, MonsterInstance>> OtherPlayerMobs { get; set; } = [];

    public async Task<TeamDetails> CreateOtherTeamDetailsAsync(string uid, TeamDetails? team = null)
    {
        var platoons = FetchOtherUserPlatoonsAsync(uid);
        var user = await FetchUserAsync(uid);
        await platoons;
        return ShowOthers(team, user);
    }

    public async Task<TeamDetails> CreateOtherTeamDetailsAsync(UserDataIncidental user, TeamDetails? team = null)
    {
        await FetchOtherUserPlatoonsAsync(user.Uid!);
        return ShowOthers(team, user);
    }

    /// <summary>Nothing when there is no such player or the server could not be asked.</summary>
    public async Task<UserDataIncidental?> FetchUserAsync(string uid)
    {
        if (uid == Player.Uid)
            return Player.User;
        var response = await networkService.Do(new UserDataRequest { IDs = [uid] }).FetchAsync<UserDataResponse>();
        return response?.Incidentals?.Users?.Find(x => x.Uid == uid);
    }

    /// <summary>One at a time for each player. A failure is shown, and what was known stays.</summary>
    public Task FetchOtherUserPlatoonsAsync(string uid)
    {
        if (!othersFetches.TryGetValue(uid, out var fetch) || fetch.IsCompleted)
            othersFetches[uid] = fetch = FetchAsync();
        return fetch;

        async Task FetchAsync() => OtherPlayerPlatoonsUpdated(
            uid, await networkService.Do(new GetPlatoonsRequest { Uid = uid }).ResponseHandling(ResponseHandling.ShowError).FetchAsync<GetPlatoonsResponse>());
    }

    public void OtherPlayerPlatoonsUpdated(string otherUid, GetPlatoonsResponse? response)
    {
        if (response is not { IsErroredOrMaintenance: false })
            return;
        OtherPlatoonPages[otherUid] = response.PlatoonPages;
        if (response.Incidentals?.Mobs?.GetValueOrDefault(otherUid) is { } mobs)
            OtherPlayerMobs[otherUid] = mobs;
    }

    /// <summary>Returns the line-ups of the other player's first page, which is the main one.</summary>
    public List<PlatoonLineupInstanceDetails> GetOtherPlayerPlatoons(TeamDetails? team, UserDataIncidental user, int overridePlatoonRows)
    {
        var lineups = new List<PlatoonLineupInstanceDetails>();
        if (OtherPlatoonPages.GetValueOrDefault(user.Uid!)?.Values.FirstOrDefault()?.Platoons is not { } platoons)
            return lineups;
        var (powers, mobs) = (team?.OverrideMobPowers, OtherPlayerMobs.GetValueOrDefault(user.Uid!));
        for (var i = 0; i < Math.Min(overridePlatoonRows, Math.Min(platoons.Count, PlatoonUtility.Lineups)); i++)
        {
            if (platoons.GetValueOrDefault(i) is not { Count: > 0 } platoon)
                continue;
            var lineup = CreateLineup(platoon, Tables.HeroLevel(user.Exp), x => mobs?.GetValueOrDefault(x),
                x => powers?.TryGetValue(x, out var power) == true ? power : null);
            lineup.UpdatePower();
            lineups.Add(lineup);
        }
        return lineups;
    }

    private TeamDetails ShowOthers(TeamDetails? team, UserDataIncidental? user)
    {
        team ??= new();
        if (user is not null)
            GetOtherPlayerPlatoons(team, user, OthersLineups).ForEach(team.AddLineupDetail);
        return team;
    }
}

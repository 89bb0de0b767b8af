using Duskmere;

namespace Nightlore.Server;

/// <summary>Returns profiles by id, and the powers of their characters on demand. Missing players are left out.</summary>
internal sealed class UserDataHandler : RequestHandler<UserDataRequest, UserDataResponse>
{
    private const int MostAtOnce = 500;

    public override UserDataResponse Answer(UserDataRequest request, Call call)
    {
        if (request.IDs is not { Count: <= MostAtOnce } ids)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var players = call.FindPlayers(ids.Distinct()).ToArray();
        var response = new UserDataResponse();
        foreach (var player in players)
            response.Incidentals.AddUser(player.Uid == call.Player.Uid
                ? Own(player.ProfileSeen, call.Now)
                : Public(player.ProfileSeen, Chatter.IsUp(player, call) ? call.Now : player.ProfileSeen.LastLogin));
        if (players.Any(x => x.Uid == call.Player.Uid))
            response.Incidentals.MyVipPoints = call.Player.RecordSeen.VipPoints;
        if (request.IncludeTotalPowers)
            response.TotalPowers = players.ToDictionary(x => x.Uid, x => Standings.TotalPowerOf(x, call.World));
        if (request.IncludeMobPowers)
            response.MobPowers = players.ToDictionary(x => x.Uid, static x => x.Powers.ToDictionary());
        if (request.IncludeOwnedCharactersCount)
            response.OwnedCharactersCount = players.ToDictionary(x => x.Uid, static x => x.Powers.Count);
        return response;
    }

    /// <summary>The player who asks is online now.</summary>
    private static UserDataIncidental Own(UserDataIncidental profile, long now)
    {
        var own = CommonUtils.Copy(profile);
        own.LastLogin = now;
        return own;
    }

    /// <summary>Without private values: the name in stories, the birthday and the settings.</summary>
    private static UserDataIncidental Public(UserDataIncidental profile, long lastLogin) => new()
    {
        Uid = profile.Uid,
        Exp = profile.Exp,
        CustomName = profile.CustomName,
        CustomMessage = profile.CustomMessage,
        Gid = profile.Gid,
        Favorite = profile.Favorite,
        LastLogin = lastLogin,
        Shard = profile.Shard,
        Created = profile.Created,
    };
}

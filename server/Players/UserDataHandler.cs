using Duskmere;

namespace Nightlore.Server;

/// <summary>Profiles of others, by id, and on demand what their characters are worth. Who isn't there is left out.</summary>
internal sealed class UserDataHandler : RequestHandler<UserDataRequest, UserDataResponse>
{
    private const int MostAtOnce = 500;

    public override UserDataResponse Answer(UserDataRequest request, Call call)
    {
        if (request.IDs is not { Count: <= MostAtOnce } ids)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var players = ids.Distinct().Select(call.FindPlayer).OfType<Player>().ToArray();
        var response = new UserDataResponse();
        foreach (var player in players)
            response.Incidentals.AddUser(player.Uid == call.Player.Uid ? Own(player.Profile, call.Now) : Public(player.Profile, Chatter.IsUp(player, call) ? call.Now : player.Profile.LastLogin));
        if (players.Any(x => x.Uid == call.Player.Uid))
            response.Incidentals.MyVipPoints = call.Player.Record.VipPoints;
        if (request.IncludeTotalPowers)
            response.TotalPowers = players.ToDictionary(x => x.Uid, x => call.World.ValueIn(Standings.In(x.Profile.Shard, Standing.TotalPower), x.Uid) ?? 0);
        if (request.IncludeMobPowers)
            response.MobPowers = players.ToDictionary(x => x.Uid, static x => x.Powers.ToDictionary());
        if (request.IncludeOwnedCharactersCount)
            response.OwnedCharactersCount = players.ToDictionary(x => x.Uid, static x => x.Powers.Count);
        return response;
    }

    /// <summary>Whoever asks is here, however long ago they came.</summary>
    private static UserDataIncidental Own(UserDataIncidental profile, long now)
    {
        var own = CommonUtils.Copy(profile);
        own.LastLogin = now;
        return own;
    }

    /// <summary>Without what is the player's own business: the name for the stories, the birthday, the switches.</summary>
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

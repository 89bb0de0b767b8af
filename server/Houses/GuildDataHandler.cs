using Duskmere;

namespace Nightlore.Server;

/// <summary>Pages of houses by id, and the player's own house complete.</summary>
internal sealed class GuildDataHandler : RequestHandler<GuildDataRequest, GuildDataResponse>
{
    private const int MostAtOnce = 100;

    public override GuildDataResponse Answer(GuildDataRequest request, Call call)
    {
        if (request.IDs is not { Count: <= MostAtOnce } ids)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var response = new GuildDataResponse();
        response.Incidentals.Guilds = [.. ids.Distinct().Select(x => House.Of(x, call.World)).OfType<GuildIncidental>()
            .Select(x => x.Gid == call.Player.ProfileSeen.Gid ? x : House.PageOf(x))];
        return response;
    }
}

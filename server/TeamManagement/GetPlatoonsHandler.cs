/*
 * Reads saved teams. A request without a Uid, or with the player's own, gets all pages, with empty
 * maps in place of missing ones. For another player, ShowOther returns just the page chosen for
 * the Main type, together with the characters on it.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Returns the player's own teams, or the public team of another player.</summary>
internal sealed class GetPlatoonsHandler : RequestHandler<GetPlatoonsRequest, GetPlatoonsResponse>
{
    public override GetPlatoonsResponse Answer(GetPlatoonsRequest request, Call call)
    {
        if (request.Uid is { } uid && uid != call.Player.Uid)
            return ShowOther(uid, call);
        var own = call.Player.Lineups;
        return new() { PlatoonPages = own.PlatoonPages ?? [], PlatoonTypeToPage = own.PlatoonTypeToPage ?? [] };
    }

    private static GetPlatoonsResponse ShowOther(string uid, Call call)
    {
        if (call.World.Find<UserDataIncidental>(uid) is null)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        var teams = call.World.Get<PlatoonsIncidental>(uid);
        // Page 0 is used if the other player never chose a page for Main.
        var main = teams.PlatoonTypeToPage?.GetValueOrDefault(PlatoonType.Main) ?? 0;
        var response = new GetPlatoonsResponse { PlatoonPages = [], PlatoonTypeToPage = new() { [PlatoonType.Main] = main } };
        if (teams.PlatoonPages?.GetValueOrDefault(main) is not { } page)
            return response;
        response.PlatoonPages[main] = page;
        foreach (var mob in (page.Platoons ?? []).Values.SelectMany(x => x.Mobs ?? []))
        {
            // A character that isn't found is left out here, though its ID stays in the returned
            // page.
            if (call.World.Find<MonsterInstance>(uid, mob) is { } character)
                response.Incidentals.AddMob(uid, mob, character);
        }
        return response;
    }
}

/*
 * Applies the parts of a request in order: page names, locks, the page for each team type, then
 * the members of teams. Any part may be missing. The changes go straight into the player's Lineups
 * object, and it is stored once the last check has passed. PageOf and PlatoonOf find or create the
 * place to change, and Require turns a failed check into a refusal.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Saves changed teams. On a page, no character may be in two places, and the player must have all of them.</summary>
internal sealed class SetPlatoonsHandler : RequestHandler<SetPlatoonsRequest, SetPlatoonsResponse>
{
    public override SetPlatoonsResponse Answer(SetPlatoonsRequest request, Call call)
    {
        var teams = call.Player.Lineups;
        teams.PlatoonPages ??= [];
        teams.PlatoonTypeToPage ??= [];
        foreach (var (page, name) in request.SetPageName ?? [])
            PageOf(teams, page).Name = Check(name);
        foreach (var (page, index, isLocked) in request.LockPlatoons ?? [])
            PlatoonOf(teams, page, index).Lock = isLocked;
        foreach (var (type, page) in request.PlatoonTypePage ?? [])
            teams.PlatoonTypeToPage[Require(type is >= PlatoonType.Main and < PlatoonType.Last, type)] = Require(IsPage(page), page);
        // An empty list passes and clears the team. A null list, too many members or an ID that
        // isn't among the player's characters is refused.
        foreach (var (page, index, mobs) in request.SetPlatoons ?? [])
            PlatoonOf(teams, page, index).Mobs = Require(mobs is { Count: <= Constants.PLATOON_SIZE } && mobs.TrueForAll(x => IsOwned(x, call)), mobs!);
        // Checked at the end, because two characters may have changed places.
        foreach (var page in (request.SetPlatoons ?? []).Select(x => x.PageIndex).Distinct())
            Require(AreAllDifferent(teams.PlatoonPages[page]), page);

        call.World.Store(call.Player.Uid, teams);
        if (request.SetPlatoons is { Count: > 0 })
            call.Player.Did(Deed.SetLineup);
        // War needs a new plan if the choice of pages changed or if a team on the War page did.
        // The choice was updated above, so the comparison uses the new War page.
        if (request.PlatoonTypePage is { Count: > 0 }
            || request.SetPlatoons?.Exists(x => x.PageIndex == teams.PlatoonTypeToPage.PageOf(PlatoonType.War)) == true)
        {
            WarChanges.Plan(call.Player.Uid, call.Player.ProfileSeen.Shard, call.World, call.Now);
        }
        return new();
    }

    /// <summary>
    /// The index is checked before the lookup, so that no page outside the limit is ever created.
    /// </summary>
    private static PlatoonPage PageOf(PlatoonsIncidental teams, int index)
    {
        if (!teams.PlatoonPages!.TryGetValue(Require(IsPage(index), index), out var page))
            teams.PlatoonPages[index] = page = new();
        return page;
    }

    private static PlatoonDescription PlatoonOf(PlatoonsIncidental teams, int page, int index) =>
        PageOf(teams, page).GetOrCreatePlatoon(index) ?? throw new Refusal(APIExceptionConstants.INVALID_NUMBER);

    private static bool IsPage(int index) => index is >= 0 and < Constants.PLATOONS_PAGE_LIMIT;

    private static bool IsOwned(string? mob, Call call) => mob is not null && call.World.Find<MonsterInstance>(call.Player.Uid, mob) is not null;

    /// <summary>
    /// Compares across the teams of a page: [a, b] and [b, c] give four IDs but three different
    /// ones, so the result is false.
    /// </summary>
    private static bool AreAllDifferent(PlatoonPage page)
    {
        List<string> mobs = [.. page.Platoons!.Values.SelectMany(x => x.Mobs ?? [])];
        return mobs.Count == mobs.Distinct().Count();
    }

    /// <summary>
    /// Null fails the length pattern and is refused, but an empty name passes.
    /// </summary>
    private static string Check(string? name)
    {
        if (name is not { Length: <= PlatoonPage.LongestName })
            throw new Refusal(APIExceptionConstants.INVALID_NAME_LENGTH);
        return name.Any(char.IsControl) ? throw new Refusal(APIExceptionConstants.INVALID_NAME_BAD_CHAR) : name;
    }

    /// <summary>
    /// Returns the checked value, so a check can stand inside an assignment or an argument.
    /// </summary>
    private static T Require<T>(bool holds, T value) => holds ? value : throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
}

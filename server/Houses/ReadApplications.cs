using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Lets a neighbour with the right role answer players' applications after some minutes. Once no player with that role comes any more, any neighbour does it.
/// </summary>
internal sealed class ReadApplications : Job
{
    private const long SecondsAway = 3 * Constants.SECONDS_IN_DAY;

    /// <summary>Plans the answers, if a player waits for one. Houses ask for it every hour, since officers come and go.</summary>
    public static void Plan(GuildIncidental house, HouseBook book, Call call)
    {
        if (book.Applicants.Keys.Any(x => !call.World.IsNeighbour(x)) && HasReader(house, call) && !call.World.IsPlanned<ReadApplications>(house.Gid!))
            call.World.Plan<ReadApplications>(house.Gid!, call.Now + call.Chance.Next(40, 240));
    }

    public override void Run(Call call, string subject, long due)
    {
        if (call.World.Find<GuildIncidental>(subject) is not { Members: { } members } house || !HasReader(house, call))
            return;
        var book = HouseBook.Of(subject, call.World);
        // Neighbours who knock wait for a player.
        foreach (var uid in book.Applicants.Keys.Where(x => !call.World.IsNeighbour(x)).ToArray())
        {
            book.Applicants.Remove(uid);
            if (call.FindPlayer(uid) is not { Profile.Gid: null })
                continue;
            if (members.Count < house.GuildMaxMembers && !House.IsUnwelcome(uid, house, call.World))
                House.LetIn(house, uid, call);
            else
                HouseOffice.Decline(uid, house, call);
        }
        book.Save(subject, call.World);
    }

    private static bool HasReader(GuildIncidental house, Call call)
    {
        var officers = house.Members!.Where(static x => x.Value.Role.CanApprove()).Select(static x => x.Key).ToArray();
        return officers.Any(x => call.World.IsNeighbour(x))
            || house.Members!.Keys.Any(x => call.World.IsNeighbour(x))
                && !officers.Any(x => CommonUtils.IsWaiting((call.World.See<UserDataIncidental>(x)?.LastLogin ?? 0) + SecondsAway, call.Now, SecondsAway));
    }
}

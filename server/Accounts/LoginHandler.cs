using Duskmere;

namespace Nightlore.Server;

internal sealed class LoginHandler : RequestHandler<LoginRequest, LoginResponse>
{
    /// <summary>A repeated login just gives another session.</summary>
    public override bool IsRemembered => false;

    public override bool NeedsSession(LoginRequest request) => false;

    public override LoginResponse Answer(LoginRequest request, Call call)
    {
        if (request.Uid is not { Length: > 0 } uid || !call.Key.IsSigned(Passes.Credential, uid, request.Clid) || call.World.Find<PlayerRecord>(uid) is not { } record)
            throw new Refusal(APIExceptionConstants.INVALID_CLID);
        Erasure.CarryOutDue(call.World, call.Now);
        if (call.World.Find<Account>(record.Account) is not { } account || !account.Players.ContainsValue(uid))
            return new() { Deleted = true };

        call.Enter(uid);
        var player = call.Player;
        var today = call.Content.DayOn(player.Profile.Shard, call.Now);
        if (today != record.LastLoginDay)
        {
            record.ConsecutiveLogins = today == record.LastLoginDay + 1 ? record.ConsecutiveLogins + 1 : 1;
            player.Did(Deed.LogIn);
        }
        (record.LastLoginDay, record.Lang, record.Version) = (today, request.Lang ?? record.Lang, request.Version ?? record.Version);
        player.SaveRecord();
        player.Profile.LastLogin = call.Now;
        player.Save();
        Neighbours.Invite(player.Profile.Shard, call);

        var calendar = call.Content.LoginCalendar;
        var response = new LoginResponse
        {
            Session = call.Key.CreatePass(Passes.Session, uid, call.Now + Passes.SessionSeconds),
            EraseAt = account.EraseAt,
            ConsecutiveLogins = record.ConsecutiveLogins,
            ConsecutiveLoginBonuses = record.LoginBonusesClaimed,
            ReviewPromptStatus = record.ReviewPromptStatus,
            Cluster = call.Content.ClusterOf(player.Profile.Shard),
            News = call.Content.News,
            LoginBeginner = calendar.IsForBeginners(record),
            LoginNextSevenPackages = calendar.WeekOf(record),
            LoginClaimIndex = calendar.PositionOf(record) + 1,
            LoginPayout = LoginCalendar.IsClaimed(player) ? null : call.Content.Payout(calendar.NextOf(record)),
        };
        SideEffects.TellTables(player, response.Incidentals);
        return response;
    }
}

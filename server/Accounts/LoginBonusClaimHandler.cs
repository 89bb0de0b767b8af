using Duskmere;

namespace Nightlore.Server;

internal sealed class LoginBonusClaimHandler : RequestHandler<LoginBonusClaimRequest, LoginBonusClaimResponse>
{
    public override LoginBonusClaimResponse Answer(LoginBonusClaimRequest request, Call call)
    {
        var (player, record, calendar) = (call.Player, call.Player.Record, call.Content.LoginCalendar);
        if (LoginCalendar.IsClaimed(player) || request.TrackPosition != calendar.PositionOf(record) || request.Beginner != calendar.IsForBeginners(record))
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);

        var payout = call.Give(calendar.NextOf(record));
        LoginCalendar.Claim(player);
        record.LoginBonusesClaimed++;
        player.SaveRecord();
        return new() { LoginPayout = payout, ConsecutiveLoginBonuses = record.LoginBonusesClaimed };
    }
}

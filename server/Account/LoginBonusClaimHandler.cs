using Duskmere;

namespace Nightlore.Server;

internal sealed class LoginBonusClaimHandler : RequestHandler<LoginBonusClaimRequest, LoginBonusClaimResponse>
{
    public override LoginBonusClaimResponse Answer(LoginBonusClaimRequest request, Call call)
    {
        var (player, record, calendar) = (call.Player, call.Player.Record, call.Content.LoginCalendar);
        if (LoginCalendar.IsClaimed(player) || request.TrackPosition != LoginCalendar.PositionOf(record.LoginBonusesClaimed)
            || request.Beginner != calendar.IsForBeginners(record.LoginBonusesClaimed))
        {
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        }

        var payout = call.Give(calendar.PresentOf(record.LoginBonusesClaimed));
        LoginCalendar.Claim(player);
        record.LoginBonusesClaimed++;
        player.SaveRecord();
        return new() { LoginPayout = payout, ConsecutiveLoginBonuses = record.LoginBonusesClaimed };
    }
}

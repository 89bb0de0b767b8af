using Duskmere;

namespace Nightlore.Server;

/// <summary>Changes the player's names and which news of others the player hears of, and notes whom the player reports.</summary>
internal sealed class UserSettingsHandler : RequestHandler<UserSettingsRequest, UserSettingsResponse>
{
    public override UserSettingsResponse Answer(UserSettingsRequest request, Call call)
    {
        if (request is not
            {
                NewMessage: null, BirthMonth: 0, BirthDay: 0, ClaimStarter: null, NewFavorite: null, ListFavorites: false, BuyFavorite: null,
                SetPhoneNumber: null, ValidatePhoneNumber: null,
            })
            throw new UnansweredException("changes of a profile but the names and the news, and reports");

        var profile = call.Player.Profile;
        if (request.NewName is { } name)
            profile.CustomName = PublicText.Check(name, Writing.PlayerName, call);
        if (request.PrivateName is { } privateName)
            profile.PrivateName = PublicText.Check(privateName, Writing.PlayerName, call);
        profile.BlockEarthquakes = request.BlockEarthquake ?? profile.BlockEarthquakes;
        profile.BlockSSRGet = request.BlockSSRGet ?? profile.BlockSSRGet;
        // What is switched off isn't sent. The device's token has no use here: a game that listens hears everything else.
        profile.PushBlocks = request.PushSettings ?? profile.PushBlocks;
        call.Player.Save();
        if (request.Report is { } reported)
            Reports.Add(reported, call);
        return new();
    }
}

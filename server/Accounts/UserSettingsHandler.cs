using Duskmere;

namespace Nightlore.Server;

/// <summary>Changes the player's names, and which news of others the player hears of.</summary>
internal sealed class UserSettingsHandler : RequestHandler<UserSettingsRequest, UserSettingsResponse>
{
    public override UserSettingsResponse Answer(UserSettingsRequest request, Call call)
    {
        if (request is not
            {
                NewMessage: null, BirthMonth: 0, BirthDay: 0, ClaimStarter: null, NewFavorite: null, ListFavorites: false, BuyFavorite: null, Report: null,
                SetPhoneNumber: null, ValidatePhoneNumber: null, PushToken: null, PushLang: null, PushSettings: null,
            })
            throw new UnansweredException("changes of a profile but the names and the news");

        var profile = call.Player.Profile;
        if (request.NewName is { } name)
            profile.CustomName = PlayerName.Check(name, call.Content);
        if (request.PrivateName is { } privateName)
            profile.PrivateName = PlayerName.Check(privateName, call.Content);
        profile.BlockEarthquakes = request.BlockEarthquake ?? profile.BlockEarthquakes;
        profile.BlockSSRGet = request.BlockSSRGet ?? profile.BlockSSRGet;
        call.Player.Save();
        return new();
    }
}

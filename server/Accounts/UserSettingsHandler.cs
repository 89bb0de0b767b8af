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
                SetPhoneNumber: null, ValidatePhoneNumber: null, PushToken: null, PushLang: null, PushSettings: null,
            })
            throw new UnansweredException("changes of a profile but the names and the news, and reports");

        var profile = call.Player.Profile;
        if (request.NewName is { } name)
            profile.CustomName = PlayerName.Check(name, call.Content);
        if (request.PrivateName is { } privateName)
            profile.PrivateName = PlayerName.Check(privateName, call.Content);
        profile.BlockEarthquakes = request.BlockEarthquake ?? profile.BlockEarthquakes;
        profile.BlockSSRGet = request.BlockSSRGet ?? profile.BlockSSRGet;
        call.Player.Save();
        if (request.Report is { } reported)
            Report(reported, call);
        return new();
    }

    private static void Report(string uid, Call call)
    {
        if (uid == call.Player.Uid)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        if (call.World.Find<UserDataIncidental>(uid) is null)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        var reports = call.World.Get<Reports>(uid);
        reports.By[call.Player.Uid] = call.Now;
        call.World.Store(uid, reports);
    }
}

/// <summary>Who has reported a player, and when they last did. It waits for whoever looks after the world.</summary>
public sealed class Reports
{
    public Dictionary<string, long> By { get; set; } = [];
}

using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Changes the player's profile and notifications, stores reports of other players, and adds the first companion.</summary>
internal sealed class UserSettingsHandler : RequestHandler<UserSettingsRequest, UserSettingsResponse>
{
    private const int NameCost = 300;
    private const int BirthdayCost = 300;

    /// <summary>Birthdays may fall on the 29th of February.</summary>
    private const int LeapYear = 1996;

    public override UserSettingsResponse Answer(UserSettingsRequest request, Call call)
    {
        if (request is not { SetPhoneNumber: null, ValidatePhoneNumber: null })
            throw new UnansweredException("phone numbers");

        if (request.ClaimStarter is { } companion)
            Companions.Join(companion, call);
        var profile = call.Player.Profile;
        var former = profile.CustomName;
        if (request.NewName is { } name)
        {
            var isFirst = string.IsNullOrEmpty(former);
            Rename(PublicText.Check(name, Writing.PlayerName, call), call);
            if (isFirst)
                Companions.Introduce(call);
        }
        if (request.PrivateName is { } privateName)
            profile.PrivateName = PublicText.Check(privateName, Writing.PlayerName, call);
        if (request.NewMessage is { } motto)
            profile.CustomMessage = PublicText.Check(motto, Writing.Motto, call);
        if (request is not { BirthMonth: 0, BirthDay: 0 })
            SetBirthday(request.BirthMonth, request.BirthDay, call.Player);
        if (request.BuyFavorite is { } bought)
            BuyPicture(bought, call);
        if (request.NewFavorite is { } picture)
            profile.Favorite = PicturesOf(call.Player).Contains(picture) ? picture : throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        profile.BlockEarthquakes = request.BlockEarthquake ?? profile.BlockEarthquakes;
        profile.BlockSSRGet = request.BlockSSRGet ?? profile.BlockSSRGet;
        // Switched off kinds aren't sent. The device's token isn't needed: the game gets notifications over its own connection.
        profile.PushBlocks = request.PushSettings ?? profile.PushBlocks;
        call.Player.Save();
        if (profile.CustomName != former)
            Residence.SpreadName(call.Player.Uid, call.World, call.Now);
        if (request.Report is { } reported)
            Reports.Add(reported, call);
        return new() { OwnedFavorites = request.ListFavorites || request.BuyFavorite is not null ? PicturesOf(call.Player) : null };
    }

    /// <summary>The first name and the first change of it are free.</summary>
    private static void Rename(string name, Call call)
    {
        var player = call.Player;
        var former = player.Profile.CustomName;
        if (former == name)
            return;
        // Players of several shards meet, so a name must be unique among all of them. Only the players of one account may share it.
        var shard = player.ProfileSeen.Shard;
        var others = call.Content.ClusterOf(shard) is { } cluster ? call.Content.Clusters[cluster].ShardList! : [shard];
        foreach (var twin in others.SelectMany(x => call.World.FindByLook(x, name))
            .Where(x => call.World.See<PlayerRecord>(x)?.Account != player.RecordSeen.Account).ToArray())
        {
            if (!Neighbours.GiveWay(twin, call))
                throw new Refusal(APIExceptionConstants.NAME_TAKEN);
            Residence.SpreadName(twin, call.World, call.Now);
        }
        player.Profile.CustomName = name;
        if (string.IsNullOrEmpty(former))
            return;
        if (player.Record.HasRenamed)
            player.Pay(Stones(NameCost));
        player.Record.HasRenamed = true;
        player.SaveRecord();
    }

    private static void SetBirthday(int month, int day, Player player)
    {
        if (month is < 1 or > 12 || day < 1 || day > DateTime.DaysInMonth(LeapYear, month))
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var profile = player.Profile;
        if ((profile.BirthMonth, profile.BirthDay) == (month, day))
            return;
        if (profile is not { BirthMonth: 0, BirthDay: 0 })
            player.Pay(Stones(BirthdayCost));
        (profile.BirthMonth, profile.BirthDay) = (month, day);
    }

    /// <summary>Only characters that the player has met.</summary>
    private static void BuyPicture(string name, Call call)
    {
        if (PicturesOf(call.Player).Contains(name))
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        if (call.World.Find<MonsterInstance>(call.Player.Uid, name) is null || call.Content.Catalogues.Get<Monster>(name) is not { } character)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        call.Player.Pay(Stones(Tables.PortraitCostTable[character.Rarity]));
        call.Player.Record.Pictures.Add(name);
        call.Player.SaveRecord();
    }

    /// <summary>The free one, those that were bought, and the present one.</summary>
    private static HashSet<string> PicturesOf(Player player) => [Constants.DEFAULT_FAVORITE, player.Profile.Icon, .. player.Record.Pictures];

    private static PackagePayout Stones(int amount) => new() { Currency = new() { [Constants.TOTAL_STONES] = amount } };
}

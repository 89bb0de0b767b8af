using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class LoginTests : IDisposable
{
    private readonly PlayerRig rig = new(start: false);

    public void Dispose() => rig.Dispose();

    private void Start() => rig.Network.Await(rig.Player.InitializeOnEntryAsync(default));

    private int Sent<REQ>() => rig.World.Requests.Count(x => x == typeof(REQ).Name);

    [Theory]
    [InlineData("Busy", 0)]
    [InlineData(APIExceptionConstants.INVALID_CLID, 5)]
    public void A_login_is_tried_seven_times_and_the_player_told_between(string refusal, int restores)
    {
        rig.World.On<LoginRequest>(_ => new LoginResponse { ExpectedErrorKey = refusal });
        rig.World.On<RestoreRequest>(_ => new RestoreResponse { ExpectedErrorKey = "Busy" });
        Start();
        Assert.Equal((7, restores, 0), (Sent<LoginRequest>(), Sent<RestoreRequest>(), Sent<SyncRequest>()));
        Assert.Equal(Enumerable.Repeat("Busy", 5), rig.Network.Popups.Shown);
        Assert.Equal("credential", rig.Player.Clid);
    }

    [Fact]
    public void A_forgotten_credential_is_renewed_and_the_device_keeps_its_settings()
    {
        File.WriteAllText(rig.SaveFile, """{"Uid":"me","Clid":"old","Rcode":"ABCDEFGHIJKL","GameSettings":{"BgmVolume":0.9,"HideBulkTransfernUntilUTX":5},"CustomLongs":{"PlayTime":7}}""");
        var preferences = rig.Host.Part<Preferences>();
        preferences.SetString("selected-locale", "ja");
        preferences.SetString("NextAdvert-LoginBonus", "9");
        rig.World.On<LoginRequest>(x => x.Clid == "new" ? new LoginResponse { Session = "first" } : new() { ExpectedErrorKey = APIExceptionConstants.INVALID_CLID });
        rig.World.On<RestoreRequest>(x => new RestoreResponse { Uid = "me", Clid = "new", ClientVariables = new() { [ClientVariable.MenuCard] = x.RestoreCode! } });
        Start();

        var save = CommonUtils.Deserialize<LocalSaveData>(File.ReadAllText(rig.SaveFile))!;
        Assert.Equal(("new", 0.9f, 0, 0), (save.Clid, save.GameSettings!.BgmVolume, save.GameSettings.HideBulkTransfernUntilUTX, save.GetCustomLong("PlayTime", 0)));
        Assert.Equal("ABCDEFGHIJKL", save.GetClientVariable(ClientVariable.MenuCard, null));
        Assert.Equal(("ja", 1, false), (preferences.GetString("selected-locale"), preferences.GetInt("tos"), preferences.HasKey("NextAdvert-LoginBonus")));
        Assert.Equal(50, rig.Player.TotalStones);
    }

    [Fact]
    public void A_code_in_the_cloud_that_can_not_be_read_is_not_replaced()
    {
        var code = Path.Combine(Directory.CreateDirectory(rig.Host.Part<CloudFolder>().Path).FullName, "Nightlore");
        File.WriteAllText(code, "ABCDEFGHIJKL");
        File.Delete(rig.SaveFile);
        rig.World.On<CreateRequest>(_ => new CreateResponse { Uid = "another", Clid = "new", RCode = "LKJIHGFEDCBA" });
        using (File.Open(code, FileMode.Open, FileAccess.Read, FileShare.None))
            Start();
        Assert.Equal("another", rig.Player.Uid);
        Assert.Equal("ABCDEFGHIJKL", File.ReadAllText(code));
    }

    [Theory]
    [InlineData("deleted", "another", "")]
    [InlineData("soon deleted", "me", "AccountDeletionInProgress")]
    [InlineData("refused afterwards", "me", "Busy")]
    public void Not_every_login_leads_into_the_game(string account, string uid, string notices)
    {
        rig.Network.Popups.Confirms = false;
        rig.World.On<CreateRequest>(_ => new CreateResponse { Uid = "another", Clid = "new", RCode = "LKJIHGFEDCBA" });
        rig.World.On<LoginRequest>(_ => new LoginResponse { Session = "first", Deleted = account == "deleted", EraseAt = account == "soon deleted" ? rig.Clock.Seconds + 3600 : null });
        rig.World.On<SyncRequest>(_ => new SyncResponse { ExpectedErrorKey = "Busy" });
        Start();
        Assert.Equal(notices, string.Join(' ', rig.Network.Popups.Shown));
        Assert.Equal(account == "refused afterwards" ? 1 : 0, Sent<SyncRequest>());
        Assert.Contains($"\"Uid\":\"{uid}\"", File.ReadAllText(rig.SaveFile));
        Assert.Equal(uid == "another", File.Exists(rig.Network.PathOf("restore")));
    }
}

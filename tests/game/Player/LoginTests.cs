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
    [InlineData("Busy", null, "", 7, 0, "Busy")]
    [InlineData(APIExceptionConstants.INVALID_CLID, "Busy", "", 1, 0, "Busy")]
    [InlineData(APIExceptionConstants.INVALID_CLID, APIExceptionConstants.RESTORE_CODE_INVALID, "", 1, 0, "AccountUnknown")]
    [InlineData(APIExceptionConstants.INVALID_CLID, null, "Busy", 1, 1, "Busy")]
    [InlineData(APIExceptionConstants.INVALID_CLID, null, APIExceptionConstants.RESTORE_CODE_INVALID, 1, 1, "AccountUnknown")]
    [InlineData(APIExceptionConstants.INVALID_CLID, null, null, 2, 1, "AccountUnknown")]
    public void A_login_that_fails_is_told_once_and_changes_nothing(
        string refusal, string? refusedLook, string? refusedRestore, int logins, int restores, string notice)
    {
        rig.Network.Popups.Confirms = false;
        rig.World.On<LoginRequest>(_ => new LoginResponse { ExpectedErrorKey = refusal });
        rig.World.On<AccountsRequest>(_ => new AccountsResponse { ExpectedErrorKey = refusedLook });
        rig.World.On<RestoreRequest>(_ => new RestoreResponse { Uid = "me", Clid = "credential", ExpectedErrorKey = refusedRestore });
        var save = File.ReadAllText(rig.SaveFile);
        Start();
        Assert.Equal((logins, restores, 0), (Sent<LoginRequest>(), Sent<RestoreRequest>(), Sent<SyncRequest>()));
        Assert.Equal([notice], rig.Network.Popups.Shown);
        Assert.Equal(("me", "credential", "ABCDEFGHIJKL"), (rig.Player.Uid, rig.Player.Clid, rig.Player.RCode));
        Assert.Contains("\"Uid\":\"me\"", File.ReadAllText(rig.SaveFile));
    }

    [Fact]
    public void A_refused_credential_is_renewed_and_the_save_stays_whole()
    {
        File.WriteAllText(rig.SaveFile,
            """{"Uid":"me","Clid":"old","Rcode":"ABCDEFGHIJKL","GameSettings":{"BgmVolume":0.9,"HideBulkTransfernUntilUTX":5},"CustomLongs":{"PlayTime":7}}""");
        var preferences = rig.Host.Part<Preferences>();
        preferences.SetString("selected-locale", "ja");
        preferences.SetString("NextAdvert-LoginBonus", "9");
        rig.World.On<LoginRequest>(
            x => x.Clid == "new" ? new LoginResponse { Session = "first" } : new() { ExpectedErrorKey = APIExceptionConstants.INVALID_CLID });
        rig.World.On<RestoreRequest>(
            x => new RestoreResponse { Uid = "me", Clid = "new", ClientVariables = new() { [ClientVariable.MenuCard] = x.RestoreCode! } });
        Start();

        var save = CommonUtils.Deserialize<LocalSaveData>(File.ReadAllText(rig.SaveFile))!;
        Assert.Equal(("new", 0.9f, 5, 7),
            (save.Clid, save.GameSettings!.BgmVolume, save.GameSettings.HideBulkTransfernUntilUTX, save.GetCustomLong("PlayTime", 0)));
        Assert.Equal("ABCDEFGHIJKL", save.GetClientVariable(ClientVariable.MenuCard, null));
        Assert.Equal(("ja", "9"), (preferences.GetString("selected-locale"), preferences.GetString("NextAdvert-LoginBonus")));
        Assert.Equal(50, rig.Player.TotalStones);
    }

    [Fact]
    public void A_save_of_another_version_opens_with_all_that_is_known()
    {
        File.WriteAllText(rig.SaveFile, """
            {"Uid":"me","Clid":"credential","Rcode":"ABCDEFGHIJKL","Filters":{"Bag":["SSR"]},"Rankings":{"User":{"Regatta":1,"Arena":3},"Guild":{}},
            "CustomStrings":{"TutorialStatus":"90100","HomePeace":"1"},"CustomBools":{"IsFirstEvening":true}}
            """);
        Start();
        Assert.Equal("me", rig.Player.Uid);
        Assert.True(rig.Parts.Variables.IsInitialTutorialDone);
        Assert.Equal([new(UserLeaderboard.Arena, 3)], rig.Parts.Save.Data!.Rankings!.User);
        Assert.True(rig.Parts.Save.Data.GetCustomBool("IsFirstEvening", false));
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
    [InlineData("deleted", "another", "AccountErased")]
    [InlineData("soon deleted", "me", "AccountDeletionInProgress")]
    [InlineData("kept after all", "me", "AccountDeletionInProgress AccountDeletionUneraseSuccess")]
    [InlineData("refused afterwards", "me", "Busy")]
    public void Not_every_login_leads_into_the_game(string account, string uid, string notices)
    {
        rig.Network.Popups.Confirms = account == "kept after all";
        rig.World.On<CreateRequest>(_ => new CreateResponse { Uid = "another", Clid = "new", RCode = "LKJIHGFEDCBA" });
        rig.World.On<LoginRequest>(x => x.Uid == "another" ? new LoginResponse { Session = "second" } : new()
        {
            Session = account == "deleted" ? null : "first",
            Deleted = account == "deleted",
            EraseAt = account is "soon deleted" or "kept after all" ? rig.Clock.Seconds + 3600 : null,
        });
        rig.World.On<RestoreRequest>(x => new RestoreResponse { ExpectedErrorKey = x is { Unerase: true, RestoreCode: "ABCDEFGHIJKL" } ? null : "Busy" });
        if (account == "refused afterwards")
            rig.World.On<SyncRequest>(_ => new SyncResponse { ExpectedErrorKey = "Busy" });
        Start();
        Assert.Equal(notices, string.Join(' ', rig.Network.Popups.Shown));
        Assert.Equal(account is "refused afterwards" or "deleted" ? 1 : 0, Sent<SyncRequest>());
        Assert.Contains($"\"Uid\":\"{uid}\"", File.ReadAllText(rig.SaveFile));
        Assert.Equal(uid == "another", File.Exists(rig.Network.PathOf("restore")));
        Assert.Equal(uid == "another", File.Exists(rig.SaveFile + ".former1"));
    }
}

using Autofac;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>However an account is moved, and wherever the move is interrupted, the next start finds an account that belongs to the player.</summary>
public sealed class MovingTests : IDisposable
{
    private readonly PlayedGame game = new();
    private GalleryScene scene = null!;

    public void Dispose() => game.Dispose();

    private SDKService Device => game.Services.Resolve<SDKService>();

    [Fact]
    public void One_can_live_on_another_server_and_come_back()
    {
        StartAtHome();
        var (home, code) = (game.Player.Uid!, game.Player.RCode);
        game.Player.LocalSaveData!.SetCustomLong("seen here", 7);
        var settings = game.Player.LocalSaveData.GameSettings!;
        (settings.BgmVolume, settings.AdvancedSettings!.ArenaPlatoonOverride) = (0.9f, true);
        game.Await(Device.SetNotificationsAsync(areOn: true));
        Device.RemindOfCampus();
        game.Host.Part<Preferences>().SetInt("FullScreen", 1);
        GoTo("1 Region");
        // The device goes on telling, but not of the campus that was left.
        Assert.Equal((true, 1), (Device.NotificationsOn, game.Host.Part<Preferences>().GetInt("FullScreen")));
        var planned = game.Services.Resolve<ReminderSchedule>().Planned.Keys;
        Assert.NotEmpty(planned);
        Assert.DoesNotContain(SDKService.LOCAL_PUSH_CAMPUS_REWARD_FULL_ID, planned);
        var away = game.Player.Uid!;
        Assert.Equal((code, true, 2), (game.Player.RCode, away != home, game.Player.Shard));
        Assert.Equal((0.9f, false), SettingsHere());

        GoTo("0 Region");
        Assert.Equal((home, code, 1, 7), (game.Player.Uid, game.Player.RCode, game.Player.Shard, game.Player.LocalSaveData!.GetCustomLong("seen here", 0)));
        Assert.Equal((0.9f, true), SettingsHere());

        // The server has answered, and the game is killed before it has written anything.
        var restore = new RestoreRequest { Shard = 2, FromShard = 1, RestoreCode = code };
        Assert.Equal(away, Ask<RestoreResponse>(restore).Uid);
        game.Start();
        Assert.Contains(game.Player.Uid, new[] { home, away });
        Assert.Equal(code, game.Player.RCode);

        (float, bool) SettingsHere()
        {
            var here = game.Player.LocalSaveData!.GameSettings!;
            return (here.BgmVolume, here.AdvancedSettings!.ArenaPlatoonOverride);
        }
    }

    /// <summary>The connection breaks when the server has made the account, and comes back when the player has read so, or later.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_second_press_leads_to_an_account_whose_creation_was_not_answered(bool takesLong)
    {
        StartAtHome();
        var isBroken = false;
        game.Trouble = async (http, next) =>
        {
            if (http.Request.Path.Value!.EndsWith(nameof(CreateRequest)))
            {
                http.Response.Body = new MemoryStream();
                await next();
                isBroken = true;
            }
            if (isBroken)
                http.Abort();
            else
                await next();
        };
        Open("Settings", "More/Servers", "0 Server");
        scene.Click("1 Region");
        scene.Run(0.5);
        scene.Click("0 Server");
        Answer("Confirmation", "Buttons/Confirm");
        game.Until(() => scene.Has("Warning"));
        if (!takesLong)
            game.Trouble = null;
        Answer("Warning", "Confirm");
        scene.Run(3);
        game.Trouble = null;
        scene.Click("0 Server");
        game.Until(() => scene.Has("Confirmation"));
        Assert.Equal("Go There?", scene.Text("Confirmation/Content/Panel/Title"));
        Answer("Confirmation", "Buttons/Confirm");
        game.Until(() => GameLifetimeScope.FindFast()?.Container is not null && game.Player is { User: not null, Shard: 2 });
    }

    [Fact]
    public void An_account_that_moved_on_elsewhere_leaves_this_device_its_own_player()
    {
        game.Start();
        var (uid, code) = (game.Player.Uid, game.Player.RCode);
        var elsewhere = game.MeetSomebody();
        var other = game.Let<CreateResponse>(elsewhere, new CreateRequest { Account = code, Shard = 2 }).Uid!;
        game.Let<RestoreResponse>(elsewhere, new RestoreRequest { RestoreCode = code, Shard = 2 });
        game.Await(game.World.DoAsync(call =>
        {
            var player = call.PlayerOf(other);
            player.Profile.LastLogin += 60;
            player.Save();
        }));
        game.Start();
        Assert.Equal((uid, 1), (game.Player.Uid, game.Player.Shard));
        Assert.Contains(nameof(RestoreRequest), game.Asked);
    }

    [Fact]
    public void A_restore_code_opens_another_account_also_one_that_waits_to_be_erased()
    {
        game.Device = "other device";
        game.Start();
        var (uid, code) = (game.Player.Uid, game.Player.RCode!);
        Ask<AccountsResponse>(new AccountsRequest { RestoreCode = code, Erase = true });
        game.Device = "device";
        StartAtHome();
        var former = game.Player.Uid!;
        Open("Settings", "More/Restore", "Restore/Content");
        scene.Click("Own/Buttons/Copy");
        Assert.Equal(game.Player.RCode, game.Host.Part<Clipboard>().Text);

        Type("ABC");
        Answer("Warning", "Confirm");
        Type(string.Join(' ', code.ToLowerInvariant().Chunk(4).Select(static x => new string(x))));
        Answer("Confirmation", "Buttons/Confirm");
        Answer("Confirmation", "Buttons/Confirm");
        Answer("Warning", "Confirm");
        game.Until(() => game.Services.Resolve<PopupFactory>().AllPinnedPopups.Count > 0);
        // When the message appears, everything is already saved: the player may close the window now.
        Assert.Contains(uid!, File.ReadAllText(game.SaveFile));
        Assert.Contains(former, File.ReadAllText(game.SaveFile + ".former1"));
        game.Start();
        Assert.Equal((uid, code), (game.Player.Uid, game.Player.RCode));

        void Type(string typed)
        {
            scene.Click("Other/Field");
            scene.Key(Key.A, KeyModifiers.Control);
            scene.Type(typed);
            scene.Click("Other/Restore");
        }
    }

    private T Ask<T>(GameRequest request) where T : GameResponse, new()
    {
        var answer = game.Services.Resolve<INetworkService>().Do(request).FetchAsync<T>();
        game.Await(answer);
        return answer.Result!;
    }

    private void StartAtHome()
    {
        game.Start();
        scene = new(game.Host);
        game.ComeHome(scene);
        scene.Run(1);
    }

    private void Open(string door, string button, string screen)
    {
        scene.ClickDoor(door);
        game.Until(() => scene.Has(door + "/Content"));
        scene.Run(1);
        scene.Click(button);
        game.Until(() => scene.Has(screen));
        scene.Run(1);
    }

    private void GoTo(string region)
    {
        var former = game.Player.Uid;
        Open("Settings", "More/Servers", "0 Server");
        scene.Click(region);
        scene.Run(0.5);
        scene.Click("0 Server");
        Answer("Confirmation", "Buttons/Confirm");
        game.Until(() => GameLifetimeScope.FindFast()?.Container is not null && game.Player is { User: not null } player && player.Uid != former);
        game.ComeHome(scene);
        scene.Run(1);
    }

    private void Answer(string question, string button)
    {
        game.Until(() => scene.Has(question));
        scene.Run(1);
        scene.Click($"{question}/Content/Panel/{button}");
        game.Until(() => !scene.Has(question));
    }
}

using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class NetworkCacheTests : IDisposable
{
    private readonly NetworkRig rig = new();

    public NetworkCacheTests() => rig.Login();

    public void Dispose() => rig.Dispose();

    private bool Knows<REQ>(REQ request) where REQ : GameRequest => rig.Cache.TryFetchFromCache<REQ, GameResponse>(request, out _);

    private void Tell(GameResponse response) => rig.Incidentals.DispenseIncidentals(response);

    [Fact]
    public void Players_are_remembered_for_five_minutes_as_far_as_they_were_told_and_oneself_as_one_is()
    {
        Tell(new UserDataResponse
        {
            TotalPowers = new() { ["a"] = 7 },
            Incidentals = new() { Users = [new() { Uid = "a" }, new() { Uid = "b" }], Guilds = [new() { Gid = "g" }] }
        });

        Assert.True(Knows(new UserDataRequest { IDs = ["a", "b"] }));
        Assert.True(Knows(new UserDataRequest { IDs = ["a"], IncludeTotalPowers = true }));
        Assert.False(Knows(new UserDataRequest { IDs = ["a", "b"], IncludeTotalPowers = true }));
        Assert.False(Knows(new UserDataRequest { IDs = ["a"], IncludeMobPowers = true }));
        Assert.True(Knows(new GuildDataRequest { IDs = ["g"] }));
        Assert.False(Knows(new GuildDataRequest { IDs = ["g"], IncludeXp = true }));

        Tell(new UserDataResponse { TotalPowers = new() { ["me"] = 7 }, Incidentals = new() { Users = [new() { Uid = "me" }] } });
        Tell(new SyncResponse { Incidentals = new() { TotalPower = 8 } });
        Assert.True(rig.Cache.TryFetchFromCache<UserDataRequest, UserDataResponse>(new() { IDs = ["me"], IncludeTotalPowers = true }, out var own));
        Assert.Equal(8, own.TotalPowers!["me"]);

        rig.Clock.Advance(300);
        Assert.True(Knows(new UserDataRequest { IDs = ["a", "b"] }));
        rig.Clock.Advance(1);
        Assert.False(Knows(new UserDataRequest { IDs = ["a", "b"] }));
    }

    [Fact]
    public void Items_get_their_own_key_and_go_when_they_are_deleted_or_grow_old()
    {
        var ring = new AccessoryInstance { ModelType = "DragonRing" };
        var news = new Incidentals();
        news.AddAccessory("me", "ring1", ring);
        news.AddAccessory("you", "ring2", new());
        Tell(new SyncResponse { Incidentals = news });

        Assert.Equal("ring1", ring.ID);
        Assert.True(rig.Cache.TryFetchFromCache<CollectionItemsRequest, CollectionItemsResponse>(Ask("me", "ring1"), out var answer));
        Assert.Same(ring, answer.Incidentals.Accessories!["me"]["ring1"]);
        Assert.Null(answer.Incidentals.Mobs);
        Assert.False(Knows(Ask("me", "ring1", "ring3")));
        Assert.False(Knows(new CollectionItemsRequest { FetchAllOwn = true }));

        rig.Clock.Advance(301);
        Assert.False(Knows(Ask("you", "ring2")));
        Assert.True(Knows(Ask("me", "ring1")));

        news = new();
        news.AddDeletedThing("AccessoryItem", "ACC#me", "ring1");
        Tell(new SyncResponse { Incidentals = news });
        Assert.False(Knows(Ask("me", "ring1")));

        static CollectionItemsRequest Ask(string owner, params string[] ids) => new() { Accessories = new() { [owner] = [.. ids] } };
    }

    [Fact]
    public void A_package_is_asked_for_once()
    {
        rig.World.On<PackageRequest>(
            x => new PackageResponse { Incidentals = new() { Packages = x.Pkgs!.Where(y => y == "Gift").ToDictionary(y => y, _ => new PackagePayout()) } });
        var packages = new PackageService(rig.Network);
        var calls = rig.World.Calls.Count;

        Assert.NotNull(rig.Await(packages.GetPackageAsync("Gift")));
        Assert.NotNull(rig.Await(packages.GetPackageAsync("Gift")));
        Assert.Equal(calls + 1, rig.World.Calls.Count);
        Assert.Null(rig.Await(packages.GetPackageAsync("Unheard of")));
        Assert.DoesNotContain(rig.Log, x => x.Contains("cached response"));
    }

    [Fact]
    public void A_package_waits_for_the_login_that_is_under_way()
    {
        var login = new TaskCompletionSource<GameResponse>();
        rig.World.OnAsync<LoginRequest>(_ => login.Task);
        rig.World.On<PackageRequest>(_ => new PackageResponse { Incidentals = new() { Packages = new() { ["Gift"] = new() } } });
        var renewal = rig.Network.LoginAsync();
        var package = new PackageService(rig.Network).GetPackageAsync("Gift");
        rig.Run(0.1);
        Assert.DoesNotContain(nameof(PackageRequest), rig.World.Requests);

        login.SetResult(new LoginResponse { Session = "first" });
        Assert.NotNull(rig.Await(package));
        Assert.NotNull(rig.Await(renewal));
    }
}

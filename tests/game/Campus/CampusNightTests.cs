using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Campus;

public sealed class CampusNightTests : IDisposable
{
    private readonly ManualClock clock = new();

    public CampusNightTests() => Duskmere.Clock.Current = clock;

    public void Dispose() => Duskmere.Clock.Current = TimeProvider.System;

    [Fact]
    public void A_new_day_brings_an_open_camp_new_nights()
    {
        using var played = new PlayedScreen("CampusCamp");
        var (camp, shards) = (played.Top<CampusCampView>().ViewModel, played.Get<ShardService>());
        var free = camp.UsableStones;
        played.Game.Await(camp.CampWithStones());
        Assert.Equal(free - 1, camp.UsableStones);
        clock.Set(CommonUtils.DateTimeFromUTX(shards.UtxOfNextShardReset(played.Game.Player.Shard)).AddSeconds(1));
        played.Until(() => camp.UsableStones == free);
        Assert.Equal((1, 0), (camp.Stones.TicketsInUse, camp.StoneCost));
    }

    /// <summary>The first question may fail, since a device wakes before its network.</summary>
    [Fact]
    public void After_a_sleep_the_campus_asks_at_once_what_was_earned()
    {
        using var played = new PlayedScreen("Campus");
        played.Until(() => played.Current is CampusView { Controller: { IsInitialized: true } });
        played.Scene.Run(5);
        var (campus, asked) = (played.Get<CampusService>(), played.Game.Asked.Count(static x => x == nameof(CampusRequest)));
        var evening = campus.Capital.ToArray();
        played.Game.Unanswered = nameof(CampusRequest);
        clock.Advance(8 * 3600);
        played.Scene.Run(6);
        Assert.Equal(1, played.Game.Asked.Count(static x => x == nameof(CampusRequest)) - asked);
        played.Game.Unanswered = null;
        played.Scene.Run(32);
        played.Until(() => played.Game.Asked.Count(static x => x == nameof(CampusRequest)) == asked + 2);
        played.Scene.Run(1);
        Assert.NotEqual(evening, campus.Capital);
    }
}

using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The running war of the player's server, as somebody sees it who has just moved into a house.</summary>
[Gallery("War", "Screens")]
public class WarPage() : HouseScreenPage("War")
{
    /// <summary>A world that was made a moment ago makes up for the days before.</summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await base.HandAsync(services);
        var wars = services.Resolve<WarService>();
        for (var tries = 0; tries < 50; tries++)
        {
            if ((await wars.GetFullWarStateTreeAsync(wars.CreateWarArgs().Instance!))?[nameof(WarClient.UtcTimeOfNextPhase)]?.GetValue<long>() > services.Resolve<ITimeService>().Now.Ticks)
                break;
            await Wait.Seconds(0.1);
        }
        return [wars.CreateWarArgs()];
    }
}

[Gallery("WarEntry", "Screens")]
public sealed class WarEntryPage() : HouseScreenPage("WarEntry");

/// <summary>A castle of that war, or what lies behind it.</summary>
public abstract class WarCastlePage : WarPage
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        if (await base.OpenAsync(services) is not WarView { ViewModel: var war } view)
            return null;
        await Wait.Until(() => war.Map is not null && war.CurrentWarState is not null && war.WarDetails.CastleDetails.Count > 0);
        await ShowAsync(war, war.WarDetails.CastleDetails.Values.OrderByDescending(static x => x.PlayerOwned).ThenByDescending(static x => x.IsAttacked && x.DefendersCounter > 0).First().Id);
        return view;
    }

    protected abstract Task ShowAsync(WarViewModel war, string castle);
}

[Gallery("WarCastle", "Screens")]
public sealed class WarCastleDetailsPage : WarCastlePage
{
    protected override Task ShowAsync(WarViewModel war, string castle)
    {
        war.OnPlayerClickedCastle(castle);
        return Task.CompletedTask;
    }
}

[Gallery("WarPlatoons", "Screens")]
public sealed class WarPlatoonsPage : WarCastlePage
{
    protected override Task ShowAsync(WarViewModel war, string castle) => war.ShowPlayerDeploymentsForCastleAsync(castle);
}

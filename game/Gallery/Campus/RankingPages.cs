/*
 * Opens ranking and arena screens, with a character from the catalogue, the player's refill
 * progress or sample times.
 */
using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("CharactersRanking", "Screens")]
public sealed class CharactersRankingPage() : ScreenPage("CharactersRanking",
    static x => [x.Resolve<IModelContainerProvider<Monster>>().Get("CharCasAcademy")]);

[Gallery("ClusterArenaAddChallenges", "Screens")]
public sealed class ClusterArenaAddChallengesPage()
    : ScreenPage("ClusterArenaAddChallenges", static x => [x.Resolve<Refills>().Progress.GetValueOrDefault(RefillableCurrency.ClusterArena)]);

/// <summary>
/// Times are counted from now so they still lie ahead when handed over: 200,000 seconds is about
/// 2.3 days, 4,000 about 67 minutes.
/// </summary>
[Gallery("ClusterArenaRankings", "Screens")]
public sealed class ClusterArenaRankingsPage()
    : ScreenPage("ClusterArenaRankings", static _ => [CommonUtils.UnixTimeSeconds() + 200_000L, CommonUtils.UnixTimeSeconds() + 4_000L, 0L]);

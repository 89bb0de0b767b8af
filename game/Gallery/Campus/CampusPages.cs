/*
 * Opens the campus screens and the rank-up screen with fixed sample arguments. The classroom,
 * object and playroom pages each pass one name. The two earnings pages share SampleEarnings.Night,
 * so their figures agree.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("CampusClassroom", "Screens")]
public sealed class CampusClassroomPage() : ScreenPage("CampusClassroom", static _ => ["LanternHall"]);

[Gallery("CampusObject", "Screens")]
public sealed class CampusObjectPage() : ScreenPage("CampusObject", static _ => ["BrassFountain"]);

[Gallery("CampusPlayroom", "Screens")]
public sealed class CampusPlayroomPage() : ScreenPage("CampusPlayroom", static _ => ["PillowFort"]);

/// <summary>A night's earnings, for the screens that show them.</summary>
internal static class SampleEarnings
{
    /// <summary>
    /// Builds a new object at each read, so a screen that changes its earnings can't affect the
    /// other page. TimePassed is in seconds: 8 * 3600 = 28,800, or eight hours.
    /// </summary>
    public static CampusTimePayout Night => new()
    {
        Capital = [4210, 300, 0],
        CapitalIndex = 3,
        Inspiration = [96, 120, 0],
        InspirationIndex = 1,
        CampusRankXp = 8_400,
        ConquestRankXp = 21_350,
        TimePassed = 8 * 3600,
        Payout = new()
        {
            Currency = new() { [Constants.GOLD] = 82_400 },
            ImproveItems = new() { [ImproveItemName.ExpSeed] = 266, [ImproveItemName.BottledHistoryLight] = 1 },
            Tickets = new() { [Constants.ARCANE_LIGHT] = 3200, [Constants.EGG_WARMING_TICKET] = 5 },
        },
    };
}

[Gallery("CampusEarningsSmall", "Screens")]
public sealed class CampusEarningsSmallPage() : ScreenPage("CampusEarningsSmall", static _ => [SampleEarnings.Night]);

/// <summary>
/// Adds a list of character names and a long to the shared earnings; the L matters because boxed
/// arguments keep their exact type.
/// </summary>
[Gallery("CampusCampResult", "Screens")]
public sealed class CampusCampResultPage() : ScreenPage("CampusCampResult", static _ => [SampleEarnings.Night, new List<string> { "Wes", "Mor", "Lin" }, 8L]);

/// <summary>
/// Passes two neighbouring ranks as ints, a step of one.
/// </summary>
[Gallery("RankUp", "Screens")]
public sealed class RankUpPage() : ScreenPage("RankUp", static _ => [60, 61]);

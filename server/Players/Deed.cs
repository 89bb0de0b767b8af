namespace Nightlore.Server;

/// <summary>What players do, as missions, events and rankings count it. Handlers report it with <see cref="Player.Did"/>.</summary>
public enum Deed
{
    LogIn,
    /// <summary>Free and paid ones. Reported by <see cref="Player.Pay"/>.</summary>
    SpendStones,
    /// <summary>In specials that spin for a prize.</summary>
    SpendStonesOnSpins,
    Summon,
    /// <summary>Points of daily missions.</summary>
    EarnActivity,

    RaiseCharacterLevel,
    RaisePotential,
    /// <summary>With the better drinks, B and up.</summary>
    RaisePotentialWithDrinkB,
    /// <summary>With any drink.</summary>
    RaisePotentialWithDrink,
    RaisePeculiarity,
    RaisePostCardPeculiarity,
    RaiseSpiritLevel,
    ExchangeGem,
    AwakenPostCardWithDragonOrb,
    AwakenPostCardWithDivineOrb,
    SetLineup,

    ClimbTower,
    Investigate,
    FightArena,
    FightClusterArena,
    FightRaid,

    Camp,
    BuildFacility,
    RaiseFacility,
    RaiseReport,
    TouchCampusCat,
    VisitCampus,

    SendServerMessage,
    ChangeMessage,
    JoinGuild,
    VisitGuild,
    PhotographCat,
    Fish,

    /// <summary>The stars of the opponent.</summary>
    WinRaidStars,
}

namespace Nightlore.Server;

/// <summary>What a player has by name and number. Each is stored and told as one table.</summary>
public enum Stock
{
    Currencies,
    Tickets,
    Recipes,
    ImproveItems,
    AwkTokens,
    MaestroBrushTokens,
    Chests,
    /// <summary>In no socket.</summary>
    FreeGems,
    TotalGems,
    /// <summary>Awakenings done, by character and postcard.</summary>
    Awks,
    CharacterAffinity,
    /// <summary>Worn by nobody.</summary>
    CommonAccessories,
    CommonAccessoriesMax,
    /// <summary>Worn by nobody.</summary>
    CommonSubAccessories,
    CommonSubAccessoriesMax,
}

public sealed class Counts : Dictionary<string, long>;

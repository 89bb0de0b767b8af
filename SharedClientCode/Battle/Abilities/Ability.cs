namespace Brindle.Battle;

public sealed class Ability : Model
{
    /// <summary>Gives up the turn. It has no record of its own.</summary>
    public const string PASS_ABILITY = "Pass";

    /// <summary>The <see cref="AbilityConfig"/> that lists what it does.</summary>
    public string? Config { get; set; }

    /// <summary>Time units until the user's next turn, before its buffs change them.</summary>
    public int TUCost { get; set; }

    public int SpiritCost { get; set; }
    public int TeamSpiritCost { get; set; }

    /// <summary>Uses for each monster and battle; 0 is no limit.</summary>
    public int UseLimit { get; set; }

    public string? Targeting { get; set; }

    /// <summary>A monster condition that the user must meet.</summary>
    public string? UseCondition { get; set; }

    /// <summary>A monster condition that marks the targets it is recommended for.</summary>
    public string? RecommendCondition { get; set; }

    public DamageType DamageType { get; set; }
    public List<string>? BuffDescriptions { get; set; }
    public List<string>? Flags { get; set; }
    public string? AbilityAI { get; set; }

    /// <summary>The computer considers the lowest first.</summary>
    public int AIPriority { get; set; }

    public bool AutoExpand { get; set; }

    /// <summary>The text shown when it is used; without one, its description.</summary>
    public string? SelectedKey { get; set; }

    public bool HideBattleDescription { get; set; }

    public string DescriptionKey => Name + "Description";

    public string DamageTypeKey => DamageType + "Attacker";
}

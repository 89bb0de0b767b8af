namespace Duskmere;

/// <summary>A special whose spins count towards bonus packages.</summary>
public sealed class TimedCumulativeBonusPackage
{
    /// <summary>What every spin draws from.</summary>
    public string BasePackage { get; set; } = null!;

    /// <summary>Number of spins to the package that it earns.</summary>
    public Dictionary<int, string>? CumulativeBonuses { get; set; }

    public Dictionary<int, string>? OneTimeCumulativeBonuses { get; set; }
    public string Name { get; set; } = null!;
    public string LocalizeNameKey { get; set; } = null!;
    public int FreePerDay { get; set; }
    public int Spin1Cost { get; set; }
    public int Spin10Cost { get; set; }
    public long Start { get; set; }
    public long Stop { get; set; }
    public string Template { get; set; } = null!;
    public string ButtonSprite { get; set; } = null!;
    public bool Special { get; set; }
    public int Arrange { get; set; }
    public string? HomeShortcutSprite { get; set; }
    public string? CumulativeType { get; set; }
}

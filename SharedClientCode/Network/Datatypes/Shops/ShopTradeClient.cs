namespace Duskmere;

public sealed class ShopTradeClient
{
    public string Name { get; set; } = null!;
    public string Shop { get; set; } = null!;
    public string Template { get; set; } = null!;

    /// <summary>Package that is paid.</summary>
    public string Cost { get; set; } = null!;

    /// <summary>Package that is bought.</summary>
    public string Item { get; set; } = null!;

    /// <summary>Most purchases per period, 0 for no limit.</summary>
    public int Max { get; set; }

    public bool MaxIsMonthly { get; set; }
    public bool MaxIsDaily { get; set; }
    public int BonusThreshold { get; set; }
    public string? BonusPackage { get; set; }
    public List<int>? VipMaxOverride { get; set; }
    public string? PackTemplate { get; set; }

    /// <summary>Content name to weight.</summary>
    public Dictionary<string, int>? PackRandomChoices { get; set; }

    public int Arrange { get; set; }
}

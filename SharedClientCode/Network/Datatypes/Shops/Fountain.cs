namespace Duskmere;

/// <summary>Rewards that are paid for one after another.</summary>
public sealed class Fountain
{
    public string Name { get; set; } = null!;

    /// <summary>The price of each step, in stones.</summary>
    public List<int> InvestmentSteps { get; set; } = [];

    /// <summary>The next step to pay; their number when all are paid.</summary>
    public int CurrentStep { get; set; }
}

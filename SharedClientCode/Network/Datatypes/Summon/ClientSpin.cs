namespace Duskmere;

/// <summary>One way to summon on a banner.</summary>
public sealed class ClientSpin
{
    public int Cost { get; set; }
    public string Currency { get; set; } = null!;

    /// <summary>Number of summons.</summary>
    public int Count { get; set; }

    public bool PaidStonesOnly { get; set; }

    /// <summary>Ticket that pays for the spin instead.</summary>
    public string? TicketSubstitute { get; set; }

    public int TicketSubstituteCount { get; set; }

    /// <summary>Above 0: a guaranteed spin that costs progress instead of money.</summary>
    public int VIPGoal { get; set; }

    public int VIPGoalProgress { get; set; }
}

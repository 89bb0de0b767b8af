namespace Duskmere;

public sealed class WarAssignCommand
{
    public string PlatoonKey { get; set; } = null!;
    public string Castle { get; set; } = null!;

    /// <summary>Joins the attackers, else the defenders.</summary>
    public bool Attack { get; set; }
}

namespace Duskmere;

public sealed class WarReorderCommand
{
    public string Castle { get; set; } = null!;
    public string PlatoonKey { get; set; } = null!;

    /// <summary>Places to move, up or down.</summary>
    public int Delta { get; set; }
}

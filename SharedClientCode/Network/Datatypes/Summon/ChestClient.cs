namespace Duskmere;

public sealed class ChestClient
{
    public string Name { get; set; } = null!;

    /// <summary>Ticket that opens the chest; none needed without it.</summary>
    public string? Key { get; set; }

    public PackageOdds? PackageOdds { get; set; }

    public string ImageAddress => "FS" + Name;

    public string NameKey => Name + "Name";
}

namespace Duskmere;

/// <summary>Settings of a room. In an update, what is absent stays as it is.</summary>
public sealed class RaidCreateValues
{
    public string Name { get; set; } = null!;
    public long? MinPower { get; set; }

    [Secret]
    public int? Password { get; set; }
}

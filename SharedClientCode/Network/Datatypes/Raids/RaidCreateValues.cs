namespace Duskmere;

/// <summary>Settings of a room. In an update, null keeps the present value.</summary>
public sealed class RaidCreateValues
{
    public string Name { get; set; } = null!;
    public long? MinPower { get; set; }

    [Secret]
    public int? Password { get; set; }
}

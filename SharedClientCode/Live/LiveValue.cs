namespace Duskmere;

/// <summary>The answer to a read: a value of the kind that was asked for, nothing under the key, or an error.</summary>
public sealed class LiveValue
{
    public bool Hit { get; set; }
    public string? Error { get; set; }

    /// <summary>A list in its order, or the members of a set.</summary>
    public List<byte[]>? Items { get; set; }

    public Dictionary<string, byte[]>? Fields { get; set; }
    public byte[]? Value { get; set; }
}

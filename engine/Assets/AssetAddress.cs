namespace Nightlore.Engine;

/// <summary>
/// The name by which an asset is requested: a file, or one part of it as in `Thumbnails/Cat.png[Square]`.
/// Folder and extension may be left out.
/// </summary>
public readonly record struct AssetAddress(string File, string Part)
{
    public static AssetAddress Parse(string address)
    {
        var open = address.IndexOf('[');
        return open > 0 && address.EndsWith(']') ? new(address[..open], address[(open + 1)..^1]) : new(address, "");
    }

    public override string ToString() => Part.Length == 0 ? File : $"{File}[{Part}]";
}

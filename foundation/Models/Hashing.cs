namespace Brindle;

public static class Hashing
{
    /// <summary>32-bit FNV-1a that mixes in each UTF-16 code unit as a whole.</summary>
    public static int FNV1a(string value)
    {
        var hash = 2166136261;
        foreach (var unit in value)
            hash = unchecked((hash ^ unit) * 16777619);
        return unchecked((int)hash);
    }
}

/*
 * Addresses something in an inventory by category and key, compared by value. Equals and
 * GetHashCode both leave out Extra, so keys that differ in it alone find the same dictionary
 * entry; change the two together.
 */
namespace Duskmere;

public readonly struct InventoryKey(string? category, string? key, object? extra = null) : IInventoryKey, IEquatable<InventoryKey>
{
    public string? Category { get; } = category;

    public string? Key { get; } = key;

    /// <summary>Travels along and makes no difference to what the key addresses.</summary>
    public object? Extra { get; } = extra;

    public static bool operator ==(InventoryKey left, InventoryKey right) => left.Equals(right);

    public static bool operator !=(InventoryKey left, InventoryKey right) => !left.Equals(right);

    /// <summary>
    /// A default value has neither part and is refused, as is an empty string in either.
    /// </summary>
    public bool IsValid() => !string.IsNullOrEmpty(Category) && !string.IsNullOrEmpty(Key);

    public bool Equals(InventoryKey other) => Category == other.Category && Key == other.Key;

    public override bool Equals(object? obj) => obj is InventoryKey other && Equals(other);

    public override int GetHashCode() => HashCode.Combine(Category, Key);

    public override string ToString() => $"{Category}:{Key}";
}

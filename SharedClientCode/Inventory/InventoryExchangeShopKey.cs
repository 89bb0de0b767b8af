/*
 * Addresses one trade of one shop by value, with the shop's name as the key and a fixed category.
 * Equality and hash take in the trade too, so two trades of one shop stay apart in a dictionary or
 * set.
 */
namespace Duskmere;

/// <summary>One trade of an exchange shop.</summary>
public readonly struct InventoryExchangeShopKey(string? shopName, string? trade) : IInventoryKey, IEquatable<InventoryExchangeShopKey>
{
    /// <summary>
    /// Not set on a default value, which IsValid therefore refuses.
    /// </summary>
    public string? Category { get; } = "Shop";

    public string? Key { get; } = shopName;

    public string? Trade { get; } = trade;

    public static bool operator ==(InventoryExchangeShopKey left, InventoryExchangeShopKey right) => left.Equals(right);

    public static bool operator !=(InventoryExchangeShopKey left, InventoryExchangeShopKey right) => !left.Equals(right);

    public bool IsValid() => !string.IsNullOrEmpty(Category) && !string.IsNullOrEmpty(Key) && !string.IsNullOrEmpty(Trade);

    public bool Equals(InventoryExchangeShopKey other) => Category == other.Category && Key == other.Key && Trade == other.Trade;

    public override bool Equals(object? obj) => obj is InventoryExchangeShopKey other && Equals(other);

    public override int GetHashCode() => HashCode.Combine(Category, Key, Trade);
}

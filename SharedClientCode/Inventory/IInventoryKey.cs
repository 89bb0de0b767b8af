namespace Duskmere;

/// <summary>Addresses one thing a player holds: "Currencies" and "Gold", "Tickets" and a ticket's name.</summary>
public interface IInventoryKey
{
    string? Category { get; }

    string? Key { get; }

    bool IsValid();
}

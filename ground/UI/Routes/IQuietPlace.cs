namespace Nightlore;

/// <summary>On screens where the player stands between two deeds: whatever is new can be told there.</summary>
public interface IQuietPlace
{
    /// <summary>The player came for something else, which comes first.</summary>
    bool IsBusy => false;
}

namespace Nightlore;

/// <summary>On screens where the player stands between two deeds: whatever is new can be told there.</summary>
public interface IQuietPlace;

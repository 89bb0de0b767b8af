namespace Nightlore.Server;

/// <summary>A conflict that is found before the transaction ends: others have changed what it has read. It begins again.</summary>
internal sealed class StaleSnapshotException() : Exception("The world has changed while somebody looked at it.");

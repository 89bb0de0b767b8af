namespace Nightlore.Server;

/// <summary>Others have changed what a transaction has read, before it asked the file for more: it begins anew.</summary>
internal sealed class OutrunException() : Exception("The world has changed while somebody looked at it.");

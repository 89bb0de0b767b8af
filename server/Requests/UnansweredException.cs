namespace Nightlore.Server;

/// <summary>The server knows the request, but not what it asks for.</summary>
public sealed class UnansweredException(string what) : Exception($"This world has no answer to {what}.");

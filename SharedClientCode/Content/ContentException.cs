namespace Duskmere;

/// <summary>A mistake in a content file. The message is for the author of the file.</summary>
public sealed class ContentException(string message, Exception? cause = null) : Exception(message, cause);

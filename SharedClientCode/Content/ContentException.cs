namespace Duskmere;

/// <summary>A mistake in a content file, told to the one who writes the file.</summary>
public sealed class ContentException(string message, Exception? cause = null) : Exception(message, cause);

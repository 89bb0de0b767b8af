namespace Nightlore;

/// <summary>Improving characters and their equipment.</summary>

namespace Nightlore.Engine;

/// <summary>Enter goes on here, as in a story: whoever comes back from a popup stands on none of its buttons.</summary>
public interface IGoesOn;

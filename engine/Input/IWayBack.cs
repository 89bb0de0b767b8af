namespace Nightlore.Engine;

/// <summary>Marks a button that does the same as Escape: Tab reaches it, but doesn't begin with it.</summary>
public interface IWayBack;

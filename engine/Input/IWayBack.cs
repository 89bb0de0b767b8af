namespace Nightlore.Engine;

/// <summary>On a button that does what Escape does: Tab comes here, but doesn't begin here.</summary>
public interface IWayBack;

namespace Nightlore.Engine;

/// <summary>Enter continues here, as in a story: after a popup closes, none of its buttons is selected.</summary>
public interface IGoesOn;

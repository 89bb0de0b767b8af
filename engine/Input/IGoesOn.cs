namespace Nightlore.Engine;

/// <summary>Marks a place where Enter continues, as in a story: after a popup closes, none of its buttons is selected.</summary>
public interface IGoesOn;

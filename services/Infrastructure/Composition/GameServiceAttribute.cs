namespace Nightlore;

/// <summary>One for the whole game, found as itself and as each of its interfaces. Nothing else has to be written for it.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GameServiceAttribute : Attribute;

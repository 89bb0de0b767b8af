namespace Duskmere;

/// <summary>The first summon, which a new player may repeat.</summary>
public sealed class RerollableSummonRequest : GameRequest;

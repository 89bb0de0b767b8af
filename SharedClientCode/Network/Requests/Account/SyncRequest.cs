namespace Duskmere;

public sealed class SyncRequest : GameRequest
{
    /// <summary>Just the counters. Otherwise everything that the player owns comes along.</summary>
    public bool OnlyBubbles { get; set; }
}

namespace Nightlore;

/// <summary>What the player chose when a battle was over.</summary>
public enum BattleNavigationOption
{
    /// <summary>Another screen, which is open already.</summary>
    None,
    Continue,
    Replay,
    Retry,
}

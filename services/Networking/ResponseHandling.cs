namespace Nightlore;

/// <summary>What a request does to the screen while it runs and when it fails.</summary>
[Flags]
public enum ResponseHandling
{
    None = 0,

    /// <summary>The player can't touch anything meanwhile.</summary>
    BlockInput = 1,

    /// <summary>A failure is shown to the player, and its side effects are left out.</summary>
    ShowError = 2,
}

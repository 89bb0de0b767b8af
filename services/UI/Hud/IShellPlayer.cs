using Duskmere;

namespace Nightlore;

/// <summary>What the shell shows and asks of the signed-in player.</summary>
public interface IShellPlayer
{
    int Rank { get; }

    /// <summary>The way to the next rank, from 0 to 1.</summary>
    float ExpFill { get; }
    string CustomName { get; }

    /// <summary>The character on the player's picture; empty when none was chosen.</summary>
    string Icon { get; }
    long TotalPower { get; }

    /// <summary>It refills by itself.</summary>
    long Stamina { get; }

    /// <summary>The code that restores the account. It must never be typed where others read.</summary>
    string? RCode { get; }
    bool IsInitialTutorialDone { get; }
    GameReviewPromptStatus? GameReviewPromptStatus { get; set; }
}

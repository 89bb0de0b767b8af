using Duskmere;

namespace Nightlore;

/// <summary>The player wants to summon on a banner.</summary>
/// <param name="BannerDetails">The banner.</param>
/// <param name="SpinIndex">Which of its spins.</param>
/// <param name="ClientSpin">That spin.</param>
/// <param name="OnSummonFinished">Told after a summon that worked, with whether the spin has come to its limit.</param>
/// <param name="UseTickets">Pays with the spin's tickets.</param>
/// <param name="SummonConfirmationTitle">The key of a text, as the next two.</param>
/// <param name="SummonConfirmationMessage">What is asked.</param>
/// <param name="SummonConfirmationWarning">With it the question can't be silenced.</param>
public sealed record SummonMessage(
    BannerDetails BannerDetails, int SpinIndex, ClientSpin ClientSpin, Action<bool>? OnSummonFinished, bool UseTickets,
    string SummonConfirmationTitle, string SummonConfirmationMessage, string? SummonConfirmationWarning)
{
    public string Banner { get; } = BannerDetails.Name!;
}

/// <summary>The player pays with tickets from now on, or no longer.</summary>
public sealed record SummonSettingsMessage(bool UseTickets);

/// <param name="Banner">Its name.</param>
/// <param name="OnClaimed">Run once the present is there.</param>
public sealed record ClaimBannerFreePackageMessage(string Banner, Action? OnClaimed);

/// <summary>The player has seen enough guests, except the rarest.</summary>
public sealed class SkipNonSSRMessage;

using Duskmere;

namespace Nightlore;

/// <summary>Asks the summon screen for a summon.</summary>
/// <param name="BannerDetails">The banner.</param>
/// <param name="SpinIndex">The index of the banner's spin.</param>
/// <param name="ClientSpin">The spin at that index.</param>
/// <param name="OnSummonFinished">Called after a successful summon; the argument is whether the spin has reached its limit.</param>
/// <param name="UseTickets">Whether the player pays with the spin's tickets.</param>
/// <param name="SummonConfirmationTitle">The key of the question's title.</param>
/// <param name="SummonConfirmationMessage">The key of the question.</param>
/// <param name="SummonConfirmationWarning">The key of a warning. If it is set, the question can't be switched off.</param>
public sealed record SummonMessage(
    BannerDetails BannerDetails, int SpinIndex, ClientSpin ClientSpin, Action<bool>? OnSummonFinished, bool UseTickets,
    string SummonConfirmationTitle, string SummonConfirmationMessage, string? SummonConfirmationWarning)
{
    public string Banner { get; } = BannerDetails.Name!;
}

/// <summary>Sent when the player has switched between tickets and stones.</summary>
public sealed record SummonSettingsMessage(bool UseTickets);

/// <param name="Banner">The banner's name.</param>
/// <param name="OnClaimed">Called when the player has the present.</param>
public sealed record ClaimBannerFreePackageMessage(string Banner, Action? OnClaimed);

/// <summary>Sent when the player skips all guests but the rarest.</summary>
public sealed class SkipNonSSRMessage;

namespace Nightlore;

/// <summary>What comes by itself at home comes one at a time: after each, the player has some minutes of play to themselves, or the rest of the evening.</summary>
[GameService]
public sealed class HomePeace(PlayTime played, PlayerProfile player)
{
    private const int Minutes = 10;

    /// <summary>Then one door after the other is opened.</summary>
    private const int MinutesOnFirstEvening = 4;

    private long until;

    public bool IsOver => played.Minutes >= until;

    public void Begin() => until = played.Minutes + (player.IsFirstEvening ? MinutesOnFirstEvening : Minutes);
}

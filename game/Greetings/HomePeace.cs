namespace Nightlore;

/// <summary>After anything that came by itself at home, nobody introduces or asks anything for some minutes of play.</summary>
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

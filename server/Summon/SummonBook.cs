using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's summons, and the bonuses for them.</summary>
public sealed class SummonBook
{
    private const int Longest = 50;

    /// <summary>Summons since the last guaranteed one.</summary>
    public int Progress { get; set; }

    /// <summary>The latest first.</summary>
    public List<SummonHistoryResponseItem> History { get; set; } = [];

    public void Write(List<string> guests, long now)
    {
        History.Insert(0, new() { When = now, Types = guests });
        if (History.Count > Longest)
            History.RemoveAt(Longest);
    }
}

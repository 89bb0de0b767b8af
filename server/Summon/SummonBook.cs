using Duskmere;

namespace Nightlore.Server;

/// <summary>What a player has drawn, and what that has earned.</summary>
public sealed class SummonBook
{
    private const int Longest = 50;

    /// <summary>Since the last guest who was sure to come.</summary>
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

using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One page of line-ups while a screen shows it, with everybody who stands in none.</summary>
public sealed partial class TeamDetails : ObservableObject
{
    [ObservableProperty] private List<PlatoonLineupInstanceDetails> lineups = [];

    /// <summary>The sum of the line-ups.</summary>
    [ObservableProperty] private long power;

    /// <summary>Those who stand in no line-up.</summary>
    [ObservableProperty] private List<MonsterInstanceDetails> subs = [];

    /// <summary>Powers that the server told of another player's characters, by name.</summary>
    [ObservableProperty] private Dictionary<string, long>? overrideMobPowers;

    /// <summary>What the line-ups are saved as.</summary>
    public PlatoonPage? Page { get; private set; }

    /// <summary>In all line-ups together.</summary>
    public int MobCount { get; private set; }

    public void SetPlatoonPage(PlatoonPage page) => Page = page;

    public void SetSubs(IEnumerable<MonsterInstanceDetails> characters) => Subs = [.. characters];

    public void SetLineups(IEnumerable<PlatoonLineupInstanceDetails> all)
    {
        Lineups = [.. all];
        foreach (var lineup in Lineups)
            lineup.UpdatePower();
        Power = Lineups.Sum(static x => x.Power);
        MobCount = Lineups.Sum(static x => x.MobCount);
    }

    public void AddLineupDetail(PlatoonLineupInstanceDetails lineup) => Lineups.Add(lineup);
}

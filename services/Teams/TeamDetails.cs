using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// One page of line-ups while a screen shows it, with all characters that are in none. A character is in one place only, and the page
/// that is saved follows every edit. Lists are replaced where something in them has changed, so that widgets hear of it.
/// </summary>
public sealed partial class TeamDetails : ObservableObject
{
    public const int CHIBI_MAX = 4;

    [ObservableProperty] private List<PlatoonLineupInstanceDetails> lineups = [];

    /// <summary>Small figures that the player has given a place. They aren't saved.</summary>
    [ObservableProperty] private List<MonsterInstanceDetails?> chibis = [.. new MonsterInstanceDetails?[CHIBI_MAX]];

    /// <summary>The sum of the line-ups.</summary>
    [ObservableProperty] private long power;

    /// <summary>The characters in no line-up.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(SubsSelectionCount))] private List<MonsterInstanceDetails> subs = [];

    /// <summary>Powers that the server sent for another player's characters, by name.</summary>
    [ObservableProperty] private Dictionary<string, long>? overrideMobPowers;

    /// <summary>The place that was tapped first.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(SubSelectedIndex), nameof(PlatoonSelectedIndex), nameof(ChibiSelectedIndex))]
    private TeamSelection selection = TeamSelection.None;

    /// <summary>The character at the tapped place.</summary>
    public MonsterInstanceDetails? Selected { get; set; }

    /// <summary>What the line-ups are saved as.</summary>
    public PlatoonPage? Page { get; private set; }

    /// <summary>In all line-ups together.</summary>
    public int MobCount => Lineups.Sum(static x => x.MobCount);

    public int RowsFilled => Lineups.Count(static x => x.MobCount == PlatoonUtility.Characters);
    public int PlatoonSelectionCount => Lineups.Count * PlatoonUtility.Characters;
    public int SubsSelectionCount => Subs.Count;
    public int ChibiSelectionCount => Math.Min(Chibis.Count, CHIBI_MAX);
    public int SubSelectedIndex => SelectionFor(SelectionGroupType.Subs).Index;
    public int PlatoonSelectedIndex => SelectionFor(SelectionGroupType.Platoon).Index;
    public int ChibiSelectedIndex => SelectionFor(SelectionGroupType.Chibi).Index;

    public bool CanClearAll => Lineups.Exists(static x => !x.Locked && x.MobCount > 0);
    public bool CanFillAll => Subs.Count > 0 && Lineups.Exists(static x => x.AvailableSpotsCount > 0);
    public bool CanMoveBoyToSubs => GetPlatoonSelection(out var lineup, out var slot) && !Lineups[lineup].Locked && !Lineups[lineup].IsEmptyAt(slot);

    /// <summary>A place is marked, and not in a locked line-up.</summary>
    public bool HasOpenPlace => GetPlatoonSelection(out var lineup, out _) && !Lineups[lineup].Locked;

    public void SetPlatoonPage(PlatoonPage page) => Page = page;

    public void SetSubs(IEnumerable<MonsterInstanceDetails> characters) => Subs = [.. characters];

    public void SetLineups(IEnumerable<PlatoonLineupInstanceDetails> all)
    {
        Lineups = [.. all];
        foreach (var lineup in Lineups)
            lineup.UpdatePower();
        SumUp();
    }

    public void AddLineupDetail(PlatoonLineupInstanceDetails lineup) => Lineups.Add(lineup);

    /// <summary>A place that is there no more counts as none.</summary>
    public TeamSelection GetValidSelection(TeamSelection chosen)
    {
        var count = chosen.Group switch
        {
            SelectionGroupType.Platoon => PlatoonSelectionCount,
            SelectionGroupType.Subs => SubsSelectionCount,
            SelectionGroupType.Chibi => ChibiSelectionCount,
            _ => 0,
        };
        return chosen.Index >= 0 && chosen.Index < count ? chosen : TeamSelection.None;
    }

    public TeamSelection SelectionFor(SelectionGroupType group) => Selection.Group == group ? GetValidSelection(Selection) : TeamSelection.None;

    public bool GetPlatoonSelection(out int lineup, out int slot)
    {
        PlatoonUtility.FromIndex(PlatoonSelectedIndex, out lineup, out slot);
        return lineup >= 0;
    }

    public MonsterInstanceDetails? GetCharacter1D(int index)
    {
        PlatoonUtility.FromIndex(index, out var lineup, out var slot);
        return Lineups.ElementAtOrDefault(lineup)?.GetInstanceDetails(slot);
    }

    public bool CanSwapLineups(int a, int b) => IsLineup(a) && IsLineup(b);

    public bool CanClear(int lineup) => IsLineup(lineup) && !Lineups[lineup].Locked && Lineups[lineup].MobCount > 0;

    public bool CanFill(int lineup) => Subs.Count > 0 && IsLineup(lineup) && Lineups[lineup].AvailableSpotsCount > 0;

    /// <summary>The line-up's power, and with it the team's.</summary>
    public void UpdateLineupPowerDetails(int lineup)
    {
        Lineups[lineup].UpdatePower();
        SumUp();
    }

    partial void OnOverrideMobPowersChanged(Dictionary<string, long>? value)
    {
        if (value is null)
            return;
        foreach (var lineup in Lineups)
        {
            foreach (var character in lineup.Instances)
            {
                if (character is not null && value.TryGetValue(character.ModelType, out var told))
                    character.OverridePower = told;
            }
            lineup.UpdatePower();
        }
        SumUp();
    }

    private bool IsLineup(int index) => index >= 0 && index < Lineups.Count;

    private bool IsOpenSlot(int lineup, int slot) => IsLineup(lineup) && !Lineups[lineup].Locked && slot is >= 0 and < PlatoonUtility.Characters;

    private void SumUp() => Power = Lineups.Sum(static x => x.Power);
}

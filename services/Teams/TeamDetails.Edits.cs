using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Everything that moves characters. A locked line-up keeps its members; only as a whole it can change its place.</summary>
public sealed partial class TeamDetails
{
    /// <summary>The lock moves along.</summary>
    public void SwapLineups(int a, int b)
    {
        if (!CanSwapLineups(a, b))
            return;
        (Lineups[a], Lineups[b]) = (Lineups[b], Lineups[a]);
        ResetSelectionIfAffectedByChangedLineup(a);
        ResetSelectionIfAffectedByChangedLineup(b);
        foreach (var lineup in (int[])[a, b])
        {
            UpdateLineupPowerDetails(lineup);
            UpdatePageLineup(lineup);
            UpdatePageWithLineupLock(lineup, Lineups[lineup].Locked);
        }
        Lineups = [.. Lineups];
    }

    public void SwapBetweenLineups(int lineupA, int slotA, int lineupB, int slotB, ChibiService? chibiService, IAssetScope? scope)
    {
        if (!IsOpenSlot(lineupA, slotA) || !IsOpenSlot(lineupB, slotB))
            return;
        var (a, b) = (Lineups[lineupA], Lineups[lineupB]);
        Speak(a.GetInstanceDetails(slotA), chibiService, scope);
        (a.Instances[slotA], b.Instances[slotB]) = (b.Instances[slotB], a.Instances[slotA]);
        foreach (var lineup in (int[])[lineupA, lineupB])
        {
            UpdateLineupPowerDetails(lineup);
            UpdatePageLineup(lineup);
            Lineups[lineup].Instances = [.. Lineups[lineup].Instances];
        }
        Lineups = [.. Lineups];
    }

    /// <summary>The character that was there becomes a substitute.</summary>
    public void MoveSubToLineup(int sub, int lineup, int slot, ChibiService? chibiService, IAssetScope? scope)
    {
        if (!IsOpenSlot(lineup, slot))
            return;
        var (target, coming) = (Lineups[lineup], Subs[sub]);
        var leaving = target.GetInstanceDetails(slot);
        var places = target.Instances.ToArray();
        places[slot] = coming;
        Subs.RemoveAt(sub);
        if (leaving is not null)
            Subs.Add(leaving);
        target.Instances = places;
        UpdatePageLineup(lineup);
        UpdateLineupPowerDetails(lineup);
        Lineups = [.. Lineups];
        RefreshSubs();
        Speak(coming, chibiService, scope);
    }

    /// <summary>The marked character leaves the line-up.</summary>
    public void MoveBoyToSubs()
    {
        if (!GetPlatoonSelection(out var lineup, out var slot))
            return;
        ResetSelection();
        var left = Lineups[lineup];
        if (left.Locked || left.GetInstanceDetails(slot) is not { } leaving)
            return;
        var places = left.Instances.ToArray();
        places[slot] = null;
        left.Instances = places;
        UpdatePageLineup(lineup);
        UpdateLineupPowerDetails(lineup);
        Subs.Add(leaving);
        Lineups = [.. Lineups];
        RefreshSubs();
    }

    public bool Clear(int lineup)
    {
        if (!CanClear(lineup))
            return false;
        Empty(lineup);
        ResetSelectionIfAffectedByChangedLineup(lineup);
        UpdatePageWithClearedLineup(lineup);
        Lineups = [.. Lineups];
        Subs = [.. Subs];
        return true;
    }

    public void ClearAll()
    {
        for (var i = 0; i < Lineups.Count; i++)
        {
            if (!Lineups[i].Locked)
                Empty(i);
        }
        ShowAll();
    }

    public void Lock(int lineup, bool enable)
    {
        if (!IsLineup(lineup))
            return;
        UpdatePageWithLineupLock(lineup, enable);
        if (Lineups[lineup].Locked == enable)
            return;
        Lineups[lineup].Locked = enable;
        if (enable)
            ResetSelectionIfAffectedByChangedLineup(lineup);
        Lineups = [.. Lineups];
    }

    public void ToggleLock(int lineup) => Lock(lineup, !Lineups[lineup].Locked);

    /// <summary>The strongest substitutes take the free places of one line-up.</summary>
    public bool Fill(int lineup)
    {
        if (!CanFill(lineup))
            return false;
        var pool = StrongestFirst(Subs);
        Place(pool, lineup);
        ResetSelectionIfAffectedByChangedLineup(lineup);
        UpdatePageLineup(lineup);
        Lineups = [.. Lineups];
        Subs = pool;
        RefreshSubs();
        return true;
    }

    /// <summary>The strongest substitutes take all free places, from the first line-up on.</summary>
    public bool FillAll(ChibiService? chibiService, IAssetScope? scope)
    {
        if (Subs.Count == 0)
            return false;
        var pool = StrongestFirst(Subs);
        var placed = 0;
        for (var i = 0; i < Lineups.Count && pool.Count > 0; i++)
        {
            if (!Lineups[i].Locked)
                placed += Place(pool, i);
        }
        Subs = [.. pool];
        ShowAll();
        Speak(Lineups.FirstOrDefault()?.GetInstanceDetails(0), chibiService, scope);
        return placed > 0;
    }

    /// <summary>The characters that begin a fight. The others step in when one falls.</summary>
    public List<MonsterInstanceDetails> FindFront() => [.. (FindFirst()?.Instances ?? []).OfType<MonsterInstanceDetails>().Take(BattleTeam.ACTIVE_TEAM_SIZE)];

    /// <summary>True when a substitute, or a later member of an unlocked line-up, is stronger than one of the characters who begin.</summary>
    public bool HasStrongerBehind()
    {
        if (FindFirst() is not { Locked: false })
            return false;
        var front = FindFront();
        return Lineups.Where(static x => !x.Locked).SelectMany(static x => x.Instances).OfType<MonsterInstanceDetails>().Concat(Subs)
            .Except(front).Any(x => x.Power > front.Min(static y => y.Power));
    }

    private PlatoonLineupInstanceDetails? FindFirst() => Lineups.Find(static x => x.MobCount > 0);

    /// <summary>Fills all unlocked line-ups anew: the strongest characters in the first one, and so on.</summary>
    public void OptimizeAll(ChibiService? chibiService, IAssetScope? scope)
    {
        for (var i = 0; i < Lineups.Count; i++)
        {
            if (!Lineups[i].Locked)
                Empty(i);
        }
        FillAll(chibiService, scope);
    }

    public void SortSubstitutions() => RefreshSubs();

    /// <summary>The selected substitute stays selected at its new place.</summary>
    public void RefreshSubs()
    {
        var chosen = Selection.Group == SelectionGroupType.Subs ? Selected : null;
        Subs = [.. Subs.Order(MonsterInstanceDetails.CreateDefaultSorter())];
        if (chosen is null)
            return;
        if (Subs.IndexOf(chosen) is >= 0 and var index)
            Selection = TeamSelection.SelectSub(index);
        else
            ResetSelection();
    }

    public void UpdatePageLineup(int lineup) => Page?.GetOrCreatePlatoon(lineup)?.ClearAndAddMobs(KeysOf(lineup));

    public void UpdatePageWithClearedLineup(int lineup) => Page?.GetPlatoon(lineup)?.ClearMobs();

    public void UpdatePageWithLineupLock(int lineup, bool enable) => Page?.SetLock(lineup, enable);

    /// <summary>A line-up that was always empty stays unwritten.</summary>
    public void UpdateEntirePagePlatoons()
    {
        for (var i = 0; i < Lineups.Count; i++)
        {
            if (Lineups[i].MobCount > 0)
                UpdatePageLineup(i);
            else
                UpdatePageWithClearedLineup(i);
        }
    }

    /// <summary>Equals by name, so that the same team comes out every time.</summary>
    private static List<MonsterInstanceDetails> StrongestFirst(IEnumerable<MonsterInstanceDetails> characters) =>
        [.. characters.OrderByDescending(static x => x.Power).ThenBy(static x => x.ModelType, StringComparer.CurrentCulture)];

    private static void Speak(MonsterInstanceDetails? character, ChibiService? chibiService, IAssetScope? scope)
    {
        if (character?.SystemVoiceName is { } voice && scope is not null)
            chibiService?.PlayRandomVoiceForTimingAsync(voice, ChibiVoiceTiming.TeamSet, scope, stopExistingVoices: true).Forget();
    }

    private IEnumerable<string> KeysOf(int lineup) => Lineups[lineup].Instances.OfType<MonsterInstanceDetails>().Select(static x => x.ModelType);

    private void Empty(int lineup)
    {
        Subs.AddRange(Lineups[lineup].Instances.OfType<MonsterInstanceDetails>());
        Lineups[lineup].Clear();
        UpdateLineupPowerDetails(lineup);
    }

    /// <summary>Removes the characters it places from the pool.</summary>
    private int Place(List<MonsterInstanceDetails> pool, int lineup)
    {
        var places = Lineups[lineup].Instances.ToArray();
        var placed = 0;
        for (var slot = 0; slot < places.Length && placed < pool.Count; slot++)
            places[slot] ??= pool[placed++];
        pool.RemoveRange(0, placed);
        Lineups[lineup].Instances = places;
        UpdateLineupPowerDetails(lineup);
        return placed;
    }

    private void ShowAll()
    {
        SumUp();
        UpdateEntirePagePlatoons();
        Lineups = [.. Lineups];
        RefreshSubs();
        ResetSelection();
    }
}

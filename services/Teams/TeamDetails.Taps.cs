using Brindle;

namespace Nightlore;

/// <summary>What a tap does: the first one marks a place, the second one brings two places together.</summary>
public sealed partial class TeamDetails
{
    /// <returns>False when nothing has happened.</returns>
    public bool Select(TeamSelection place, ChibiService? chibiService, IAssetScope? scope)
    {
        switch (place.Group)
        {
            case SelectionGroupType.None:
                ResetSelection();
                return true;
            case SelectionGroupType.Platoon:
                PlatoonUtility.FromIndex(place.Index, out var lineup, out var slot);
                return SelectLineupAt(lineup, slot, chibiService, scope);
            case SelectionGroupType.Subs:
                return SelectSubAt(place.Index, chibiService, scope);
            case SelectionGroupType.Chibi:
                return SelectChibiAt(place.Index);
            default:
                return false;
        }
    }

    public bool SelectLineupAt(int lineup, int slot, ChibiService? chibiService, IAssetScope? scope)
    {
        if (!IsLineup(lineup) || slot is < 0 or >= PlatoonUtility.Characters)
            return false;
        var (before, tapped) = (GetValidSelection(Selection), TeamSelection.SelectPlatoon(lineup, slot));
        Selected = Lineups[lineup].GetInstanceDetails(slot);
        switch (before.Group)
        {
            case SelectionGroupType.Chibi:
                if (Selected is null)
                    return false;
                SetChibiDetails(before.Index, Selected);
                break;
            case SelectionGroupType.Subs when !Lineups[lineup].Locked:
                MoveSubToLineup(before.Index, lineup, slot, chibiService, scope);
                break;
            case SelectionGroupType.Platoon when before == tapped:
                break;
            case SelectionGroupType.Platoon when GetPlatoonSelection(out var from, out var fromSlot) && !Lineups[from].Locked && !Lineups[lineup].Locked:
                SwapBetweenLineups(from, fromSlot, lineup, slot, chibiService, scope);
                break;
            default:
                Selection = tapped;
                return true;
        }
        ResetSelection();
        return true;
    }

    public bool SelectSubAt(int index, ChibiService? chibiService, IAssetScope? scope)
    {
        if (index < 0 || index >= Subs.Count)
            return false;
        var (before, tapped) = (GetValidSelection(Selection), TeamSelection.SelectSub(index));
        Selected = Subs[index];
        if (before.Group == SelectionGroupType.Chibi)
        {
            SetChibiDetails(before.Index, Selected);
        }
        else if (GetPlatoonSelection(out var lineup, out var slot) && !Lineups[lineup].Locked)
        {
            MoveSubToLineup(index, lineup, slot, chibiService, scope);
        }
        else if (before != tapped)
        {
            Selection = tapped;
            return true;
        }
        ResetSelection();
        return true;
    }

    public bool SelectChibiAt(int index)
    {
        if (index < 0 || index >= ChibiSelectionCount)
            return false;
        var before = GetValidSelection(Selection);
        var chosen = before.Group switch
        {
            SelectionGroupType.Subs => Subs[before.Index],
            SelectionGroupType.Platoon => GetCharacter1D(before.Index),
            _ => null,
        };
        if (before.Group is SelectionGroupType.None or SelectionGroupType.Chibi)
        {
            Selection = new(SelectionGroupType.Chibi, index);
            return true;
        }
        if (chosen is null)
            return false;
        SetChibiDetails(index, chosen);
        ResetSelection();
        return true;
    }

    public void SetSubSelectionWithNotify(int index) => Selection = TeamSelection.SelectSub(index);

    public void ResetSelection()
    {
        Selected = null;
        Selection = TeamSelection.None;
    }

    /// <summary>Puts a character into a place, and removes it from its former one, since none can be in two places.</summary>
    public bool SetChibiDetails(int index, MonsterInstanceDetails character)
    {
        if (index < 0 || index >= ChibiSelectionCount)
            return false;
        var places = Chibis.ConvertAll(x => ReferenceEquals(x, character) ? null : x);
        places[index] = character;
        Chibis = places;
        return true;
    }

    private void ResetSelectionIfAffectedByChangedLineup(int lineup)
    {
        if (Selection.Group == SelectionGroupType.Platoon && Selection.Index / PlatoonUtility.Characters == lineup)
            ResetSelection();
    }
}

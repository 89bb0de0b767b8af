namespace Nightlore;

public enum SelectionGroupType
{
    None = 0,
    Platoon = 1,
    Subs = 2,
    Chibi = 3,
}

/// <summary>A place on a team's page. Places of line-ups are numbered through, six to a line-up.</summary>
public readonly record struct TeamSelection(SelectionGroupType Group, int Index)
{
    public static TeamSelection None { get; } = new(SelectionGroupType.None, -1);

    public static TeamSelection SelectSub(int index) => new(SelectionGroupType.Subs, index);

    public static TeamSelection SelectPlatoon(int lineup, int slot) => new(SelectionGroupType.Platoon, PlatoonUtility.ToIndex(lineup, slot));

    public static int IndexOfSub(TeamSelection selection, int count) => selection.IndexIn(SelectionGroupType.Subs, count);

    public static int IndexOfPlatoon(TeamSelection selection, int count) => selection.IndexIn(SelectionGroupType.Platoon, count);

    public static int IndexOfChibi(TeamSelection selection, int count) => selection.IndexIn(SelectionGroupType.Chibi, count);

    private int IndexIn(SelectionGroupType group, int count) => Group == group && Index >= 0 && Index < count ? Index : -1;
}

using Nightlore.Engine;

namespace Nightlore;

/// <summary>A switch of a filter, and what it lets through.</summary>
public sealed class ElementToggleSetup<T> where T : struct, Enum
{
    [Authored] public T EnumFlag;
    [Authored] public Toggle Toggle = null!;
}

/// <summary>The switches above a list; <see cref="FilteredListContentProvider{T}"/> follows them. A panel may lack any of them.</summary>
public sealed class FilterPanel : Component
{
    [Authored] public List<ElementToggleSetup<ElementFlags>> ElementToggles = [];
    [Authored] public List<ElementToggleSetup<MonsterRarityFlags>> RarityToggles = [];

    /// <summary>Buttons for the names of all characters in the list.</summary>
    [Authored] public Dropdown? Names;

    /// <summary>The choice of sort keys.</summary>
    [Authored] public Dropdown? SortKeys;
    [Authored] public Button? TurnsOrder;
}

using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

// Templates can only hold lists of a known kind, so each kind of item has a pair of classes.

[DefaultListElement(typeof(AbilityListElement))]
public sealed class AbilityContentProvider : ListModelContentProvider<Ability>;

public sealed class AbilityListElement : ListElementT<Ability>
{
    public bool IsPhysical => Item?.DamageType == DamageType.Physical;
    public bool IsMagical => Item?.DamageType == DamageType.Magical;
    public bool IsHarmless => Item is not null && !IsPhysical && !IsMagical;

    protected override void HandleAfterItemChanged(Ability? old, Ability? value)
    {
        OnPropertyChanged(nameof(IsPhysical));
        OnPropertyChanged(nameof(IsMagical));
        OnPropertyChanged(nameof(IsHarmless));
    }
}

[DefaultListElement(typeof(BuffListElement))]
public sealed class BuffContentProvider : ListModelContentProvider<Buff>;

public sealed class BuffListElement : ListElementT<Buff>;

[DefaultListElement(typeof(BuffInstanceListElement))]
public sealed class BuffInstanceContentProvider : ListModelContentProvider<BuffInstance>;

public sealed class BuffInstanceListElement : ListElementT<BuffInstance>;

[DefaultListElement(typeof(MonsterListElement))]
public sealed class MonsterContentProvider : ListModelContentProvider<Monster>;

public sealed class MonsterListElement : ListElementT<Monster>;

/// <summary>Places where an item can be found.</summary>
[DefaultListElement(typeof(ItemLocationElement))]
public sealed class ItemLocationContentProvider : ListModelContentProvider<ItemLocation>;

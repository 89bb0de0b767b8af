using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Characters and postcards with their awakenings; a press shows what one can become.</summary>
public abstract class InspectedItemsContentProvider<T> : ListModelContentProvider<T> where T : AwakenedItemData
{
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Initalize(IPopupFactory popups) => popupFactory = popups;

    public void ShowInspect(T? row)
    {
        switch (row?.Model)
        {
            case Monster character: InspectCharacterView.ShowMaxed(character, popupFactory); break;
            case PostCard postCard: InfoPopups.ShowPostCard(postCard, popupFactory); break;
        }
    }
}

[DefaultListElement(typeof(AwakenedItemDataListElement))]
public sealed class AwakenedItemDataContentProvider : InspectedItemsContentProvider<AwakenedItemData>;

public sealed class AwakenedItemDataListElement : ListElementT<AwakenedItemData>
{
    [Wired]
    public void ShowInspect() => (ContentProvider as AwakenedItemDataContentProvider)?.ShowInspect(Item);
}

/// <summary>What characters and postcards add during a season.</summary>
[DefaultListElement(typeof(BonusItemDataListElement))]
public sealed class BonusItemDataContentProvider : InspectedItemsContentProvider<BonusItemData>;

public sealed class BonusItemDataListElement : ListElementT<BonusItemData>
{
    [Wired]
    public void ShowInspect() => (ContentProvider as BonusItemDataContentProvider)?.ShowInspect(Item);
}

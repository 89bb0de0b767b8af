using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Gems by family. A press selects the gem on the screen.</summary>
[DefaultListElement(typeof(GemsFamilyRowElement))]
public sealed class GemsFamilyRowListContentProvider : ListModelContentProvider<GemsFamilyRow>
{
    [Authored] private WiredEvent<Gem> m_SelectGemEvent = new();

    public void DoSelect(Gem gem) => m_SelectGemEvent.Invoke(gem);
}

/// <summary>One family, with its gems side by side.</summary>
public sealed class GemsFamilyRowElement : ListElementT<GemsFamilyRow>
{
    /// <param name="index">Within the family.</param>
    [Wired]
    public void DoSelect(int index)
    {
        if (Item?.Gems.ElementAtOrDefault(index) is { } gem)
            (ContentProvider as GemsFamilyRowListContentProvider)?.DoSelect(gem);
    }
}

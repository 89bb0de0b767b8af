using System.Collections.ObjectModel;

namespace Nightlore.Engine;

/// <summary>Fonts in the order in which they are searched. All texts are laid out again when the list changes.</summary>
public sealed class FontFallbacks(Action changed) : Collection<FontAsset>
{
    /// <summary>Replaces the list. Texts are laid out again only once, and only if the new list differs.</summary>
    public void Replace(IReadOnlyCollection<FontAsset> fonts)
    {
        if (this.SequenceEqual(fonts))
            return;
        Items.Clear();
        foreach (var font in fonts)
            Items.Add(font);
        changed();
    }

    protected override void InsertItem(int index, FontAsset item)
    {
        base.InsertItem(index, item);
        changed();
    }

    protected override void SetItem(int index, FontAsset item)
    {
        base.SetItem(index, item);
        changed();
    }

    protected override void RemoveItem(int index)
    {
        base.RemoveItem(index);
        changed();
    }

    protected override void ClearItems()
    {
        if (Count == 0)
            return;
        base.ClearItems();
        changed();
    }
}

/*
 * Connects the sample items to the list widgets. The empty providers only fix an item type, and
 * the cells react when the list gives them another item. ListsPagePictureCell does the shared work
 * of loading pictures: it holds one handle, replaces it with each new address and releases the
 * last one when the binding is destroyed.
 */
using Nightlore.Engine;

namespace Brindle;

public sealed class ListsPageTaleCell : ListElementT<ListsPageTale>;

public sealed class ListsPageTales : ListModelContentProvider<ListsPageTale>;

public sealed class ListsPageTreasures : ListModelContentProvider<ListsPageTreasure>;

public sealed class ListsPageFriends : ListContentProviderAsync<ListsPageFriend>;

public sealed class ListsPageLetters : ListModelContentProvider<ListsPageLetter>;

/// <summary>Shows the picture of its item as soon as it is loaded, unless the cell shows another item by then.</summary>
public abstract class ListsPagePictureCell<T> : ListElementT<T>
{
    [Authored] private Image picture = null!;
    private AssetHandle<Sprite> shown;

    protected void ShowPicture(string? address)
    {
        var (library, former) = (Host.Part<AssetLibrary>(), shown);
        // Requested before the former handle is released, so that a picture which both items share
        // stays in use throughout.
        shown = address is null ? default : library.Load<Sprite>(address);
        if (former.IsValid)
            library.Release(former);

        // Hidden until the load is done, or a reused cell would show the former item's picture
        // beside the new item's text.
        picture.Enabled = false;
        shown.WhenDone(loaded =>
        {
            // If the cell has moved on to another item, shown is a different handle and the late
            // result is dropped. The call that replaced the handle has already released it.
            if (loaded == shown)
                (picture.Sprite, picture.Enabled) = (loaded.Result, loaded.Result is not null);
        });
    }

    protected override void OnBindingDestroyed()
    {
        if (shown.IsValid)
            Host.Part<AssetLibrary>().Release(shown);
    }
}

public sealed class ListsPageTreasureCell : ListsPagePictureCell<ListsPageTreasure>
{
    [Authored] private Label count = null!;

    protected override void HandleAfterItemChanged(ListsPageTreasure? old, ListsPageTreasure? value)
    {
        ShowPicture(value?.Picture);
        // Without an item, the label reads just "x".
        count.Text = $"x{value?.Count}";
    }
}

public sealed class ListsPageFriendCell : ListsPagePictureCell<ListsPageFriend>
{
    protected override void HandleAfterItemChanged(ListsPageFriend? old, ListsPageFriend? value) => ShowPicture(value?.Picture);
}

/// <summary>Shows own letters on the right, in a style of their own.</summary>
public sealed class ListsPageLetterCell : ListElementT<ListsPageLetter>
{
    /// <summary>
    /// Space kept free on the side away from the letter's alignment, so that even a long letter
    /// shows whose it is.
    /// </summary>
    private const float Free = 240;

    [Authored] private Panel bubble = null!;

    protected override void HandleAfterItemChanged(ListsPageLetter? old, ListsPageLetter? value)
    {
        // An emptied cell keeps its last look until it gets another letter.
        if (value is null)
            return;
        var group = GetComponent<ColumnGroup>()!;
        group.Align = value.IsOwn ? Align.Right : Align.Left;
        group.Inset = value.IsOwn ? new(Free, 8, 40, 8) : new(0, 8, Free, 8);
        bubble.Style = value.IsOwn ? "bubble-own" : "bubble";
    }
}

/// <summary>Shows an object while the bound value is true.</summary>
public sealed class ListsPageMark : BindingsPageWidget<bool>
{
    [Authored] private SceneObject mark = null!;

    protected override void OnValue(bool value) => mark.SetActive(value);
}

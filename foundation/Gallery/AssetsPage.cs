/*
 * Puts the asset browser into the gallery and defines the rows of its list: an item carries an
 * address, and its cell shows either the thumbnail or, when there is none, an icon.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Assets", "Foundation")]
public sealed class AssetsPage() : TemplatePage("Gallery/Assets");

/// <param name="Thumbnail">The address of a small picture, or none.</param>
public sealed record AssetsPageItem(string Address, string? Thumbnail, string Icon);

public sealed class AssetsPageItems : ListModelContentProvider<AssetsPageItem>;

public sealed class AssetsPageCell : ListsPagePictureCell<AssetsPageItem>
{
    [Authored] private Icon icon = null!;

    protected override void HandleAfterItemChanged(AssetsPageItem? old, AssetsPageItem? value)
    {
        ShowPicture(value?.Thumbnail);
        // A missing item fails this pattern too, so an emptied cell shows neither icon nor
        // picture.
        icon.Enabled = value is { Thumbnail: null };
        icon.IconName = value?.Icon ?? "star";
    }
}

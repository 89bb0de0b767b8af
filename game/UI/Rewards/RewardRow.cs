/*
 * Turns a payout into rows of name and count, and shows each row in a list cell. From flattens the
 * payout's lists and dictionaries into one ordered list, and RewardCell loads the picture, writes
 * the count and sets the caption. A cell can get a new row while its picture is still loading, so
 * it holds one asset handle at a time and ignores results of former ones.
 */
using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One kind of thing among the rewards, by the name under which its picture and its texts are found.</summary>
public sealed record RewardRow(string Name, long Count, bool IsPerson = false)
{
    public string Picture => IsPerson ? $"Thumbnails/{Name}.png[Square]" : Name;
    public string Caption => IsPerson ? $"UI/{Name}" : $"UI/{Name}Name";

    /// <summary>In the order in which players read them: people first, small change last.</summary>
    public static List<RewardRow> From(PackagePayout payout)
    {
        var rows = new List<RewardRow>();
        // These lists name a thing once for each copy, so equal names are counted: "a", "a", "b"
        // gives a row a with 2 and a row b with 1. Rows from Mobs are marked as people, which
        // changes their picture and caption.
        foreach (var list in new[] { payout.Mobs, payout.PostCards, payout.Spirits, payout.Accessories, payout.SubAccessories })
            rows.AddRange((list ?? []).GroupBy(x => x).Select(x => new RewardRow(x.Key, x.Count(), ReferenceEquals(list, payout.Mobs))));
        Add(payout.Currency);
        Add(payout.Tickets);
        rows.AddRange((payout.ImproveItems ?? []).Select(x => new RewardRow(x.Key.ToString(), x.Value)));
        Add(payout.Gems);
        Add(payout.AwkTokens);
        Add(payout.MaestroBrushTokens);
        Add(payout.Chests);
        Add(payout.Recipes);
        if (payout.Fame > 0)
            rows.Add(new(nameof(payout.Fame), payout.Fame));
        return rows;

        // The amounts come in different number types, so they are converted to long. A missing
        // dictionary adds no rows.
        void Add<T>(Dictionary<string, T>? amounts) where T : IConvertible =>
            rows.AddRange((amounts ?? []).Select(x => new RewardRow(x.Key, x.Value.ToInt64(CultureInfo.InvariantCulture))));
    }
}

public sealed class RewardListProvider : ListModelContentProvider<RewardRow>;

public sealed class RewardCell : ListElementT<RewardRow>
{
    [Authored] private Image picture = null!;
    [Authored] private Label count = null!;
    [Authored] private LocalizeTextEvent caption = null!;
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    private AssetHandle<Sprite> shown;

    protected override void HandleAfterItemChanged(RewardRow? old, RewardRow? value)
    {
        // The new picture is requested before the former is released, so a picture that both rows
        // share is held throughout.
        var former = shown;
        shown = value is null ? default : assetCatalogService.LoadAsset<Sprite>(value.Picture);
        assetCatalogService.Release(former);
        // Hidden until the new picture has loaded, or the cell would show the former one beside
        // the new count.
        picture.Enabled = false;
        shown.WhenDone(loaded =>
        {
            // The cell may have moved on to another row or been destroyed while this picture
            // loaded.
            if (loaded != shown || picture == null)
                return;
            (picture.Sprite, picture.Enabled) = (loaded.Result, loaded.Result is not null);
        });
        // Thousands are grouped alike in all languages: 1500 becomes "×1,500".
        count.Text = value is null ? "" : "×" + value.Count.ToString("N0", CultureInfo.InvariantCulture);
        if (value is not null)
            caption.SetTableAndEntryFromPath(value.Caption);
    }

    protected override void OnBindingDestroyed()
    {
        assetCatalogService.Release(shown);
        // Cleared after the release, so that a load which ends later no longer matches and the
        // handle isn't released twice.
        shown = default;
    }
}

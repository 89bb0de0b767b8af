/*
 * Lists the equipment screens in the gallery, each page pairing a route with a function that
 * builds the objects its screen is handed. Those objects come mostly from SampleEquipment, which
 * finds or prepares pieces in the sample inventory through the container. They travel as an
 * untyped array, so the compiler checks neither their number nor their order: a change in what a
 * screen expects has to be followed here by hand. Pages for untraining and transfer also set
 * levels on the piece before handing it over. Spirit sheets share a base that opens the training
 * screen first.
 */
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Opens the same route with the same objects as PostCardPage; only the gallery name differs.
/// </summary>
[Gallery("Equipment", "Screens")]
public sealed class EquipmentPage() : ScreenPage("PostCard", SampleEquipment.PostCard);

[Gallery("PostCard", "Screens")]
public sealed class PostCardPage() : ScreenPage("PostCard", SampleEquipment.PostCard);

/// <summary>
/// Gets a single null after the card, where PostCardPage hands over two callbacks.
/// </summary>
[Gallery("PostCardReadOnly", "Screens")]
public sealed class PostCardReadOnlyPage() : ScreenPage("PostCardReadOnly", static x => [SampleEquipment.Card(x), null]);

[Gallery("Accessory", "Screens")]
public sealed class AccessoryPage() : ScreenPage("Accessory", static x => SampleEquipment.Accessory(SampleEquipment.Jewel(x)));

/// <summary>
/// Has the same four places as SampleEquipment.Accessory fills, but with null for both callbacks.
/// </summary>
[Gallery("AccessoryViewOnly", "Screens")]
public sealed class AccessoryViewOnlyPage() : ScreenPage("AccessoryViewOnly", static x => [SampleEquipment.Jewel(x), -1, null, null]);

/// <summary>A common one is only put on and taken off.</summary>
[Gallery("CommonAccessory", "Screens")]
public sealed class CommonAccessoryPage() : ScreenPage("CommonAccessory", static x => SampleEquipment.Accessory(SampleEquipment.Common(x)));

/// <summary>
/// Like AccessoryViewOnlyPage, with an accessory below rarity R.
/// </summary>
[Gallery("CommonAccessoryViewOnly", "Screens")]
public sealed class CommonAccessoryViewOnlyPage() : ScreenPage("CommonAccessoryViewOnly", static x => [SampleEquipment.Common(x), -1, null, null]);

/// <summary>The sheets leave half of the screen behind them free.</summary>
public abstract class SpiritSheetPage(string route, Func<IComponentContext, object?[]> userObjects) : ScreenPage(route, userObjects)
{
    /// <summary>
    /// Waits for the training screen before it shows the sheet, so that the sheet has something
    /// behind it. The sheet is what callers get back, not the training screen.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        await services.Resolve<PopupNavigation>().NavigateAsync("Training", SampleTraining.Own(services));
        var popups = services.Resolve<PopupFactory>();
        return await popups.ShowPopupFromSettingsAsync<IVisualBase>(popups.Settings.GetRoute(Route)!, await HandAsync(services));
    }
}

/// <summary>
/// Passes null in place of the callbacks that SpiritPage gets from SampleEquipment.Spirit.
/// </summary>
[Gallery("SpiritViewOnly", "Screens")]
public sealed class SpiritViewOnlyPage() : SpiritSheetPage("SpiritViewOnly", static x => [SampleEquipment.Ghost(x), 0, null]);

[Gallery("Spirit", "Screens")]
public sealed class SpiritPage() : SpiritSheetPage("Spirit", SampleEquipment.Spirit);

[Gallery("SpiritTraining", "Screens")]
public sealed class SpiritTrainingPage() : SpiritSheetPage("SpiritTraining", static x => [SampleEquipment.Ghost(x), null]);

[Gallery("Stats", "Screens")]
public sealed class StatsPage() : ScreenPage("Stats", static x => [SampleEquipment.Card(x)]);

[Gallery("PostCardDetails", "Screens")]
public sealed class PostCardDetailsPage() : ScreenPage("PostCardDetails", static x => [SampleEquipment.Card(x)]);

[Gallery("AccessoryDetails", "Screens")]
public sealed class AccessoryDetailsPage() : ScreenPage("AccessoryDetails", static x => [SampleEquipment.Jewel(x)]);

/// <summary>
/// Looks the card up by a fixed name in the catalogue instead of taking a worn one, so it depends
/// on that model being there but on no character's equipment.
/// </summary>
[Gallery("LinkBonusHelp", "Screens")]
public sealed class LinkBonusHelpPage() : ScreenPage("LinkBonusHelp",
    static x => [PostCardInstanceDetails.Get("PCWesLastLamp", SampleEquipment.Catalogue(x), SampleEquipment.Player(x).Rank)]);

/// <summary>
/// The levels are set before the screen opens, so that it has training to take back.
/// </summary>
[Gallery("PostCardUntrain", "Screens")]
public sealed class PostCardUntrainPage() : ScreenPage("PostCardUntrain", static x =>
{
    var card = SampleEquipment.Card(x);
    (card.Instance.PeculiarityRank, card.Instance.HistoryLevel, card.Instance.ArcaneLevel, card.Instance.BattleStatTrackIndex) = (6, 4, 3, 5);
    /// <summary>
    /// The callback ignores its argument and answers with a new, unfilled payout rather than null.
    /// </summary>
    return [card, (Func<bool, PackagePayout?>)(static _ => new())];
});

[Gallery("AccessoryUntrain", "Screens")]
public sealed class AccessoryUntrainPage() : ScreenPage("AccessoryUntrain", static x =>
{
    /// <summary>
    /// Jewel gives an accessory that is not common and has at least rarity R, so it is one that can
    /// have been trained.
    /// </summary>
    var jewel = SampleEquipment.Jewel(x);
    (jewel.Instance.PeculiarityRank, jewel.Instance.HistoryLevel) = (6, 4);
    return [jewel, (Func<bool, PackagePayout?>)(static _ => new())];
});

/// <summary>
/// Offers the cards nobody wears as choices, next to the card that the sample character does wear.
/// </summary>
[Gallery("PostCardTransferSelection", "Screens")]
public sealed class PostCardTransferSelectionPage() : ScreenPage(
    "PostCardTransferSelection", static x => [SampleTraining.Details(x), SampleEquipment.OtherCards(x), null, SampleEquipment.Card(x), null]);

[Gallery("AccessoryTransferSelection", "Screens")]
public sealed class AccessoryTransferSelectionPage() : ScreenPage("AccessoryTransferSelection",
    static x => [SampleEquipment.Jewel(x), SampleEquipment.OtherJewels(x), null, null]);

/// <summary>
/// The worn card gets levels and is handed over together with the first unworn one. The inventory
/// therefore needs at least one card that nobody wears, or the index fails.
/// </summary>
[Gallery("PostCardTransfer", "Screens")]
public sealed class PostCardTransferPage() : ScreenPage("PostCardTransfer", static x =>
{
    var card = SampleEquipment.Card(x);
    (card.Instance.PeculiarityRank, card.Instance.HistoryLevel) = (6, 4);
    return [card, SampleEquipment.OtherCards(x)[0], null];
});

[Gallery("AccessoryTransfer", "Screens")]
public sealed class AccessoryTransferPage() : ScreenPage("AccessoryTransfer", static x =>
{
    var jewel = SampleEquipment.Jewel(x);
    (jewel.Instance.PeculiarityRank, jewel.Instance.HistoryLevel) = (6, 4);
    /// <summary>
    /// OtherJewels keeps common accessories in its list, so they are passed over here. First throws
    /// if nothing else of that type is left.
    /// </summary>
    return [jewel, SampleEquipment.OtherJewels(x).First(static x => !x.IsCommon), null];
});

[Gallery("SpiritSwapSelection", "Screens")]
public sealed class SpiritSwapSelectionPage() : ScreenPage("SpiritSwapSelection", static x => [SampleEquipment.Ghost(x), Spirits(x), null])
{
    /// <summary>
    /// Wraps all spirits of the inventory for the swap and merge pages. The first argument is null
    /// because no holder is given, unlike in SampleEquipment.Ghost.
    /// </summary>
    internal static ListModel<SpiritInstanceDetails> Spirits(IComponentContext services) =>
        new([.. services.Resolve<INLInventoryProvider>().GetSpirits()
            .Select(x => new SpiritInstanceDetails(null, x, SampleEquipment.Catalogue(services).BattleStatsProvider))]);
}

[Gallery("SpiritMergeSelection", "Screens")]
public sealed class SpiritMergeSelectionPage() : ScreenPage("SpiritMergeSelection",
    static x => [SampleEquipment.Ghost(x), SpiritSwapSelectionPage.Spirits(x), null]);

[Gallery("BulkTransfer", "Screens")]
public sealed class BulkTransferPage() : ScreenPage("BulkTransfer", static x =>
{
    /// <summary>
    /// The pieces are put on a deep clone, so the character that SampleTraining returned is not the
    /// one being dressed. They have to be assigned before the levels, because the levels are
    /// written through the character's PostCard and MainAccessory.
    /// </summary>
    var character = SampleTraining.Details(x).DeepClone();
    (character.Instance.PostCard, character.Instance.MainAccessory) = (SampleEquipment.Card(x).Instance, SampleEquipment.Jewel(x).Instance);
    (character.Instance.PostCard.PeculiarityRank, character.Instance.PostCard.HistoryLevel, character.Instance.MainAccessory!.ArcaneLevel) = (6, 4, 2);
    /// <summary>
    /// Hands over one card and one accessory that is not common, so the inventory must hold at
    /// least one of each besides what the character needs.
    /// </summary>
    return [character, SampleEquipment.OtherCards(x)[0], SampleEquipment.OtherJewels(x).First(static x => !x.IsCommon), null, null, null, null];
});

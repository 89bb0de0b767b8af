using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What accessories sell for, and the requests that sell them.</summary>
internal static class Sale
{
    /// <summary>The most accessories that one request may name.</summary>
    public const int MostAtOnce = 80;

    public static void Price(AccessoryInstanceDetails piece, PackagePayout payout, IBattleStatPresetProvider presets)
    {
        if (piece is MainAccessoryInstanceDetails main)
            Tables.SellAccessory(main.Instance, payout, presets);
        else if (piece is SubAccessoryInstanceDetails sub)
            Tables.SellSubAccessory(sub.Instance, payout, presets);
    }

    public static IEnumerable<SellRequest> Requests(IEnumerable<AccessoryInstanceDetails> pieces) =>
        pieces.Chunk(MostAtOnce).Select(static batch => new SellRequest
        {
            AccessoryIds = IdsOf<MainAccessoryInstanceDetails>(batch),
            SubAccessoryIds = IdsOf<SubAccessoryInstanceDetails>(batch),
        });

    private static List<string>? IdsOf<T>(AccessoryInstanceDetails[] pieces) where T : AccessoryInstanceDetails =>
        pieces.OfType<T>().Select(static x => x.ID).ToList() is { Count: > 0 } ids ? ids : null;
}

/// <remarks>User object: the accessory.</remarks>
public sealed class SellAccessoryView : UICanvasComponentView<SellAccessoryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(AccessoryInstanceDetails details, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<SellAccessoryView>(details).Forget();

    [Wired]
    public void DoSell() => ViewModel.SellAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<AccessoryInstanceDetails>(userObjects, 0, out var details))
            ViewModel.Initialize(details);
    }
}

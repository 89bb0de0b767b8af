/*
 * Compares the worn pieces of a character with their successors, and carries out the swaps once
 * the player confirms. Initialize stores a clone of the character, the new pieces and two
 * callbacks; the titles and CanTransfer properties are computed from these. DoTransfer uses up the
 * callbacks, swaps through SwapAll, saves the choice to hide the question, and closes the popup.
 * SwapAll is static, so the view can also use it without opening a popup.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Several pieces at once take the places of worn ones. For each the player decides whether what was put into the old one goes over.</summary>
public sealed partial class BulkTransferViewModel(IPopupFactory popupfactory, PlayerSave save) : VisualViewModelBase
{
    /// <summary>
    /// Start of each title key; TitleOf adds the rest.
    /// </summary>
    private const string Title = "BulkTransfer";

    /// <summary>
    /// The titles aren't announced here although they read the character too. They are announced
    /// with the new pieces, which Initialize therefore sets after Details.
    /// </summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(CurrentPostCardDetails), nameof(CurrentMainAccessoryDetails), nameof(CurrentPerfumeDetails), nameof(CurrentBrocheDetails))]
    [NotifyPropertyChangedFor(nameof(CanTransferPostCard), nameof(CanTransferMainAccessory),
        nameof(CanTransferSubAccessoryPerfume), nameof(CanTransferSubAccessoryBroch))]
    private MonsterInstanceDetails? details;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTransferPostCard), nameof(PostCardTitle), nameof(HasPostCard))]
    private PostCardInstanceDetails? postcardDetails;
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(CanTransferMainAccessory), nameof(MainAccessoryTitle), nameof(HasMainAccessory))]
    private AccessoryInstanceDetails? nextMainAccessoryDetails;
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(CanTransferSubAccessoryPerfume), nameof(SubAccessoryPerfumeTitle), nameof(HasPerfume))]
    private AccessoryInstanceDetails? nextPerfumeDetails;
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(CanTransferSubAccessoryBroch), nameof(SubAccessoryBrochTitle), nameof(HasBroche))]
    private AccessoryInstanceDetails? nextBrochDetails;

    /// <summary>
    /// Both callbacks are set by Initialize and cleared by the first transfer, which makes a second
    /// one do nothing.
    /// </summary>
    private Action<TransferEquipmentMessage>? onSwapPostcard;
    private Action<TransferEquipmentMessage, int>? onSwapAccessory;

    /// <summary>
    /// Local time in seconds until which the question stays hidden, or 0 to keep asking.
    /// </summary>
    public long HideBulkTransfernUntilUTX { get; private set; }

    public PostCardInstanceDetails? CurrentPostCardDetails => Details?.PostCardDetails;
    public AccessoryInstanceDetails? CurrentMainAccessoryDetails => Details?.MainAccessoryDetails;
    public AccessoryInstanceDetails? CurrentPerfumeDetails => Details?.SubAccessoryPerfumeDetails;
    public AccessoryInstanceDetails? CurrentBrocheDetails => Details?.SubAccessoryBrocheDetails;
    public bool HasPostCard => PostcardDetails is not null;
    public bool HasMainAccessory => NextMainAccessoryDetails is not null;
    public bool HasPerfume => NextPerfumeDetails is not null;
    public bool HasBroche => NextBrochDetails is not null;
    public bool CanTransferPostCard => BulkTransferUtils.CanTransferPostCard(CurrentPostCardDetails, PostcardDetails);
    public bool CanTransferMainAccessory => BulkTransferUtils.CanTransferAccessory(CurrentMainAccessoryDetails, NextMainAccessoryDetails);
    public bool CanTransferSubAccessoryPerfume => BulkTransferUtils.CanTransferAccessory(CurrentPerfumeDetails, NextPerfumeDetails);
    public bool CanTransferSubAccessoryBroch => BulkTransferUtils.CanTransferAccessory(CurrentBrocheDetails, NextBrochDetails);
    public string PostCardTitle => TitleOf(CurrentPostCardDetails, PostcardDetails);
    public string MainAccessoryTitle => TitleOf(CurrentMainAccessoryDetails, NextMainAccessoryDetails);
    public string SubAccessoryPerfumeTitle => TitleOf(CurrentPerfumeDetails, NextPerfumeDetails);
    public string SubAccessoryBrochTitle => TitleOf(CurrentBrocheDetails, NextBrochDetails);

    public void Initialize(
        MonsterInstanceDetails? character, PostCardInstanceDetails? postcard, AccessoryInstanceDetails? main,
        AccessoryInstanceDetails? perfume, AccessoryInstanceDetails? broche,
        Action<TransferEquipmentMessage>? swapPostcard, Action<TransferEquipmentMessage, int>? swapAccessory)
    {
        (onSwapPostcard, onSwapAccessory) = (swapPostcard, swapAccessory);
        // The swaps change the character that the screen below shows; the popup keeps showing what was worn before.
        Details = character?.DeepClone();
        (PostcardDetails, NextMainAccessoryDetails, NextPerfumeDetails, NextBrochDetails) = (postcard, main, perfume, broche);
    }

    /// <summary>
    /// Ends at the next local midnight: ticked at 15:00, the question stays away for the nine hours
    /// left of the day. Nothing is stored until Save.
    /// </summary>
    public void OnShowHideSettingsChange(bool hide) =>
        HideBulkTransfernUntilUTX = hide ? CommonUtils.UnixTimeSeconds(Clock.Current.GetLocalNow().Date.AddDays(1)) : 0;

    /// <summary>Once for each opening.</summary>
    public void DoTransfer(IVisualBase view, bool postcard, bool main, bool perfume, bool broche)
    {
        // One callback is enough to go on, since a swap without its callback is simply skipped.
        if (Details is null || (onSwapPostcard is null && onSwapAccessory is null))
            return;
        // Taken and cleared before any swap, so that a second press, or a call from inside a
        // callback, finds nothing left to do.
        var (swapPostcard, swapAccessory) = (onSwapPostcard, onSwapAccessory);
        (onSwapPostcard, onSwapAccessory) = (null, null);
        SwapAll(Details, PostcardDetails, NextMainAccessoryDetails, NextPerfumeDetails, NextBrochDetails,
            swapPostcard, swapAccessory, postcard, main, perfume, broche);
        Save();
        popupfactory.CloseThisPopup(view);
    }

    public void Save()
    {
        // Writes only on a change. A time left over from an earlier day differs from 0, so it is
        // replaced by 0 if the player doesn't tick the box again.
        if (save.Data?.GameSettings is not { } settings || settings.HideBulkTransfernUntilUTX == HideBulkTransfernUntilUTX)
            return;
        settings.HideBulkTransfernUntilUTX = HideBulkTransfernUntilUTX;
        // Not awaited, so the popup closes without waiting for the write.
        save.WriteAsync().Forget();
    }

    /// <summary>
    /// A null piece leaves its slot alone. The flags decide only whether contents go over, not
    /// whether the piece is swapped.
    /// </summary>
    internal static void SwapAll(
        MonsterInstanceDetails character, PostCardInstanceDetails? postcard, AccessoryInstanceDetails? main,
        AccessoryInstanceDetails? perfume, AccessoryInstanceDetails? broche,
        Action<TransferEquipmentMessage>? swapPostcard, Action<TransferEquipmentMessage, int>? swapAccessory,
        bool movePostcard, bool moveMain, bool movePerfume, bool moveBroche)
    {
        // Read before the first callback, because Show passes the live character, and a swap may
        // change what it wears. The postcard needs no such copy, as it is swapped first.
        var (wornMain, wornPerfume, wornBroche) = (character.MainAccessoryDetails, character.SubAccessoryPerfumeDetails, character.SubAccessoryBrocheDetails);
        if (postcard is not null)
            BulkTransferUtils.SwapPostcard(character.PostCardDetails, postcard, movePostcard, swapPostcard);
        // The slot goes along because one callback serves all three accessories.
        if (main is not null)
            BulkTransferUtils.SwapAccessory(wornMain, main, moveMain, EquipRules.Main, swapAccessory);
        if (perfume is not null)
            BulkTransferUtils.SwapAccessory(wornPerfume, perfume, movePerfume, EquipRules.Perfume, swapAccessory);
        if (broche is not null)
            BulkTransferUtils.SwapAccessory(wornBroche, broche, moveBroche, EquipRules.Brooch, swapAccessory);
    }

    /// <summary>The title depends on what can be transferred.</summary>
    private static string TitleOf(EquipmentInstanceDetails? current, EquipmentInstanceDetails? next)
    {
        // The order of the parts is fixed, since together they form a text key. Gems and research
        // give "BulkTransferGemsResearch"; with nothing to transfer it is
        // "BulkTransferElementTransferTitle".
        var parts = (BulkTransferUtils.CanTransferPeculiarity(current, next) ? "Peculiarity" : "")
            + (BulkTransferUtils.CanTransferGems(current, next) ? "Gems" : "")
            + (BulkTransferUtils.CanTransferResearch(current, next) ? "Research" : "");
        return Title + (parts.Length > 0 ? parts : "ElementTransferTitle");
    }
}

/*
 * Shows a track of rewards that open at certain ranks, and claims them. Initialize begins with a
 * track that has only its name; GetItemsAsync fetches the items and their packages and wraps each
 * in a row. A press goes from the list element through its provider and the page's controller to
 * ClaimTrackAsync, which marks what was paid out, shows the loot and rebuilds the rows. Each row
 * holds a copy of the rank, so Redraw must replace the rows when the rank may have changed.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A reward for reaching a rank.</summary>
public sealed record IAPTrackItemViewModel(IAPTrackItemClient TrackItem, PackagePayout? Reward, long Rank)
{
    /// <summary>
    /// The limit counts as reached: with a requirement of 10, rank 10 is enough and rank 9 leaves
    /// the item locked.
    /// </summary>
    public bool IsReached => Rank >= TrackItem.Requirement;
    public bool IsClaimed => TrackItem.ClaimedFree;
    /// <summary>
    /// Looks at the free reward alone, so an item without a free package is not claimable at any
    /// rank.
    /// </summary>
    public bool IsClaimable => IsReached && !IsClaimed && !string.IsNullOrEmpty(TrackItem.FreePkgId);
    public bool IsLocked => !IsReached;
    public int Requirement => TrackItem.Requirement;
}

public sealed partial class IAPTrackViewModel(
    NetworkService networkService, IPopupFactory popupFactory, PlayerProfile player, OwnedThings owned,
    PackageService packages, SpecialsService specialsService)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    private SpecialViewModel? specialViewModel;

    [ObservableProperty] private IAPTrackClient iapTrack = new();
    /// <summary>
    /// Assigning a new list also announces Rank and HeldStones, which have no setters of their own.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Rank), nameof(HeldStones))] private List<IAPTrackItemViewModel> items = [];

    /// <summary>How far the player is on the way to the last reward.</summary>
    [ObservableProperty] private float progressNormalized;
    [ObservableProperty] private bool isDoingRequest;

    public long Rank => player.Rank;
    public long HeldStones => owned.TotalStones;

    public void Initialize(string name, SpecialViewModel? screen)
    {
        (IapTrack, specialViewModel) = (new() { Name = name }, screen);
        GetItemsAsync().Forget();
        viewMessenger.Register(this);
    }

    public async Task<List<IAPTrackItemViewModel>> GetItemsAsync()
    {
        // A loaded track is not requested again. When the answer is null, TrackItems stays null
        // and a later call asks once more.
        if (IapTrack.TrackItems is null)
        {
            var request = networkService.Do(new IAPListRequest { Track = IapTrack.Name }).ResponseHandling(ResponseHandling.ShowError);
            if (await request.FetchForPageAsync<IAPListResponse>() is { } response)
                IapTrack.TrackItems = response.TrackItems;
        }
        // Without items the earlier rows are kept, and track[^1] below can rely on at least one
        // entry.
        if (IapTrack.TrackItems is not { Count: > 0 } track)
            return Items;
        // OfType drops the null package names before the request; a null answer leaves the rows
        // without rewards.
        var contents = await packages.GetPackagesDictAsync([.. track.Select(static x => x.FreePkgId).OfType<string>()], ResponseHandling.ShowError) ?? [];
        Items = track.ConvertAll(x => new IAPTrackItemViewModel(x, contents.GetValueOrDefault(x.FreePkgId ?? ""), Rank));
        // Measured on the last item: 30 of 120 gives 0.25, and 150 of 120 is clamped to 1. A
        // requirement of 0 counts as 1, which avoids dividing by zero.
        ProgressNormalized = Math.Clamp((float)track[^1].Progress / Math.Max(track[^1].Requirement, 1), 0, 1);
        return Items;
    }

    /// <summary>
    /// One open reward out of the three is enough. An item whose free reward is taken but whose
    /// paid one is not still passes here, unlike in IsClaimable.
    /// </summary>
    public static bool CanClaim(IAPTrackItemViewModel item) =>
        item is { IsReached: true, TrackItem: not { ClaimedFree: true, ClaimedPaid: true, ClaimedPaid2: true } };

    public async Task ClaimTrackAsync(IAPTrackItemViewModel item)
    {
        // A press on a row that cannot be claimed sends no request and shows the contents of its
        // reward instead.
        if (!item.IsClaimable)
        {
            RewardsCheckView.Show(popupFactory, item.Reward, item.IsClaimed ? "ActivityPointTaken" : "StairwayTrackNotYet", [item.Requirement]);
            return;
        }
        if (IsDoingRequest || !CanClaim(item))
            return;
        // The flags are set on the track's item and not on the row, so they remain when Redraw
        // replaces the rows.
        var (record, merged) = (item.TrackItem, new PackagePayout());
        IsDoingRequest = true;
        try
        {
            var request = networkService.Do(new IAPTrackClaimRequest { Track = IapTrack.Name, Item = record.Name });
            if (await request.FetchGoodAsync<IAPTrackClaimResponse>() is not { } response)
                return;
            // The operator evaluates its right side even when the flag is already true, so each
            // payout is merged. A missing payout leaves the flag as it was.
            record.ClaimedFree |= Take(response.FreePayout);
            record.ClaimedPaid |= Take(response.PaidPayout);
            record.ClaimedPaid2 |= Take(response.Paid2Payout);
        }
        finally
        {
            IsDoingRequest = false;
        }
        if (merged.CountAllItems == 0)
            return;
        RewardsLootView.Show(popupFactory, merged);
        // Comes before CheckTrackClaims, which reads IsClaimable from the rows and so needs them
        // to have the current rank.
        Redraw();
        OnPropertyChanged(nameof(IapTrack));
        CheckTrackClaims();

        // Adds a payout to the common loot and reports whether there was one, so that one call
        // serves both the loot and the flag.
        bool Take(PackagePayout? payout)
        {
            if (payout is not null)
                merged.AddPayout(payout);
            return payout is not null;
        }
    }

    /// <summary>Updates the page, since a reward may have raised the player's rank.</summary>
    public void Receive(OwnedChangedMessage message) => Redraw();

    /// <summary>
    /// Copies each row with its item and reward and replaces the rank. The result is a new list, so
    /// the setter announces it.
    /// </summary>
    private void Redraw() => Items = Items.ConvertAll(x => x with { Rank = Rank });

    private void CheckTrackClaims()
    {
        IapTrack.HasClaim = Items.Exists(static x => x.IsClaimable);
        // The notification stays while another row can be claimed, for example one that a higher
        // rank has just opened.
        if (IapTrack.HasClaim)
            return;
        specialsService.RemoveNotification(IapTrack.Name!);
        specialViewModel?.RefreshSpecialsList();
    }
}

/// <summary>Rewards that the player's rank unlocks one after the other.</summary>
public sealed class InvestmentBonusSubscriptionShopController : SpecialDetailsControllerBase<IAPTrackViewModel>
{
    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(ItemName, SpecialViewModel);
}

public sealed class IAPTrackItemElement : ListElementT<IAPTrackItemViewModel>
{
    [Wired]
    public void Claim()
    {
        // A press does nothing when the element has no row or belongs to another kind of provider.
        if (Item is not null)
            (ContentProvider as IAPTrackItemsProvider)?.Claim(Item);
    }
}

[DefaultListElement(typeof(IAPTrackItemElement))]
public sealed class IAPTrackItemsProvider : ListModelContentProvider<IAPTrackItemViewModel>
{
    /// <summary>
    /// Finds the page's controller above the list in the scene; without one the press is dropped.
    /// </summary>
    public void Claim(IAPTrackItemViewModel item) =>
        GetComponentInParent<InvestmentBonusSubscriptionShopController>()?.ViewModel.ClaimTrackAsync(item).Forget();
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Pages of the banners. Marks at both sides show whether another page has a gift or a guaranteed guest.</summary>
[DefaultCarouselElement(typeof(BannerDetailsCarouselElement))]
public sealed class BannerCarouselProvider : CarouselProvider
{
    [Authored] private NotificationDot? PreviousNotificationDot;
    [Authored] private NotificationDot? NextNotificationDot;
    [Authored] private CanvasGroup? PreviousGuaranteeBanner;
    [Authored] private CanvasGroup? NextGuaranteeBanner;
    [Inject] private IPopupFactory popupFactory = null!;

    private int Current => Carousel.CarouselIndexToArray(Carousel.CurrentCarouselIndex);
    private bool CurrentHasGuarantee => CarouselDetailsList.ElementAtOrDefault(Current) is BannerDetails { HasVIPGoal: true };

    public bool HasPreviousBannerFreeGift() => HasFreeGiftInRange(0, Current);

    public bool HasNextBannerFreeGift() => HasFreeGiftInRange(Current + 1, CarouselDetailsList.Count);

    public bool HasFreeGiftInRange(int start, int end) => InRange(start, end).Any(static x => x.IsFreePackageAvailable);

    public bool HasPreviousBannerGuarantee() => !CurrentHasGuarantee && HasGuaranteeInRange(0, Current);

    public bool HasNextBannerGuarantee() => !CurrentHasGuarantee && HasGuaranteeInRange(Current + 1, CarouselDetailsList.Count);

    public bool HasGuaranteeInRange(int start, int end) => InRange(start, end).Any(static x => x.HasVIPGoal);

    public void UpdateGuaranteeNotification()
    {
        if (PreviousGuaranteeBanner != null)
            PreviousGuaranteeBanner.Alpha = HasPreviousBannerGuarantee() ? 1 : 0;
        if (NextGuaranteeBanner != null)
            NextGuaranteeBanner.Alpha = HasNextBannerGuarantee() ? 1 : 0;
    }

    public void OpenFeaturedPopup(List<MonsterInstanceDetails> characters) => SummonFeaturedView.Show(popupFactory, characters);

    protected override void OnUpdateCarouselElement(CarouselDetailsElement element, CarouselDetails details)
    {
        if (details is not BannerDetails banner)
            return;
        element.Details = banner.Refresh();
        Mark(PreviousNotificationDot, HasPreviousBannerFreeGift());
        Mark(NextNotificationDot, HasNextBannerFreeGift());
        UpdateGuaranteeNotification();
    }

    /// <summary>Updates a mark. Unlike other red dots, it is a button that turns the page.</summary>
    private static void Mark(NotificationDot? side, bool hasGift)
    {
        if (side == null)
            return;
        side.OverrideVisible = hasGift;
        (side.canvasGroup.BlocksRaycasts, side.canvasGroup.Interactable) = (hasGift, hasGift);
    }

    private IEnumerable<BannerDetails> InRange(int start, int end) => CarouselDetailsList.Take(end).Skip(start).OfType<BannerDetails>();
}

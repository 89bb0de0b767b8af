using Brindle;

namespace Nightlore;

/// <summary>Pages of specials side by side, to be swiped. Each page is notified when it has been filled, and when the carousel stops on it.</summary>
public sealed class SpecialCarouselProvider : CarouselProvider
{
    protected override void OnCreated()
    {
        base.OnCreated();
        Carousel.OnCarouselIndexCompleted.AddListener(OnSettled);
    }

    protected override void OnDestroyed()
    {
        Carousel.OnCarouselIndexCompleted.RemoveListener(OnSettled);
        base.OnDestroyed();
    }

    protected override void OnUpdateCarouselElement(CarouselDetailsElement element, CarouselDetails details)
    {
        base.OnUpdateCarouselElement(element, details);
        element.GetComponent<ISpecialDetailsController>()?.OnUpdated();
    }

    private void OnSettled(int item) => Carousel.ElementAt(Carousel.CurrentCarouselIndex)?.GetComponent<ISpecialDetailsController>()?.OnShown();
}

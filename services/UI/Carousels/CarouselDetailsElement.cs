using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A page of a carousel, or an item's button beside it. Widgets bind to <c>Details.Name</c> and <c>Selected</c>.</summary>
public class CarouselDetailsElement : ObservableComponent
{
    [Authored] private Image? checkmark;

    /// <summary>A press jumps instead of gliding.</summary>
    [Authored] private bool onSelectImmediate;

    private CarouselDetails? details;
    private int carouselIndex;
    private bool selected;

    public CarouselProvider? ContentProvider { get; set; }
    public Carousel? Carousel => ContentProvider?.Carousel;
    public RectTransform? Template { get; set; }
    public Image? Checkmark => checkmark;
    public bool OnSelectImmediate { get => onSelectImmediate; set => onSelectImmediate = value; }

    public CarouselDetails? Details
    {
        get => details;
        set
        {
            if (SetProperty(ref details, value))
                OnDetailsChanged();
        }
    }

    /// <summary>The number of the page, which has no end in either direction; an item's number on a button.</summary>
    public int CarouselIndex { get => carouselIndex; set => SetProperty(ref carouselIndex, value); }

    /// <summary>It was the page in view when it was last filled.</summary>
    public bool Selected { get => selected; set => SetProperty(ref selected, value); }

    /// <summary>The pool that it came from.</summary>
    internal (string Template, int Item) Pool { get; set; }
    internal bool IsInitialized { get; set; }

    [Wired]
    public void OnClickedSelectionIcon()
    {
        if (Carousel is { } carousel && carousel.CarouselIndexToArray(carousel.CurrentCarouselIndex) != carousel.CarouselIndexToArray(CarouselIndex))
            carousel.GoToIndex(CarouselIndex, OnSelectImmediate);
    }

    protected internal virtual void OnDetailsChanged() { }

    protected internal virtual void OnUpdated() { }
}

/// <summary>The component that a provider's pages have.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DefaultCarouselElementAttribute(Type type) : Attribute
{
    public Type Type { get; } = type;
}

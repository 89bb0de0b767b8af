using Brindle;
using Nightlore.Engine;
using Nightlore.Tests.Kit;
using Xunit;

namespace Nightlore.Tests.Specials;

public sealed class SwipedPagesTests
{
    [Fact]
    public void A_page_is_told_when_it_is_filled_and_when_it_comes_into_view()
    {
        using var kit = new KitScene("Bound carousel");
        var swiped = kit.Add("""
            <object id="pages" name="Swiped" size="780 900"><Carousel m_Content="@cards" m_Viewport="@pages"/> <SpecialCarouselProvider carousel="@pages" m_Binding="Pages"/><object id="cards" name="Cards" fill="parent"/></object>
            """);
        var (provider, carousel) = (swiped.GetComponent<SpecialCarouselProvider>()!, swiped.GetComponent<Carousel>()!);
        kit.WaitFor(() => provider.Loaded);
        kit.Scene.Run(0.5);
        var next = carousel.ElementAt(1)!.SceneObject.AddComponent<Page>();

        provider.Refresh();
        kit.WaitFor(() => provider.Loaded);
        kit.Scene.Run(0.5);
        Assert.Equal((1, 0), (next.Filled, next.Shown));
        carousel.GoToNext();
        kit.Scene.Run(2);
        Assert.Equal(1, next.Shown);
    }

    private sealed class Page : Component, ISpecialDetailsController
    {
        public int Filled { get; private set; }
        public int Shown { get; private set; }
        public string ItemName => "";
        public long Stop => -1;
        public CanvasGroup? RootCanvas { get; set; }
        public RectTransform? View { get; set; }

        public void InitializeSpecialDetailViewModel(SpecialsDetailsViewModelBase special, SpecialViewModel screen) { }

        public void OnUpdated() => Filled++;

        public void OnShown() => Shown++;

        public void OnReturn() { }
    }
}

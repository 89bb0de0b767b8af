/*
 * Tests the looping carousel of the "Bound carousel" page together with the buttons and the strip
 * of names that follow it. Pages are turned through the Carousel, through a button or through a
 * name, and after some scene time the tests compare the page shown with what is marked as
 * selected. The carousel's index runs on past both ends, while buttons and names count from 0
 * within the list.
 */
using Brindle;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class CarouselProviderTests : IDisposable
{
    private readonly KitScene kit = new("Bound carousel");

    private CarouselProvider Provider => kit.Scene.Find<CarouselProvider>("Pages");
    private Carousel Carousel => Provider.Carousel;
    /// <summary>
    /// Reads the name from the element that stands at the current index, so it tells what is on
    /// screen and not what the provider believes.
    /// </summary>
    private string? Shown => Carousel.ElementAt(Carousel.CurrentCarouselIndex)!.GetComponent<CarouselDetailsElement>()!.Details!.Name;

    public void Dispose() => kit.Dispose();

    [Fact]
    public void Pages_turn_without_end_and_buttons_follow()
    {
        Carousel.GoToPrevious();
        kit.Scene.Run(2);
        // One step back from index 0 gives -1, which is the last of the five pages.
        Assert.Equal((-1, "PCRookmere", "PCRookmere"), (Carousel.CurrentCarouselIndex, Shown, Provider.GetCurrentDetails()!.Name));
        for (var i = 0; i < 8; i++)
        {
            Carousel.GoToNext();
            kit.Scene.Run(1);
        }
        // Eight steps on from -1 give 7, and 7 modulo 5 is 2: the third page and the third button.
        Assert.Equal((7, "PCBrackenspire"), (Carousel.CurrentCarouselIndex, Shown));
        Assert.Equal([false, false, true, false, false], Buttons().Select(x => x.Selected));
        // Two templates, and never more than three pages in view.
        Assert.InRange(Carousel.content.ChildCount, 3, 5);

        Buttons()[4].OnClickedSelectionIcon();
        kit.Scene.Run(2);
        Assert.Equal("PCRookmere", Shown);
        var place = Carousel.CurrentCarouselIndex;
        // A click on the button of the page already shown must not turn a whole round to reach it
        // again.
        Buttons()[4].OnClickedSelectionIcon();
        kit.Scene.Run(1);
        Assert.Equal(place, Carousel.CurrentCarouselIndex);
        Assert.Empty(kit.Complaints);
    }

    [Fact]
    public void A_new_list_leaves_out_what_has_no_template_and_goes_where_it_was_asked_to()
    {
        const string card = "Gallery/Carousel/Card";
        kit.Top<CarouselPageView>().ViewModel.Pages =
        [
            new() { Name = "PCRookmere", Template = card },
            new() { Name = "PCAshmere", Template = "Gallery/Carousel/Nowhere" },
            new() { Name = "PCBlackbarrow", Template = card },
        ];
        // Both requests come before the wait for the new list. The page is matched by name, as
        // this is a new object, and the unknown name after it must not undo the request.
        Provider.GoToSelected(new() { Name = "PCBlackbarrow" }, immediate: true);
        Provider.GoToSelected(new() { Name = "PCNobody" }, immediate: true);
        kit.WaitFor(() => Provider.CarouselDetailsList.Count == 2);
        kit.Scene.Run(0.5);
        Assert.Equal((true, "PCBlackbarrow"), (Provider.Loaded, Shown));
        Assert.Equal(2, Buttons().Count);
        Assert.Contains(kit.Complaints, x => x.Contains("'Gallery/Carousel/Nowhere'"));

        // Two pages are left and the second is shown, so the next is the first again.
        Carousel.GoToNext();
        kit.Scene.Run(2);
        Assert.Equal("PCRookmere", Shown);
    }

    [Fact]
    public void A_strip_brings_the_present_item_to_its_middle_and_leads_to_others()
    {
        var strip = kit.Scene.Find<GridView>("Names/Viewport/Content");
        var view = kit.Scene.Find<ScrollViewBase>("Names");
        Assert.Equal(0, Chosen());

        strip.ElementAt(2)!.GetComponent<CarouselPageName>()!.Choose();
        kit.Scene.Run(2);
        Assert.Equal(("PCBrackenspire", 2), (Shown, Chosen()));
        // The third of five pages: the strip is scrolled half way.
        Assert.Equal(0.5f, view.horizontalNormalizedPosition, 0.01f);

        Carousel.GoToPrevious();
        Carousel.GoToPrevious();
        kit.Scene.Run(2);
        kit.SavePicture("carousel");
        Assert.Equal(Shown, ((CarouselDetails)strip.ElementAt(Chosen())!.GetComponent<IListElement>()!.ItemObject!).Name);
        Assert.Empty(kit.Complaints);

        int Chosen()
        {
            // Elements are looked up within the strip's view range, cut off at the five pages.
            // Single also fails if none or more than one is selected.
            var (first, end) = strip.ViewIndexRange;
            return Enumerable.Range(first, Math.Min(end, 5) - first).Single(x => strip.ElementAt(x)!.GetComponent<CarouselPageName>()!.Selected);
        }
    }

    private List<CarouselDetailsElement> Buttons()
    {
        // Fetched from the grid at each call, since a new list of pages changes the buttons.
        var grid = kit.Scene.Find<GridView>("Buttons/Viewport/Content");
        return [.. Enumerable.Range(0, grid.VisibleCount).Select(x => grid.ElementAt(x)!.GetComponent<CarouselDetailsElement>()!)];
    }
}

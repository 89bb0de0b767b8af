/*
 * Shows a carousel filled from a bound list, where each entry names its text and the template that
 * draws it. The model starts with the evening list and can swap in the morning one. Names in the
 * strip find their carousel through the list's content provider and move it to their own index.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A carousel whose pages come from the view model, with a button for each and a strip of names below it.</summary>
[Gallery("Bound carousel", "Game")]
public sealed class CarouselPage() : SamplePage("Gallery/Carousel/Page", typeof(CarouselPageView));

public sealed partial class CarouselPageModel : VisualViewModelBase
{
    private const string Card = "Gallery/Carousel/Card";
    private const string Note = "Gallery/Carousel/Note";

    /// <summary>
    /// Replaced as a whole through the generated property, which raises the change notification;
    /// altering the list in place would raise none.
    /// </summary>
    [ObservableProperty] private List<CarouselDetails> pages = Evening();

    /// <summary>Another, shorter list.</summary>
    [RelayCommand]
    private void ShowMorning() => Pages = [new() { Name = "PCRookmere", Template = Card }, new() { Name = "PCBlackbarrow", Template = Card }];

    /// <summary>
    /// Mixes both templates, so one carousel has to build pages of different kinds. Going from
    /// these five to the morning's two also tests a shrinking list.
    /// </summary>
    private static List<CarouselDetails> Evening() =>
    [
        new() { Name = "PCAshmere", Template = Card },
        new() { Name = "PCBlackbarrow", Template = Note },
        new() { Name = "PCBrackenspire", Template = Card },
        new() { Name = "PCCasQuietStairs", Template = Card },
        new() { Name = "PCRookmere", Template = Note },
    ];
}

/// <summary>A name in the strip.</summary>
public sealed class CarouselPageName : ListElementT<CarouselDetails>
{
    /// <summary>
    /// The strip entry's index is used as the page index, so both must be in the same order. With
    /// another kind of provider the press does nothing.
    /// </summary>
    [Wired]
    public void Choose() => (ContentProvider as CarouselScrollableSelectionProvider)?.Carousel.GoToIndex(Index, immediate: false);
}

public sealed class CarouselPageView : UICanvasView<CarouselPageModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

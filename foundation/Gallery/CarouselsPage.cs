/*
 * Supplies the carousels with their data: postcard addresses and a dozen sample friends. The
 * providers feed such lists to the carousels, and the postcard cell takes its string item as the
 * address of the picture to load.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Carousels", "Foundation")]
public sealed class CarouselsPage() : TemplatePage("Gallery/Carousels");

/// <summary>Shows carousels of postcards and faces, and questions that unfold.</summary>
public sealed class CarouselsPageView : ObservableComponent
{
    public ListModel<string> Postcards { get; } = ["PCAshmere", "PCBlackbarrow", "PCBrackenspire", "PCRookmere", "PCCasQuietStairs"];
    /// <summary>
    /// Friends lists its twelve people twice, so the first twelve show each person once.
    /// </summary>
    public ListModel<ListsPageFriend> Faces { get; } = new([.. ListsPageTexts.Friends().Take(12)]);
}

public sealed class CarouselsPagePostcards : ListModelContentProvider<string>;

public sealed class ListsPageFaces : ListModelContentProvider<ListsPageFriend>;

public sealed class ListsPagePostcardCell : ListsPagePictureCell<string>
{
    protected override void HandleAfterItemChanged(string? old, string? value) => ShowPicture(value);
}

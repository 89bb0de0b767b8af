/*
 * Shows the title and long text of one piece of news in a popup. Show passes the news as the
 * popup's first user object, and OnViewInitialize copies its texts into the view model, whose
 * properties the view can bind to.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NewsItemViewModel : VisualViewModelBase
{
    [ObservableProperty] private string title = "";
    [ObservableProperty] private string description = "";

    public void Initialize(string title, string description) => (Title, Description) = (title, description);
}

/// <summary>One piece of news in full.</summary>
/// <remarks>User objects: the news.</remarks>
public sealed class NewsItemView : UICanvasComponentView<NewsItemViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, NewsClient news) => popupFactory.ShowPopupOnTopAsync<NewsItemView>(news).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Without news at index 0 both texts stay empty; news without a long text shows its title
        // alone.
        if (TryGetUserObject<NewsClient>(userObjects, 0, out var news))
            ViewModel.Initialize(news.Title, news.Textlong ?? "");
    }
}

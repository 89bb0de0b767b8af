using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NewsItemViewModel : VisualViewModelBase
{
    [ObservableProperty] private string title = "";
    [ObservableProperty] private string description = "";
    [ObservableProperty] private NewsItemDetails? detaits;

    public void Initialize(NewsItemDetails details)
    {
        Detaits = details;
        Initialize(details.Title, details.Textlong ?? "");
    }

    public void Initialize(string title, string description) => (Title, Description) = (title, description);
}

/// <summary>One piece of news in full.</summary>
/// <remarks>User objects: the news.</remarks>
public sealed class NewsItemView : UICanvasComponentView<NewsItemViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, NewsItemDetails details) => popupFactory.ShowPopupOnTopAsync<NewsItemView>(details).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<NewsItemDetails>(userObjects, 0, out var details))
            ViewModel.Initialize(details);
    }
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ServerSelectionView : UICanvasComponentView<ServerSelectionViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Lets the player choose a server without moving there.</summary>
    public async Task<ServerItemDetails?> OverrideServerSelectionAsync()
    {
        var server = await ViewModel.OverrideServerSelectionAsync();
        if (!IsDestroyed)
            await popups.CloseThisPopupAsync(this);
        return server;
    }

    protected override void OnViewInitialize(object?[]? userObjects) => InitializeAsync().Forget();

    private async Task InitializeAsync()
    {
        if (!await ViewModel.InitializeAsync() && !IsDestroyed)
            await popups.CloseThisPopupAsync(this);
    }
}

public sealed class ServerItemListElement : ListElementT<ServerItemDetails>;

[DefaultListElement(typeof(ServerItemListElement))]
public sealed class ServerItemContentProvider : ListModelContentProvider<ServerItemDetails>;

public sealed class RegionItemListElement : ListElementT<RegionDetails>;

[DefaultListElement(typeof(RegionItemListElement))]
public sealed class RegionItemContentProvider : ListModelContentProvider<RegionDetails>;

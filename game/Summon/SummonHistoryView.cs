/*
 * Loads the player's past invitations from the server and lists them. When the view opens, the
 * view model sends a request and keeps its task in SpinResultsAsync. Rows of the answer become
 * SummonHistoryItem objects, which sort their guests into a payout with the help of the catalogue.
 * An element of the list can open VideoView for its row.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A past invitation.</summary>
public sealed class SummonHistoryItem
{
    public SummonHistoryItem(SummonHistoryResponseItem item, IModelMultiContainerProvider catalogue)
    {
        (When, Types, CacheProvider) = (item.When, item.Types ?? [], catalogue);
        foreach (var name in Types)
        {
            // Types keeps all names, but only those found here reach the payout: of three names
            // with one unknown, two are added.
            switch (catalogue.Find(name))
            {
                case Monster: PackagePayout.AddMob(name); break;
                case PostCard: PackagePayout.AddPostCards(name); break;
            }
        }
    }

    public long When { get; }
    public List<string> Types { get; }
    public IModelMultiContainerProvider CacheProvider { get; }

    /// <summary>The guests, except any that this version of the game doesn't know.</summary>
    public PackagePayout PackagePayout { get; } = new();
}

public sealed partial class SummonHistoryViewModel(INetworkService networkService, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    /// <summary>
    /// Stays null until an answer has come, and after a failed request, which keeps IsEmpty false.
    /// An answer without rows sets an empty list and makes it true.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty))] private List<SummonHistoryItem>? spinResults;
    [ObservableProperty] private Task<IList<SummonHistoryItem>>? spinResultsAsync;

    /// <summary>Whether the server has answered that there are no past invitations.</summary>
    public bool IsEmpty => SpinResults is { Count: 0 };

    /// <summary>
    /// A second call keeps the first task, even a finished one, so the request isn't repeated.
    /// </summary>
    public void Initialize() => SpinResultsAsync ??= FetchAsync();

    private async Task<IList<SummonHistoryItem>> FetchAsync()
    {
        var response = await networkService.Do(new SummonHistoryRequest()).FetchForPageAsync<SummonHistoryResponse>();
        // After an error, which the player has seen, the page says nothing.
        return response is null ? [] : SpinResults = [.. (response.SpinResults ?? []).Select(x => new SummonHistoryItem(x, catalogue))];
    }
}

/// <summary>Lists the past invitations with their guests.</summary>
public sealed class SummonHistoryView : UICanvasComponentView<SummonHistoryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}

public sealed class SummonHistoryElement : ListElementT<SummonHistoryItem>
{
    [Inject] private IPopupFactory popupFactory = null!;

    [Wired]
    public void Watch()
    {
        if (Item is not null)
            VideoView.Show(popupFactory, Item);
    }
}

[DefaultListElement(typeof(SummonHistoryElement))]
public sealed class SummonHistoryListContentProvider : ListContentProviderAsync<SummonHistoryItem>;

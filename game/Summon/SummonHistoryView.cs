using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One past invitation.</summary>
public sealed class SummonHistoryItem
{
    public SummonHistoryItem(SummonHistoryResponseItem item, IModelMultiContainerProvider catalogue)
    {
        (When, Types, CacheProvider) = (item.When, item.Types ?? [], catalogue);
        foreach (var name in Types)
        {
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

    /// <summary>Who came, as far as this game knows them.</summary>
    public PackagePayout PackagePayout { get; } = new();
}

public sealed partial class SummonHistoryViewModel(INetworkService networkService, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty))] private List<SummonHistoryItem>? spinResults;
    [ObservableProperty] private Task<IList<SummonHistoryItem>>? spinResultsAsync;

    /// <summary>The server has answered, and there is nothing.</summary>
    public bool IsEmpty => SpinResults is { Count: 0 };

    public void Initialize() => SpinResultsAsync ??= FetchAsync();

    private async Task<IList<SummonHistoryItem>> FetchAsync()
    {
        var response = await networkService.Do(new SummonHistoryRequest()).FetchAsync<SummonHistoryResponse>();
        var results = response is { IsErroredOrMaintenance: false } ? response.SpinResults : null;
        return SpinResults = [.. (results ?? []).Select(x => new SummonHistoryItem(x, catalogue))];
    }
}

/// <summary>Who came when.</summary>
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

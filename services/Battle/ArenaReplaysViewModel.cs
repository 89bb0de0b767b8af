using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's past fights, newest first.</summary>
public partial class ArenaReplaysViewModel(IPopupFactory popupFactory, INetworkService networkService) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasReplays))]
    private List<ArenaReplayModel>? replays;

    [ObservableProperty] private Task<List<ArenaReplayModel>?>? replaysRequestAsync;

    public bool HasReplays => Replays is { Count: > 0 };

    public void Initialize() => ReplaysRequestAsync = DoReplaysRequestAsync();

    protected INetworkService Network => networkService;

    /// <returns>Nothing without an answer: the player may have fought.</returns>
    public async Task<List<ArenaReplayModel>?> DoReplaysRequestAsync() => await FetchAsync() is { } found ? Replays = NewestFirst(found) : null;

    /// <summary>Oldest first; nothing without an answer.</summary>
    protected virtual async Task<List<ReplayDesc>?> FetchAsync() =>
        await networkService.Do(new ArenaRequest { Replays = true }).AskQuietly().FetchGoodAsync<ArenaResponse>() is { } response
            ? response.Replays ?? []
            : null;

    [RelayCommand]
    public void ShowReplay(ArenaReplayModel? replay)
    {
        if (replay is not null)
            FightScreens.ShowAsync(popupFactory, replay.Replay).Forget();
    }

    protected static List<ArenaReplayModel> NewestFirst(List<ReplayDesc> replays) =>
        [.. replays.Select(static x => new ArenaReplayModel { User1 = x.Config?.P1, User2 = x.Config?.P2, Winner = x.Winner, Replay = x }).Reverse()];
}

using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A past fight: the user ids of both sides and of the winner.</summary>
public sealed record ArenaReplayModel
{
    public string? User1 { get; init; }
    public string? User2 { get; init; }
    public string? Winner { get; init; }
    public ReplayDesc Replay { get; init; } = null!;
}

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

public abstract class ArenaReplaysView<T> : UICanvasComponentView<T> where T : ArenaReplaysViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}

public sealed class ArenaReplaysView : ArenaReplaysView<ArenaReplaysViewModel>;

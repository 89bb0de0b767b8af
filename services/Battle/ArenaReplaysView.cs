using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>A past fight: the user ids of both sides and of the winner.</summary>
public sealed record ArenaReplayModel
{
    public string? User1 { get; init; }
    public string? User2 { get; init; }
    public string? Winner { get; init; }
    public ReplayDesc Replay { get; init; } = null!;
}

public abstract class ArenaReplaysView<T> : UICanvasComponentView<T> where T : ArenaReplaysViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}

public sealed class ArenaReplaysView : ArenaReplaysView<ArenaReplaysViewModel>;

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Runs the transitions of a story. They are made on first use, as its children.</summary>
public sealed class FullScreenEffectPlaybackController : DialoguePlaybackBase
{
    private FullScreenTransitions transitions = null!;

    public ReplayRecorderHandler RecorderHandler { get; private set; }

    [Inject]
    public void Construct(InjectableInstantiator instantiator) => transitions = new(x =>
        Resources.TryGetAsset<SceneObject>(x, out var template) ? instantiator.Builder(template!).SetParent(Transform).Instantiate() : null);

    /// <exception cref="InvalidOperationException">The story has loaded no transition of this name.</exception>
    public IDialogueFullScreenTransition StartTransition(
        string transitionName, float to, float duration, IReadOnlyDictionary<string, object>? options = null,
        RoutineCancellationToken interruptToken = default) =>
        transitions.Start(transitionName, to, duration, options, interruptToken);

    protected override void OnInitialized() =>
        RecorderHandler = Presenter!.CreateReplayRecorderHandler(nameof(FullScreenEffectPlaybackController), SceneObject, WriteSnapshot, ReadSnapshot);

    protected override void OnUpdate() => transitions.Update(Host.Time.Delta);

    /// <summary>Saves the final state of each transition: a black screen is black again when the reader goes back to it.</summary>
    private void WriteSnapshot(SnapshotWriterScope scope)
    {
        scope.Write(transitions.Count);
        foreach (var (name, to) in transitions.Targets)
        {
            scope.Write(name);
            scope.Write(to);
        }
    }

    private void ReadSnapshot(SnapshotReaderScope scope)
    {
        transitions.UncoverAll();
        for (var left = scope.ReadInt32(); left > 0; left--)
        {
            var (name, value) = (scope.ReadString(), scope.ReadSingle());
            if (name.Length > 0)
                transitions.Rest(name, value);
        }
    }
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Runs the transitions of a story by their names. They are made on first use, as its children.</summary>
public sealed class FullScreenEffectPlaybackController : DialoguePlaybackBase
{
    private readonly Dictionary<string, IDialogueFullScreenTransition> transitions = [];
    private RoutineCancellationToken interruptToken;
    private InjectableInstantiator instantiator = null!;

    public ReplayRecorderHandler RecorderHandler { get; private set; }

    [Inject]
    public void Construct(InjectableInstantiator instantiator) => this.instantiator = instantiator;

    /// <exception cref="InvalidOperationException">The story has loaded no transition of this name.</exception>
    public IDialogueFullScreenTransition StartTransition(
        string transitionName, float to, float duration, IReadOnlyDictionary<string, object>? options = null, RoutineCancellationToken interruptToken = default)
    {
        var transition = GetOrCreateTransition(transitionName);
        if (!transitions.Values.Any(x => x.IsPlaying))
            this.interruptToken = interruptToken;
        transition.Play(to, duration, options);
        return transition;
    }

    protected override void OnInitialized() =>
        RecorderHandler = Presenter!.CreateReplayRecorderHandler(nameof(FullScreenEffectPlaybackController), SceneObject, WriteSnapshot, ReadSnapshot);

    protected override void OnUpdate()
    {
        foreach (var transition in transitions.Values)
        {
            if (!transition.IsPlaying)
                continue;
            if (!interruptToken.IsCancellationRequested)
                transition.UpdateTime(Host.Time.Delta);
            if (interruptToken.IsCancellationRequested || transition.Value == transition.To)
                transition.Complete();
        }
    }

    private IDialogueFullScreenTransition GetOrCreateTransition(string name)
    {
        if (transitions.TryGetValue(name, out var known))
            return known;
        var item = Resources.TryGetAsset<SceneObject>(name, out var template) ? instantiator.Builder(template!).SetParent(Transform).Instantiate() : null;
        if (item?.GetComponent<IDialogueFullScreenTransition>() is not { } transition)
        {
            item?.Destroy();
            throw new InvalidOperationException($"Missing transition {name}: name it in the presets Transitions, or write its address after an @.");
        }
        transitions.Add(name, transition);
        return transition;
    }

    /// <summary>Where each comes to rest: a black screen stays black for whoever goes back to it.</summary>
    private void WriteSnapshot(SnapshotWriterScope scope)
    {
        scope.Write(transitions.Count);
        foreach (var (name, transition) in transitions)
        {
            scope.Write(name);
            scope.Write(transition.To);
        }
    }

    private void ReadSnapshot(SnapshotReaderScope scope)
    {
        foreach (var transition in transitions.Values)
            Rest(transition, 0);
        for (var left = scope.ReadInt32(); left > 0; left--)
        {
            var (name, value) = (scope.ReadString(), scope.ReadSingle());
            if (name.Length > 0)
                Rest(GetOrCreateTransition(name), value);
        }
    }

    private static void Rest(IDialogueFullScreenTransition transition, float value)
    {
        transition.To = value;
        transition.Complete();
    }
}

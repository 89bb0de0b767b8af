using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Transitions by their names. Each is made on its first use and can then be started again and again.</summary>
/// <param name="make">Makes one from its template; none when there is no such template.</param>
public sealed class FullScreenTransitions(Func<string, SceneObject?> make)
{
    private readonly Dictionary<string, IDialogueFullScreenTransition> transitions = [];
    private RoutineCancellationToken interruptToken;

    /// <summary>Where each of them comes to rest.</summary>
    public IEnumerable<(string Name, float To)> Targets => transitions.Select(x => (x.Key, x.Value.To));
    public int Count => transitions.Count;

    /// <exception cref="InvalidOperationException">There is no transition of this name.</exception>
    public IDialogueFullScreenTransition Start(
        string name, float to, float duration, IReadOnlyDictionary<string, object>? options, RoutineCancellationToken interruptToken)
    {
        var transition = GetOrCreate(name);
        if (!transitions.Values.Any(x => x.IsPlaying))
            this.interruptToken = interruptToken;
        transition.Play(to, duration, options);
        return transition;
    }

    public void Update(float seconds)
    {
        foreach (var transition in transitions.Values)
        {
            if (!transition.IsPlaying)
                continue;
            if (!interruptToken.IsCancellationRequested)
                transition.UpdateTime(seconds);
            if (interruptToken.IsCancellationRequested || transition.Value == transition.To)
                transition.Complete();
        }
    }

    /// <summary>Shows one at its end.</summary>
    public void Rest(string name, float value) => Rest(GetOrCreate(name), value);

    public void UncoverAll()
    {
        foreach (var transition in transitions.Values)
            Rest(transition, 0);
    }

    private static void Rest(IDialogueFullScreenTransition transition, float value)
    {
        transition.To = value;
        transition.Complete();
    }

    private IDialogueFullScreenTransition GetOrCreate(string name)
    {
        if (transitions.TryGetValue(name, out var known))
            return known;
        var item = make(name);
        if (item?.GetComponent<IDialogueFullScreenTransition>() is not { } transition)
        {
            item?.Destroy();
            throw new InvalidOperationException($"Missing transition {name}: name it in the presets Transitions, or write its address after an @.");
        }
        transitions.Add(name, transition);
        return transition;
    }
}

namespace Nightlore.Engine;

/// <summary>Moves all tweens on, once per frame, in the order of their start.</summary>
public sealed class Tweens : IDisposable
{
    private readonly List<Tween> running = new(800);

    public Tweens(Host host) => host.On(FrameStep.Tweens, Step);

    public int Count => running.Count;

    internal void Add(Tween tween) => running.Add(tween);

    internal void CancelAll(SceneObject owner, bool callOnComplete)
    {
        // Tweens that are started while these are cancelled aren't cancelled.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (ReferenceEquals(running[i].Owner, owner))
                running[i].Cancel(callOnComplete);
        }
    }

    private void Step()
    {
        // A tween that starts during another one's step also runs in this frame, and shows its first value.
        for (var i = 0; i < running.Count; i++)
            running[i].Run();
        running.RemoveAll(static x => !x.IsRunning);
    }

    public void Dispose()
    {
        foreach (var tween in running.ToArray())
            tween.Cancel();
        running.Clear();
    }
}

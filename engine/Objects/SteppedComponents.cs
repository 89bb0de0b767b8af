namespace Nightlore.Engine;

/// <summary>Components that all take a step in the same part of the frame. Where one fails, the others still take theirs.</summary>
internal abstract class SteppedComponents<T> where T : Component
{
    private readonly List<T> running = [];
    private readonly List<T> stepping = [];
    private readonly Action<T> step;

    protected SteppedComponents(Host host, FrameStep when, Action<T> step)
    {
        this.step = step;
        host.On(when, Step);
    }

    public void Add(T component) => running.Add(component);

    public void Remove(T component) => running.Remove(component);

    private void Step()
    {
        stepping.AddRange(running);
        foreach (var component in stepping)
        {
            if (!component.IsRunning)
                continue;
            try
            {
                step(component);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component}");
            }
        }
        stepping.Clear();
    }
}

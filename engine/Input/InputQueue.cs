namespace Nightlore.Engine;

/// <summary>Input that waits for the frame's input step. The window fills it; tests do, too.</summary>
public sealed class InputQueue
{
    private readonly Lock gate = new();
    private readonly List<InputEvent> waiting = [];

    public void Add(InputEvent input)
    {
        lock (gate)
            waiting.Add(input);
    }

    public void TakeAll(List<InputEvent> into)
    {
        lock (gate)
        {
            into.AddRange(waiting);
            waiting.Clear();
        }
    }
}

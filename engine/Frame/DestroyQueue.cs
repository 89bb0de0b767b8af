namespace Nightlore.Engine;

/// <summary>Objects that were destroyed in this frame and are removed at its end.</summary>
internal sealed class DestroyQueue
{
    private readonly List<EngineObject> waiting = [];

    public void Add(EngineObject item)
    {
        if (!item.IsDestroyed)
            waiting.Add(item);
    }

    public void Run()
    {
        for (var i = 0; i < waiting.Count; i++)
        {
            if (waiting[i] is SceneObject item)
                item.DestroyNow();
            else if (waiting[i] is Component component)
                component.DestroyNow();
        }
        waiting.Clear();
    }
}

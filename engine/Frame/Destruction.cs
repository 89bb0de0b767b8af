namespace Nightlore.Engine;

/// <summary>Objects that were destroyed in this frame and are removed at its end.</summary>
internal sealed class Destruction
{
    private readonly List<EngineObject> doomed = [];

    public void Add(EngineObject item)
    {
        if (!item.IsDestroyed)
            doomed.Add(item);
    }

    public void Run()
    {
        for (var i = 0; i < doomed.Count; i++)
        {
            if (doomed[i] is SceneObject item)
                item.DestroyNow();
            else if (doomed[i] is Component component)
                component.DestroyNow();
        }
        doomed.Clear();
    }
}

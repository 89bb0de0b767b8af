namespace Nightlore.Engine;

public sealed class Scenes
{
    private readonly List<Scene> all = [];

    internal Scenes() => Active = Create("Main");

    public event Action<Scene>? Unloaded;

    /// <summary>The scene that receives new objects without a parent.</summary>
    public Scene Active { get; set; }

    /// <summary>The scene for objects that outlive every change of scene.</summary>
    public Scene Persistent => Find(nameof(Persistent)) ?? Create(nameof(Persistent));

    public IReadOnlyList<Scene> All => all;

    public Scene Create(string name)
    {
        var scene = new Scene(this, name);
        all.Add(scene);
        return scene;
    }

    public Scene? Find(string name) => all.Find(x => x.Name == name);

    /// <summary>Destroys everything in the scene immediately, then raises <see cref="Unloaded"/>.</summary>
    public void Unload(Scene scene) => scene.Unload();

    internal void Forget(Scene scene)
    {
        all.Remove(scene);
        if (Active == scene)
            Active = all.Count > 0 ? all[0] : Create("Main");
        Unloaded.Tell(scene, "the end of a scene");
    }

    internal void UnloadAll()
    {
        foreach (var scene in all.ToArray())
            scene.Unload();
    }
}

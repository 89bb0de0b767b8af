using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The scene that every start of the game begins with.</summary>
public static class BootScene
{
    private const string Name = "Boot";

    /// <summary>What the boot scene looks like at first, without its services: a player sees it while they are put together.</summary>
    public static void ShowTitle(Host host)
    {
        Replace(host, "Title");
        ObjectCopier.Copy(host.Part<TemplateLibrary>().Get("StartUp/Splash"), parent: null);
    }

    public static void Load(Host host)
    {
        CommonUtils.Learn(SaveRecords.Default);
        Replace(host, Name);
        ObjectCopier.Copy(host.Part<TemplateLibrary>().Get("StartUp/Boot"), parent: null);
    }

    /// <summary>Opens an empty scene in place of all others; what is meant to stay stays.</summary>
    public static Scene Replace(Host host, string name)
    {
        var scenes = host.Scenes;
        var scene = scenes.Create(name);
        scenes.Active = scene;
        foreach (var other in scenes.All.Where(x => x != scene && x != scenes.Persistent).ToArray())
            scenes.Unload(other);
        return scene;
    }
}

using Nightlore.Engine;

namespace Nightlore.Tests.Kit;

/// <summary>A gallery page that is a screen, and the warnings and errors that it logged.</summary>
internal sealed class KitScene : IDisposable
{
    public KitScene(string page)
    {
        Scene = GalleryScene.Open(page);
        Game = Scene.Find<SamplePageGame>("Game");
        Scene.Host.Part<GameLog>().Logger.Output = static _ => { };
        Complaints = Scene.Host.ListComplaints();
        var texts = Scene.Host.Part<StringTables>();
        texts.SelectedLocale = texts.FindLocale("en")!;
        Scene.Run(1);
    }

    public GalleryScene Scene { get; }
    public SamplePageGame Game { get; }
    public PopupFactory Popups => Game.Popups;
    public List<string> Complaints { get; }

    public T Top<T>() where T : class =>
        Popups.GetCurrentPopup() as T ?? throw new InvalidOperationException($"On top is {Popups.GetCurrentPopup()}, no {typeof(T).Name}.");

    /// <summary>Adds more objects to the screen, with the same services, assets and view model as the rest.</summary>
    public SceneObject Add(string template)
    {
        var content = ((Component)Popups.GetCurrentPopup()!).Transform.Find("Content")!;
        return Popups.InjectableInstantiator.Builder(Scene.Host.Part<TemplateLibrary>().Parse(template)).SetParent(content, false).Instantiate()!;
    }

    /// <summary>Files are read in real time; the game's clock stands still meanwhile.</summary>
    public void WaitFor(Func<bool> condition) => Scene.Host.Until(condition, 0);

    /// <summary>Reads a picture beforehand, so that it is available at once.</summary>
    public Sprite Load(string address)
    {
        var handle = Scene.Host.Part<AssetLibrary>().Load<Sprite>(address);
        WaitFor(() => handle.IsDone);
        return handle.Result!;
    }

    public void SavePicture(string name) => Scene.SavePicture($"kit-{name}");

    public void Dispose() => Scene.Dispose();
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore.Tests.Kit;

/// <summary>A gallery page that is a screen, with what it complained about.</summary>
internal sealed class KitScene : IDisposable
{
    private static readonly string pictures = Path.Combine(Path.GetDirectoryName(ContentFolder.Find())!, "artifacts", "pictures");

    public KitScene(string page)
    {
        Scene = GalleryScene.Open(page);
        Game = Scene.Find<ScreenPageGame>("Game");
        var log = Scene.Host.Part<GameLog>().Logger;
        log.Output = _ => { };
        log.Written += x =>
        {
            if (x.Type != LogType.Log)
                Complaints.Add(x.Text[(x.Text.IndexOf(']') + 2)..]);
        };
        Scene.Run(1);
    }

    public GalleryScene Scene { get; }
    public ScreenPageGame Game { get; }
    public PopupFactory Popups => Game.Popups;
    public List<string> Complaints { get; } = [];

    public T Top<T>() where T : class => Popups.GetCurrentPopup() as T ?? throw new InvalidOperationException($"On top is {Popups.GetCurrentPopup()}, no {typeof(T).Name}.");

    public void SavePicture(string name) => Scene.SavePicture(Path.Combine(pictures, $"kit-{name}.png"));

    public void Dispose() => Scene.Dispose();
}

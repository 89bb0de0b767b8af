using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Tests.Screens;

/// <summary>A screen in the running game, with a player who has much of everything and a world server of its own.</summary>
internal sealed class PlayedScreen : IDisposable
{
    /// <param name="page">A route, or the gallery page that passes something to it.</param>
    public PlayedScreen(string page)
    {
        Game = new("SamplePlayer");
        Game.OpenPage(page);
        Scene = new(Game.Host);
        Complaints = Game.Host.ListComplaints();
        Scene.Run(0.5);
        Until(() => !Game.IsEarningTold);
    }

    public PlayedGame Game { get; }
    public GalleryScene Scene { get; }
    public PopupFactory Popups => Get<PopupFactory>();

    /// <summary>The popup on top.</summary>
    public IVisualCanvasBase? Current => Game.Current;

    /// <summary>Warnings and errors since the screen was opened.</summary>
    public List<string> Complaints { get; }

    public T Get<T>() where T : notnull => Game.Services.Resolve<T>();

    public T Top<T>() where T : class => Current as T ?? throw new InvalidOperationException($"On top is {Current}, no {typeof(T).Name}.");

    /// <summary>Waits for the results of a press, because the server answers in real time.</summary>
    public void Until(Func<bool> condition) => Game.Until(condition);

    /// <summary>Ends tutorials and closes pinned popups. A tutorial would press buttons on the next screen, or lead away from it.</summary>
    public void Leave()
    {
        Get<StoryEventService>().EndAll();
        foreach (var pinned in Popups.AllPinnedPopups.ToArray())
            Popups.CloseThisPopup(pinned.Popup!);
        Scene.Run(0.5);
    }

    public void SavePicture(string name) => Scene.SavePicture(name);

    public void Dispose() => Game.Dispose();
}

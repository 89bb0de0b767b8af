using Autofac;
using Nightlore.Engine;

namespace Nightlore.Tests.Shell;

/// <summary>The gallery's page of the shell, at home, with the warnings and errors that it logged.</summary>
internal sealed class ShellScene : IDisposable
{
    public ShellScene(bool atHome = true)
    {
        Scene = GalleryScene.Open("Shell");
        Game = Scene.Find<ShellPageGame>("Shell");
        Host.Part<GameLog>().Logger.Output = static _ => { };
        Complaints = Host.ListComplaints();
        if (atHome)
            Scene.Run(1);
    }

    public GalleryScene Scene { get; }
    public ShellPageGame Game { get; }
    public Host Host => Scene.Host;
    public PopupFactory Popups => Game.Popups;
    public PopupNavigation Navigation => Game.Navigation;
    public List<string> Complaints { get; }

    /// <summary>Names of the stack, from the bottom.</summary>
    public string Stack => string.Join(" ", Popups.AllEntriesOnStack.Reverse().Select(x => x.Setting.Name));

    public T Get<T>() where T : notnull => Game.Services.Resolve<T>();

    public T Top<T>() where T : class =>
        Popups.GetCurrentPopup() as T ?? throw new InvalidOperationException($"On top is {Popups.GetCurrentPopup()}, no {typeof(T).Name}.");

    /// <summary>Runs frames until the task is done, for some seconds at most. Reading files takes none of them, however busy the machine is.</summary>
    public T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    public void Await(Task task)
    {
        for (var frames = 0; !task.IsCompleted && frames < 600; frames++)
            Host.Step();
        if (!task.IsCompleted)
            throw new TimeoutException("Still running after ten seconds.");
        task.GetAwaiter().GetResult();
    }

    /// <summary>Files are read in real time, while game time passes much faster.</summary>
    public void AwaitFile(Func<bool> isRead) => Host.Until(isRead, 0);

    public void SavePicture(string name) => Scene.SavePicture($"shell-{name}");

    public void Dispose() => Scene.Dispose();
}

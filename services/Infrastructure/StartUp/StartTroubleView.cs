using Nightlore.Engine;

namespace Nightlore;

/// <summary>The reason why the game can't start, shown in its window while there are no services yet.</summary>
/// <param name="Name">Of its texts: a title, a message, and what the player may do about it.</param>
/// <param name="CanBeMended">Otherwise the game can only be closed.</param>
public sealed record StartTrouble(string Name, bool CanBeMended = true, object? Argument = null);

public sealed class StartTroubleView : Component
{
    [Authored] private Label title = null!;
    [Authored] private Label message = null!;
    [Authored] private Button mend = null!;
    [Authored] private Label mendText = null!;
    [Authored] private Button close = null!;
    [Authored] private Label closeText = null!;

    /// <returns>False if the player would rather close the game.</returns>
    public static async Task<bool> AskAsync(Host host, StartTrouble trouble)
    {
        BootScene.Replace(host, "Trouble");
        var view = ObjectCopier.Copy(host.Part<TemplateLibrary>().Get("StartUp/Trouble"), parent: null).GetComponent<StartTroubleView>()!;
        return await view.AskAsync(trouble);
    }

    public Task<bool> AskAsync(StartTrouble trouble)
    {
        var texts = Host.Part<StringTables>();
        var answer = new FrameTaskSource<bool>();
        title.Text = texts.Get(null, $"{trouble.Name}Title");
        var argument = trouble.Argument is DateTime day ? day.ToString("g", texts.SelectedLocale.Culture) : trouble.Argument;
        message.Text = texts.Get(null, trouble.Name, argument is null ? null : new[] { argument });
        mend.SceneObject.SetActive(trouble.CanBeMended);
        if (trouble.CanBeMended)
            mendText.Text = texts.Get(null, $"{trouble.Name}Confirm");
        closeText.Text = texts.Get(null, "AccountUnknownCancel");
        mend.OnClick.AddListener(() => answer.TrySetResult(true));
        close.OnClick.AddListener(() => answer.TrySetResult(false));
        return answer.Task;
    }
}

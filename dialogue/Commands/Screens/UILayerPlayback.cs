using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Holds the layers of a story's screen. Each is made once and takes no touches.</summary>
[Requires(typeof(UICanvasFragmentLocations))]
public sealed class UILayerPlayback : DialoguePlaybackBase
{
    private const float UsualTime = 0.5f;

    private readonly Dictionary<string, CanvasGroup> instances = [];

    /// <summary>The visible layers, which are shown again when the reader goes back in the story.</summary>
    private readonly PlaybackValue<string[]> shown = new(nameof(shown), []);
    private UILayerCommandLoader loader = null!;
    private InjectableInstantiator instantiator = null!;

    [Inject]
    public void Constructor(UILayerCommandLoader loader, InjectableInstantiator instantiator) => (this.loader, this.instantiator) = (loader, instantiator);

    public void Show(CanvasGroup instance, bool show, float time)
    {
        Tween.CancelAll(instance.SceneObject);
        instance.BlocksRaycasts = false;
        if (show)
            instance.SceneObject.SetActive(true);
        if (time == 0)
        {
            instance.Alpha = show ? 1 : 0;
            instance.SceneObject.SetActive(show);
            return;
        }
        var fade = Tween.Alpha(instance, show ? 1 : 0, time);
        if (!show)
            fade.OnComplete = () => instance.SceneObject.SetActive(false);
    }

    protected override void OnInitialized()
    {
        var key = Presenter!.CreateCommandKey<UILayerCommandKey>();
        Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(key, RunCommand));
        Presenter.CreateReplayRecorderHandler(nameof(UILayerPlayback), SceneObject, x => shown.Write(x), ReadSnapshot);
    }

    private void RunCommand(IRunDialogueCommandContext context)
    {
        context.Success = true;
        context.Routine = this.StartRoutine(RunCommandRoutine(context.Command, context.Presenter));
    }

    private IEnumerator RunCommandRoutine(DialogueCommand command, DialogueScriptPresenterBase presenter)
    {
        if (UILayerCommandKey.GetAssetKey(command, presenter.Resources) is not var (_, name, _))
        {
            presenter.LogWarning($"There is no layer '{command}' to show: name it in the presets UITemplates, or write its address after an @.");
            yield break;
        }
        var show = !command.ContainsKV(UILayerCommandKey.HIDE);
        if (!instances.ContainsKey(name))
            yield return loader.LoadMissing(command, presenter);
        if (FindOrMake(name) is not { } instance)
            yield break;
        shown.Value = show ? [.. shown.Value.Except([name]), name] : [.. shown.Value.Except([name])];
        Show(instance, show, command.ParseFloatForKey(UILayerCommandKey.TIME, UsualTime));
    }

    private CanvasGroup? FindOrMake(string name)
    {
        if (instances.TryGetValue(name, out var known))
            return known;
        if (!Resources.TryGetAsset<SceneObject>(name, out var template))
            return null;
        var layout = GetComponent<UICanvasFragmentLocations>()!.MidgroundLayout;
        var made = instantiator.Builder(template!).SetParent(layout).Rename(name).Instantiate()!;
        var group = made.GetOrAddComponent<CanvasGroup>();
        (group.Alpha, group.BlocksRaycasts) = (0, false);
        instances.Add(name, group);
        return group;
    }

    private void ReadSnapshot(SnapshotReaderScope scope)
    {
        shown.Read(scope);
        foreach (var name in instances.Keys.Union(shown.Value).ToArray())
        {
            if (FindOrMake(name) is { } instance)
                Show(instance, shown.Value.Contains(name), 0);
        }
    }
}

using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Runtime.CompilerServices;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How an object was created, and all commands it has got since. Going back in the story creates it anew by these.</summary>
public sealed record SceneObjectHistory(Func<SceneObject?> Make, Action<SceneObject>[] Changes);

/// <summary>Effects, props and cameras of one scene, by name. Actors are in <see cref="StageCast"/>.</summary>
public sealed class DialogueSceneObjectsManager(RenderTextureFadeService? fadeService)
{
    private const int NoPriority = -1;

    private readonly ConditionalWeakTable<SceneObject, SceneObjectHistory> histories = [];

    /// <summary>They fade out, and are switched off at the end, unless they are called back.</summary>
    private readonly HashSet<SceneObject> leaving = [];

    public DialogueScene? Scene { get; set; }

    /// <summary>Those of the story that plays; none before it is connected.</summary>
    public StoryEventResources? Resources { get; set; }
    public RenderTextureFadeService? FadeService => fadeService;

    /// <summary>In the order in which they came. Some may be destroyed.</summary>
    public List<SceneObject> Objects { get; } = [];

    private DialogueScene ConnectedScene => Scene ?? throw new InvalidOperationException("These objects belong to no scene yet.");

    /// <summary>Loads a template, if need be, under the key by which it is instantiated.</summary>
    public Task LoadObjectAsync(string? key, string? asKey, string address)
    {
        var template = asKey ?? key;
        return template is null || Resources is not { } resources
            ? Task.CompletedTask
            : resources.LoadSingleMissingAssetAsync(template, address, typeof(SceneObject));
    }

    /// <summary>None when the template is not loaded.</summary>
    public SceneObject? InstantiateObject(string key, string? asKey) =>
        Resources?.GetAssetOrDefault<SceneObject>(asKey ?? key) is { } template
            ? Begin(InstantiateTemplate(template, key), () => InstantiateObject(key, asKey)) : null;

    public T? InstantiateComponent<T>(string key, string? asKey) where T : class =>
        Resources?.GetAssetOrDefault<SceneObject>(asKey ?? key) is { } template && template.GetComponent<T>() is not null
            ? InstantiateTemplate(template, key)?.GetComponent<T>()
            : null;

    public SceneObject? InstantiateTemplate(SceneObject template, string? newName)
    {
        var scene = ConnectedScene;
        var resources = Resources ?? throw new InvalidOperationException($"'{template.Name}' can't come on stage before a story plays.");
        var name = string.IsNullOrEmpty(newName) ? template.Name : newName;
        if (resources.Scope.InstantiatorBuild(template).Rename(name).SetParent(scene.Transform).Instantiate() is not { } instance)
            return null;
        instance.SetLayerDescending(scene.SceneObject.Layer);
        RegisterObject(instance);
        return instance;
    }

    public void RegisterObject(SceneObject instance)
    {
        if (Objects.Contains(instance))
            return;
        Objects.Add(instance);
        foreach (var component in instance.GetComponents<IDialogueSceneObject>())
            component.OnSceneObjectCreated();
    }

    public void UnregisterObject(SceneObject instance) => Objects.Remove(instance);

    /// <summary>Visible, and not fading out.</summary>
    public bool IsOnStage(SceneObject item) => item.ActiveSelf && !leaving.Contains(item);

    /// <summary>Shows the object again, also while it fades out.</summary>
    public void CallBack(SceneObject item)
    {
        if (leaving.Remove(item))
            fadeService?.ForceCompleteFade(item);
        item.SetActive(true);
    }

    /// <returns>None for objects that belong to the stage's own template.</returns>
    public SceneObjectHistory? HistoryOf(SceneObject item) => histories.TryGetValue(item, out var history) ? history : null;

    /// <summary>Remembers a command that has changed an object.</summary>
    public void Remember(SceneObject item, Action<SceneObject> change)
    {
        if (HistoryOf(item) is { } history)
            histories.AddOrUpdate(item, history with { Changes = [.. history.Changes, change] });
    }

    /// <summary>Creates the object anew by its history, without later movements.</summary>
    public SceneObject? MakeAnew(SceneObjectHistory history)
    {
        if (history.Make() is not { } item)
            return null;
        foreach (var change in history.Changes)
            change(item);
        histories.AddOrUpdate(item, history);
        return item;
    }

    public SceneObject? GetObject(string? objectName) => Objects.Find(x => x != null && x.Name == objectName);

    public List<SceneObject> GetObjects(string? objectName) => Objects.FindAll(x => x != null && x.Name == objectName);

    public void GetObjects(string? objectName, List<SceneObject> list)
    {
        list.Clear();
        list.AddRange(Objects.Where(x => x != null && x.Name == objectName));
    }

    public bool TryGetObjectComponent<T>(string objectName, [NotNullWhen(true)] out T? component) where T : class =>
        (component = GetObject(objectName)?.GetComponent<T>()) is not null;

    public bool ContainsObject(string? key) => GetObject(key) is not null;

    public bool DestroyObject(string? name)
    {
        if (GetObject(name) is not { } item)
            return false;
        DestroyObject(item);
        return true;
    }

    public void DestroyObject(SceneObject item)
    {
        foreach (var component in item.GetComponents<IDialogueSceneObject>())
            component.OnSceneObjectDestroyed();
        // A camera that goes is live no more, also for the next command of the same frame.
        item.SetActive(false);
        item.Destroy();
        Objects.Remove(item);
        leaving.Remove(item);
    }

    /// <summary>Hides all of that name.</summary>
    public bool ClearObject(string? name)
    {
        var found = GetObjects(name);
        found.ForEach(static x => x.SetActive(false));
        return found.Count > 0;
    }

    public IDialogueCamera? GetCamera(string? key) => GetObject(key)?.GetComponent<IDialogueCamera>();

    public IDialogueCamera? GetCameraOrDefault(string? key) => GetCamera(key) ?? MainCamera;

    /// <summary>Copies a camera under a new name. A name that is taken, or a source that is missing, gives none.</summary>
    /// <param name="priorityType">A number, or the priority of "copy", "default" or a named camera, with an offset: `copy+1`.</param>
    public IDialogueCamera? CopyCamera(string cameraName, string? cameraToCopy, string? priorityType)
    {
        var source = Is(cameraToCopy, CommonCommandKeys.Default) ? MainCamera
            : Is(cameraToCopy, CommonCommandKeys.Current) ? Scene?.MainCameraBrain?.Next?.GetComponent<IDialogueCamera>() ?? MainCamera
            : GetCameraOrDefault(cameraToCopy);
        if (source is null || GetCamera(cameraName) is not null)
            return null;
        var priority = PriorityOf(priorityType, source);
        if (InstantiateTemplate(source.SceneObject, cameraName)?.GetComponent<IDialogueCamera>() is not { } copy)
            return null;
        // Of one that travels it is the end that counts.
        if (copy is DialogueCamera own && source is DialogueCamera original)
            own.View = original.View;
        copy.Priority = priority;
        Begin(copy.SceneObject, () => CopyCamera(cameraName, source.SceneObject.Name, priorityType)?.SceneObject);
        return copy;
    }

    /// <summary>Shows a camera by putting it above all others.</summary>
    public IDialogueCamera? SelectCamera(string? cameraName)
    {
        var main = MainCamera;
        if ((Is(cameraName, CommonCommandKeys.Default) ? main : GetCamera(cameraName)) is not { } target)
            return null;

        var highest = NoPriority;
        var lowered = new List<IDialogueCamera>();
        foreach (var item in Objects)
        {
            if (item == null || item.GetComponent<IDialogueCamera>() is not { } camera || ReferenceEquals(camera, target)
                || ReferenceEquals(camera, main) || camera.Priority <= highest)
            {
                continue;
            }
            lowered.Add(camera);
            highest = camera.Priority;
        }
        lowered.ForEach(static x => x.Priority = NoPriority);
        if (main is not null && !ReferenceEquals(target, main))
            main.Priority = NoPriority;
        target.Priority = Math.Max((main?.Priority ?? NoPriority) + 1, highest + 1);
        target.SceneObject.SetActive(true);
        return target;
    }

    /// <summary>Ends a fade that is under way.</summary>
    public void FadeIn(SceneObject sceneObject, float duration) => StartFadeInRoutine(sceneObject, duration, default);

    public void FadeOut(SceneObject sceneObject, float duration) => StartFadeOutRoutine(sceneObject, duration, default);

    public Routine? StartFadeInRoutine(SceneObject sceneObject, float duration, RoutineCancellationToken token) =>
        Start(sceneObject, FadeInRoutine(sceneObject, duration, token));

    public Routine? StartFadeOutRoutine(SceneObject sceneObject, float duration, RoutineCancellationToken token) =>
        Start(sceneObject, FadeOutRoutine(sceneObject, duration, token));

    public IEnumerator FadeInRoutine(SceneObject sceneObject, float duration, RoutineCancellationToken token)
    {
        var (layer, order) = GetSortingLayerAndOrder(sceneObject);
        var entry = Scene?.OutputCamera is { } camera ? fadeService?.FadeIn(sceneObject, camera, duration, layer, order) : null;
        while (entry?.Holds(sceneObject) == true && !token.IsCancellationRequested)
            yield return null;
    }

    /// <summary>In the end the object is switched off, also when there is no stage on which it could fade.</summary>
    public IEnumerator FadeOutRoutine(SceneObject sceneObject, float duration, RoutineCancellationToken token)
    {
        var (layer, order) = GetSortingLayerAndOrder(sceneObject);
        if (Scene?.OutputCamera is not { } camera || fadeService?.FadeOut(sceneObject, camera, duration, layer, order) is not { } entry)
        {
            sceneObject.SetActive(false);
            yield break;
        }
        leaving.Add(sceneObject);
        entry.AddCompleteListener(sceneObject, () =>
        {
            if (leaving.Remove(sceneObject))
                sceneObject.SetActive(false);
        });
        while (entry.Holds(sceneObject) && !token.IsCancellationRequested)
            yield return null;
    }

    public static (int Layer, int Order) GetSortingLayerAndOrder(SceneObject sceneObject)
    {
        if (sceneObject.GetComponent<ISceneObjectSorting>() is { } sorting)
            return (sorting.SortingLayerID, sorting.SortingOrder);
        return sceneObject.GetComponent<WorldRenderer>() is { } renderer ? (renderer.SortingLayer, renderer.SortingOrder) : default;
    }

    private SceneObject? Begin(SceneObject? item, Func<SceneObject?> make)
    {
        if (item is not null)
            histories.AddOrUpdate(item, new(make, []));
        return item;
    }

    private IDialogueCamera? MainCamera => Scene?.DefaultVirtualCamera?.GetComponent<IDialogueCamera>();

    private Routine? Start(SceneObject sceneObject, IEnumerator fade)
    {
        CallBack(sceneObject);
        fadeService?.ForceCompleteFade(sceneObject);
        return ConnectedScene.StartRoutine(fade);
    }

    private int PriorityOf(string? text, IDialogueCamera source)
    {
        if (string.IsNullOrEmpty(text))
            return NoPriority;
        if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number))
            return number;
        var sign = text.IndexOfAny(['+', '-']);
        var word = sign < 0 ? text : text[..sign];
        var offset = sign >= 0 && int.TryParse(text[sign..], NumberStyles.Integer, CultureInfo.InvariantCulture, out var given) ? given : 0;
        if (Is(word, "copy"))
            return source.Priority + offset;
        if (Is(word, CommonCommandKeys.Default))
            return (MainCamera?.Priority ?? NoPriority) + offset;
        var named = Objects.Find(x => x != null && Is(x.Name, word) && x.GetComponent<IDialogueCamera>() is not null);
        return (named?.GetComponent<IDialogueCamera>()?.Priority ?? NoPriority) + offset;
    }

    private static bool Is(string? text, string word) => word.Equals(text, StringComparison.OrdinalIgnoreCase);
}

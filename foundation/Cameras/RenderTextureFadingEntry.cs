using Nightlore.Engine;

namespace Brindle;

/// <summary>A faded object and the layers that its parts had before the fade, to which they return.</summary>
public sealed record SceneObjectFadeReference(SceneObject go, Camera camera, int originalLayer, IReadOnlyList<(SceneObject Item, int Layer)> Layers);

/// <summary>A running fade of one object, or of several that began to fade out together.</summary>
public sealed class RenderTextureFadingEntry
{
    private readonly List<SceneObjectFadeReference> references = [];
    private readonly IReadOnlyList<RenderTextureFadingEntry> running;
    private TaskCompletionSource? completion;
    private readonly List<(SceneObject Item, Action Callback)> whenFadedOut = [];
    private Action? onStart;

    /// <param name="running">All running fades, including this one.</param>
    internal RenderTextureFadingEntry(
        float from, float to, float fadeTime, RenderTextureFullScreenMeshRenderer fullScreenRenderer, RuntimeRenderTextureData stage,
        IReadOnlyList<RenderTextureFadingEntry> running) =>
        (From, To, FadeTime, FullScreenRenderer, Stage, this.running) = (from, to, fadeTime, fullScreenRenderer, stage, running);

    public float From { get; }
    public float To { get; }
    public float FadeTime { get; }
    public float Elapsed { get; private set; }
    public RenderTextureFullScreenMeshRenderer FullScreenRenderer { get; }
    public RuntimeRenderTextureData Stage { get; }
    public bool Started { get; set; }
    public bool Finished { get; private set; }

    /// <summary>Called for every object that has faded out; never after a fade-in.</summary>
    public Action? OnComplete { get; set; }

    /// <summary>Called when another object joins.</summary>
    public Action? OnAdded { get; set; }

    public Task Task => Finished ? Task.CompletedTask : (completion ??= new()).Task;

    private bool FadesOut => To == 0;

    /// <summary>Adds a callback for the start of the fade; called at once if the fade has begun. Callbacks may not start or end fades.</summary>
    public void AddStartListener(Action? callback)
    {
        if (Started)
            callback?.Invoke();
        else
            onStart += callback;
    }

    /// <summary>
    /// Adds a callback that is called when this object, and no other, has faded out. It is dropped when a new fade takes the object over,
    /// because an object that is shown again hasn't gone.
    /// </summary>
    public void AddCompleteListener(SceneObject item, Action callback) => whenFadedOut.Add((item, callback));

    /// <summary>True while the object fades in this entry.</summary>
    public bool Holds(SceneObject item) => !Finished && IndexOf(item) >= 0;

    public void NotifyStart()
    {
        if (Started)
            return;
        Started = true;
        onStart.Tell("the start of a fade");
    }

    public void NotifyOnAdded() => OnAdded.Tell("another part of a fade");

    /// <summary>Takes one object out, as if its fade were over. The others go on.</summary>
    public void CompleteSceneObjectAndRemoveFromList(SceneObject item, int index)
    {
        if (item == null)
            return;
        Restore(references[index]);
        references.RemoveAt(index);
        whenFadedOut.RemoveAll(x => ReferenceEquals(x.Item, item));
        if (FadesOut)
            OnComplete.Tell("the end of a fade");
    }

    public void Complete()
    {
        if (Finished)
            return;
        Finished = true;
        var faded = references.ToArray();
        references.Clear();

        // All objects return to their layers before any callback runs, because a callback may let them fade in again.
        foreach (var reference in faded)
            Restore(reference);
        foreach (var reference in faded)
        {
            if (FadesOut && reference.go != null)
                OnComplete.Tell("the end of a fade");
        }
        foreach (var (item, callback) in whenFadedOut)
        {
            if (item != null)
                callback.Tell("the end of an object's fade");
        }
        Stage.Release();
        completion?.TrySetResult();
    }

    internal void Add(SceneObjectFadeReference reference) => references.Add(reference);

    /// <summary>Returns the layer that a part of the faded objects had before the fade, or null for other objects.</summary>
    internal int? OriginalLayerOf(SceneObject part)
    {
        foreach (var reference in references)
        {
            foreach (var (item, layer) in reference.Layers)
            {
                if (ReferenceEquals(item, part))
                    return layer;
            }
        }
        return null;
    }

    internal int IndexOf(SceneObject item) => references.FindIndex(x => ReferenceEquals(x.go, item));

    /// <summary>Applies the transparency for the time elapsed, then advances the time. Returns false at the end of the fade.</summary>
    internal bool Step(float dt)
    {
        var t = FadeTime > 0 ? Math.Min(Elapsed / FadeTime, 1) : 1;
        Elapsed += dt;
        FullScreenRenderer.SetAlpha(From + t * (To - From));
        if (t < 1 || FadeTime <= 0 && !Started)
        {
            NotifyStart();
            return true;
        }
        return false;
    }

    /// <summary>
    /// Restores the layer of objects that were added below a faded object during the fade; on the stage's layer, they would be invisible afterwards.
    /// </summary>
    private void BringBackNewcomers(Transform at, int layer)
    {
        if (at.SceneObject.Layer == Stage.SceneObjectLayer)
            at.SceneObject.Layer = layer;
        for (var i = 0; i < at.ChildCount; i++)
            BringBackNewcomers(at.GetChild(i), layer);
    }

    /// <summary>Restores the layers of an object's parts. Parts that another fade also holds move to that fade's stage.</summary>
    private void Restore(SceneObjectFadeReference reference)
    {
        foreach (var (part, layer) in reference.Layers)
        {
            if (part != null)
                part.Layer = running.FirstOrDefault(x => x != this && x.OriginalLayerOf(part) is not null)?.Stage.SceneObjectLayer ?? layer;
        }
        if (reference.go != null)
            BringBackNewcomers(reference.go.Transform, reference.originalLayer);
    }
}

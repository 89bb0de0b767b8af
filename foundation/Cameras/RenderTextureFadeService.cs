using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Fades objects of many overlapping parts as one picture: a stage draws them, and the picture of the stage fades.
/// Fade-outs that begin together share a stage.
/// </summary>
public class RenderTextureFadeService(RenderTextureProvider provider) : IPostLateTickable
{
    /// <summary>Seconds within which another object may join a fade-out, and by which their lengths may differ.</summary>
    private const float Together = 0.05f;
    private const float QuadDepth = 10;

    private readonly Host host = Host.Current;
    private readonly List<RenderTextureFadingEntry> activeFades = [];

    /// <summary>Returns null when all stages are in use.</summary>
    public RenderTextureFadingEntry? FadeIn(SceneObject item, Camera camera, float time, int sortingLayerId, int sortingOrder)
    {
        ForceCompleteFade(item);
        if (Fade(item, camera, 0, 1, time) is not { } entry)
            return null;
        (entry.FullScreenRenderer.SortingLayerID, entry.FullScreenRenderer.SortingOrder) = (sortingLayerId, sortingOrder);
        return entry;
    }

    /// <summary>Returns null when all stages are in use. The object itself stays visible at the end; listeners to the entry's completion hide it.</summary>
    public RenderTextureFadingEntry? FadeOut(SceneObject item, Camera camera, float time, int sortingLayerId, int sortingOrder)
    {
        ForceCompleteFade(item);
        if (AddToRunningFade(item, camera, 1, 0, time, sortingLayerId, sortingOrder, out var running))
            return running;
        if (Fade(item, camera, 1, 0, time) is not { } entry)
            return null;
        (entry.FullScreenRenderer.SortingLayerID, entry.FullScreenRenderer.SortingOrder) = (sortingLayerId, sortingOrder);
        entry.NotifyStart();
        return entry;
    }

    public bool IsFading(SceneObject item) => activeFades.Exists(x => x.IndexOf(item) >= 0);

    /// <summary>Takes the object out of its fades, as if they were over.</summary>
    public void ForceCompleteFade(SceneObject item)
    {
        foreach (var entry in activeFades.ToArray())
        {
            if (entry.IndexOf(item) is >= 0 and var index)
                entry.CompleteSceneObjectAndRemoveFromList(item, index);
        }
    }

    public void ForceCompleteAllFades()
    {
        var fades = activeFades.ToArray();
        activeFades.Clear();
        foreach (var entry in fades)
            entry.Complete();
    }

    public void PostLateTick()
    {
        if (activeFades.Count == 0)
            return;
        var finished = host.Lists.Take<RenderTextureFadingEntry>();
        for (var i = 0; i < activeFades.Count; i++)
        {
            if (!activeFades[i].Step(host.Time.Delta))
                finished.Add(activeFades[i]);
        }
        foreach (var entry in finished)
        {
            entry.Complete();
            activeFades.Remove(entry);
        }
        host.Lists.Give(finished);
    }

    /// <summary>Runs the fades as a routine, for callers outside a container that ticks. Ends with the last fade.</summary>
    public IEnumerator ProcessFades()
    {
        while (activeFades.Count > 0)
        {
            PostLateTick();
            yield return null;
        }
    }

    protected RenderTextureFadingEntry? Fade(SceneObject item, Camera camera, float from, float to, float time)
    {
        // The texture has the size of the camera's target; in another size, the object would look softer during the fade.
        if (!provider.TryGetOrCreate(((int)camera.TargetSize.X, (int)camera.TargetSize.Y), provider.FindUnusedLayer(), out var stage))
            return null;

        var reference = Remember(item, camera);
        stage!.SetCullingLayerForSceneObject(item, recursively: true);
        var stageCamera = stage.CreateRenderTextureCameraFrom(camera);
        var quad = stage.CreateFullScreenRenderer(QuadDepth);
        quad.SceneObject.Layer = camera.SceneObject.Layer;
        quad.SetAlpha(from);

        // The texture must contain the object in the first frame that shows it, or the object flickers.
        stageCamera.RenderNow();
        var entry = new RenderTextureFadingEntry(from, to, time, quad, stage, activeFades);
        entry.Add(reference);
        activeFades.Add(entry);
        return entry;
    }

    /// <summary>Finds a fade that an object can join. A stage has one camera, so only objects that the same camera sees can share it.</summary>
    protected bool TryGetExistingFade(float from, float to, float time, Camera camera, out RenderTextureFadingEntry? entry)
    {
        entry = activeFades.Find(x => x.From == from && x.To == to && Math.Abs(x.FadeTime - time) < Together
            && x.Elapsed < x.FadeTime && x.Elapsed < Together && ReferenceEquals(x.Stage.BaseCamera, camera));
        return entry is not null;
    }

    protected bool AddToRunningFade(
        SceneObject item, Camera camera, float from, float to, float time, int sortingLayerId, int sortingOrder, out RenderTextureFadingEntry? entry)
    {
        if (!TryGetExistingFade(from, to, time, camera, out entry))
            return false;

        var reference = Remember(item, camera);
        entry!.Stage.SetCullingLayerForSceneObject(item, recursively: true);
        entry.Add(reference);
        entry.FullScreenRenderer.SortingLayerID = sortingLayerId;
        entry.FullScreenRenderer.SortingOrder = Math.Max(sortingOrder, entry.FullScreenRenderer.SortingOrder);
        entry.Stage.RenderTextureCamera!.RenderNow();
        entry.NotifyOnAdded();
        return true;
    }

    private SceneObjectFadeReference Remember(SceneObject item, Camera camera) => new(
        item, camera, LayerBeforeFades(item), [.. item.GetComponentsInChildren<Transform>().Select(x => (x.SceneObject, LayerBeforeFades(x.SceneObject)))]);

    /// <summary>Returns the layer that the part had before a fade moved it onto a stage.</summary>
    private int LayerBeforeFades(SceneObject part) =>
        activeFades.Select(x => x.OriginalLayerOf(part)).FirstOrDefault(static x => x is not null) ?? part.Layer;
}

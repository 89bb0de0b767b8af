using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Provides stages: at most eight, each with an object layer of its own.</summary>
[GameEntryPointInitializeAfter(typeof(IAssetCatalogService))]
public sealed class RenderTextureProvider : IGameEntryPointInitializerAsync
{
    public const int MaxRenderTextureCount = 8;
    public const int RenderTextureLayerMaskEnd = Layers.FirstStage;
    private const string MaterialName = "RenderTextureStage-Material";

    private readonly Host host = Host.Current;
    private readonly List<RuntimeRenderTextureData> renderers = [];
    private readonly Dictionary<int, int> usedLayers = [];
    private Mesh? fullScreenMesh;

    /// <summary>The material that draws the pictures of stages. If null, they are drawn with their tint only.</summary>
    public Material? UnlitStageMaterial { get; private set; }

    /// <summary>The number of stages in use.</summary>
    public int Count => renderers.Count;

    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        var effects = host.Part<EffectLibrary>();
        if (effects.Has(MaterialName))
            UnlitStageMaterial = effects.Make(MaterialName);
        return Task.CompletedTask;
    }

    /// <summary>Returns null when all stages are in use.</summary>
    public RuntimeRenderTextureData? Create((int Width, int Height) size) => TryGetOrCreate(size, FindUnusedLayer(), out var stage) ? stage : null;

    /// <summary>Always creates a new stage, with the given index. Returns false when all stages are in use or the index is out of range.</summary>
    public bool TryGetOrCreate((int Width, int Height) size, int layer, out RuntimeRenderTextureData? stage)
    {
        stage = null;
        if (usedLayers.Count >= MaxRenderTextureCount || layer is < 0 or >= MaxRenderTextureCount)
            return false;
        stage = new(this, UnlitStageMaterial, size, layer);
        renderers.Add(stage);
        usedLayers[layer] = usedLayers.GetValueOrDefault(layer) + 1;
        return true;
    }

    /// <summary>The lowest free index, or -1.</summary>
    public int FindUnusedLayer()
    {
        for (var i = 0; i < MaxRenderTextureCount; i++)
        {
            if (!usedLayers.ContainsKey(i))
                return i;
        }
        return -1;
    }

    /// <summary>Returns a mesh that fills the camera's view. The first call creates it; later calls return the same mesh, whatever their arguments.</summary>
    public Mesh GetOrCreateFullScreenMesh(Camera camera, float z) => fullScreenMesh ??= QuadMesh.FillView(camera, z);

    public static Mesh CreateQuadMesh(Vector3 size, Matrix4x4 worldToLocal)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        QuadMesh.GetCorners(size, worldToLocal, corners);
        return QuadMesh.Create(corners);
    }

    /// <summary>Replaces the list's content with the corners that <see cref="CreateQuadMesh"/> uses.</summary>
    public static void GetMeshVertices(Vector3 size, List<Vector3> corners, Matrix4x4 worldToLocal)
    {
        Span<Vector3> found = stackalloc Vector3[4];
        QuadMesh.GetCorners(size, worldToLocal, found);
        corners.Clear();
        corners.AddRange(found);
    }

    public void Release(RuntimeRenderTextureData? stage)
    {
        if (stage is null || !renderers.Remove(stage))
            return;
        if (--usedLayers[stage.Layer] == 0)
            usedLayers.Remove(stage.Layer);
        stage.RemoveProviderInternal();
        stage.Dispose();
    }
}

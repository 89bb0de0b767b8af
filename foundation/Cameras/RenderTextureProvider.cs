using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Hands out stages: at most eight, each on an object layer of its own.</summary>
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

    /// <summary>Draws the pictures of stages. Without one they are drawn as they are, with their tint.</summary>
    public Material? UnlitStageMaterial { get; private set; }

    /// <summary>Stages in use.</summary>
    public int Count => renderers.Count;

    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        var effects = host.Part<EffectLibrary>();
        if (effects.Has(MaterialName))
            UnlitStageMaterial = effects.Make(MaterialName);
        return Task.CompletedTask;
    }

    /// <summary>None when all stages are in use.</summary>
    public RuntimeRenderTextureData? Create((int Width, int Height) size) => TryGetOrCreate(size, FindUnusedLayer(), out var stage) ? stage : null;

    /// <summary>Always makes a new stage, on the index given.</summary>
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

    /// <summary>Fills what a camera sees. Made once; later calls return the same, whatever they ask for.</summary>
    public Mesh GetOrCreateFullScreenMesh(Camera camera, float z) => fullScreenMesh ??= QuadMesh.FillView(camera, z);

    public static Mesh CreateQuadMesh(Vector3 size, Matrix4x4 worldToLocal)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        QuadMesh.GetCorners(size, worldToLocal, corners);
        return QuadMesh.Create(corners);
    }

    /// <summary>The corners that <see cref="CreateQuadMesh"/> takes, in place of what the list holds.</summary>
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

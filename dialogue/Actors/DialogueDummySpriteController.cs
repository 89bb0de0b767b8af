using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Draws a whole actor through a material, as one picture in the actor's place. Of several materials the first one is shown;
/// without any, the actor is drawn as usual.
/// </summary>
public sealed class DialogueDummySpriteController : Component
{
    private const float QuadDepth = 10;

    /// <summary>In units of the stage.</summary>
    private const float Room = 1;

    private readonly List<Material> overrideMaterials = [];
    private RuntimeRenderTextureData? stage;
    private RenderTextureFullScreenMeshRenderer? dummy;
    private int originalLayer;

    /// <summary>Set by the actor that adds this.</summary>
    public RenderTextureProvider? Provider { get; set; }

    /// <summary>The actor alone, while a material is shown.</summary>
    public RenderTexture? RenderTexture => stage?.AttachedRenderTexture;

    public Material? OverrideMaterial => overrideMaterials.FirstOrDefault();

    /// <summary>Once for each material, however often it is pushed. While all stages are in use, the actor stays as it is.</summary>
    public void PushOverrideMaterial(Material material)
    {
        if (!overrideMaterials.Contains(material))
            overrideMaterials.Add(material);
        Refresh();
    }

    public void PopOverrideMaterial(Material material)
    {
        overrideMaterials.Remove(material);
        Refresh();
    }

    protected override void OnEnabled() => Refresh();

    protected override void OnDisabled() => Hide();

    /// <summary>The picture sorts where the body would.</summary>
    protected override void OnLateUpdate()
    {
        if (dummy == null || GetComponent<IDialogueActorRenderer>() is not { } body)
            return;
        if (dummy!.SortingOrder != body.SortingOrder || dummy.SortingLayerID != body.SortingLayerID)
            (dummy.SortingOrder, dummy.SortingLayerID) = (body.SortingOrder, body.SortingLayerID);
        dummy.Part = FindPart(body);
    }

    /// <summary>Where the actor is, with room for what an effect throws aside. Before a camera with perspective all of the view counts.</summary>
    private Rect? FindPart(IDialogueActorRenderer body)
    {
        if (body.RendererTransform?.GetComponent<WorldRenderer>() is not { } figure || stage?.RenderTextureCamera is not { Orthographic: true })
            return null;
        var (bounds, quad) = (figure.LocalBounds, dummy!.Transform);
        var (min, max) = (At(bounds.Min), At(bounds.Max));
        var (low, high) = (Vector2.Min(min, max), Vector2.Max(min, max));
        return Rect.FromMinMax(low - new Vector2(Room, 0), high + new Vector2(Room, 0));

        Vector2 At(Vector2 corner) =>
            quad.InverseTransformPoint(figure.Transform.TransformPoint(new(corner, 0))) is var point ? new(point.X, point.Y) : default;
    }

    private void Refresh()
    {
        if (OverrideMaterial is null)
            Hide();
        else if (IsRunning && dummy == null)
            Show();
        if (dummy != null)
            dummy!.SharedMaterial = OverrideMaterial;
    }

    private void Show()
    {
        if (GetComponentInParent<DialogueScene>()?.OutputCamera is not { } camera
            || Provider?.Create(((int)camera.TargetSize.X, (int)camera.TargetSize.Y)) is not { } free)
        {
            return;
        }
        (stage, originalLayer) = (free, SceneObject.Layer);
        stage.CreateRenderTextureCameraFrom(camera);
        dummy = stage.CreateFullScreenRenderer(QuadDepth);
        dummy.SceneObject.Layer = originalLayer;
        stage.SetCullingLayerForSceneObject(SceneObject, recursively: true);
        OnLateUpdate();
    }

    private void Hide()
    {
        if (stage is null)
            return;
        SceneObject.SetLayerDescending(originalLayer);
        stage.Release();
        (stage, dummy) = (null, null);
    }
}

using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Fills the view of a stage's camera with the stage's picture, tinted and faded as a whole.</summary>
public sealed class RenderTextureFullScreenMeshRenderer : WorldRenderer
{
    private readonly PropertyBlock applied = new();
    private RuntimeRenderTextureData? stage;

    public int SortingLayerID { get => SortingLayer; set => SortingLayer = value; }
    public Material? SharedMaterial { get; set; }

    /// <summary>Values for the material's effect; they apply after <see cref="ApplyPropertyBlock"/>.</summary>
    public PropertyBlock MaterialPropertyBlock { get; } = new();

    public Texture? Texture => stage?.AttachedRenderTexture;

    public RuntimeRenderTextureData? RRTData
    {
        get => stage;
        internal set
        {
            stage = value;
            Color = Color.White;
        }
    }

    /// <summary>The only part of the view that is drawn, in local space. Saves time, as a material's effect is computed for each pixel.</summary>
    public Rect? Part { get; set; }

    protected override Rect Bounds => Part ?? View;

    protected override Texture? ShownTexture => Texture;

    /// <summary>What the camera sees at this distance, in local space. Computed for every drawing, as cameras zoom.</summary>
    private Rect View
    {
        get
        {
            if (stage?.RenderTextureCamera is not { IsDestroyed: false } camera)
                return default;
            var height = camera.HeightAt(Transform.LocalPosition.Z);
            var size = new Vector2(height * camera.Aspect, height);
            return new(-size.X / 2, -size.Y / 2, size.X, size.Y);
        }
    }

    public void InitializeMeshAndStage(RuntimeRenderTextureData shown) => RRTData = shown;

    public void SetAlpha(float alpha) => Color = Color with { A = alpha };

    public void SetColorPropertyBlock(Color color) => Color = color;

    public void SetPropertyBlockFloat(string name, float value) => MaterialPropertyBlock.SetFloat(name, value);

    public void SetPropertyBlockVector2(string name, Vector2 value) => MaterialPropertyBlock.SetVector(name, value);

    public void SetPropertyBlockBool(string name, bool value) => MaterialPropertyBlock.SetFloat(name, value ? 1 : 0);

    public void ApplyPropertyBlock()
    {
        applied.Clear();
        applied.CopyFrom(MaterialPropertyBlock);
    }

    public void RemovePropertyBlock() => applied.Clear();

    protected override void Draw(Painter painter)
    {
        if (Color.A <= 0 || Texture is not { IsValid: true } texture || stage!.RenderTextureCamera is not { } camera)
            return;

        // A camera that draws to a part of its screen draws to the same part of the texture.
        var (view, part) = (View, camera.Viewport);
        var size = view.Size / part.Size;
        var whole = new Rect(view.X - part.X * size.X, view.Y - part.Y * size.Y, size.X, size.Y);
        painter.Save();
        if (Part is { } seen)
            painter.ClipRect(seen);
        if (SharedMaterial is { } material)
            painter.DrawMaterial(material, whole, texture, Color, applied);
        else
            painter.DrawTexture(texture, whole, Color);
        painter.Restore();
    }
}

namespace Nightlore.Engine;

/// <summary>Shows a texture, such as what a camera drew.</summary>
public sealed class RawImage : AlterableGraphic
{
    [Authored] private Texture? texture;

    /// <summary>Which part is shown: 0,0 is the lower left and 1,1 the upper right.</summary>
    [Authored] private Rect part = new(0, 0, 1, 1);

    public Texture? Texture { get => texture; set => texture = value; }
    public Rect UvRect { get => part; set => part = value; }

    protected internal override Texture? ShownTexture => texture;

    private protected override void DrawUnaltered(Painter painter)
    {
        if (texture is not { IsValid: true } shown)
            return;
        var source = new Rect(part.X * shown.Width, part.Y * shown.Height, part.Width * shown.Width, part.Height * shown.Height);
        painter.DrawTexture(shown, source, Rect.Rect, Color);
    }

    private protected override void AddQuad(Mesh mesh)
    {
        if (texture is { IsValid: true })
            mesh.AddQuad(Rect.Rect, part, Color);
    }
}

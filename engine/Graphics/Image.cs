namespace Nightlore.Engine;

public enum ImageKind
{
    Plain,

    /// <summary>Corners keep their size, edges and middle stretch.</summary>
    Sliced,
    Tiled,

    /// <summary>Only a part is shown, grown from one side or round a centre.</summary>
    Filled,
}

public enum FillDirection
{
    Left,
    Right,
    Bottom,
    Top,

    /// <summary>Clockwise from the top.</summary>
    Clockwise,
    Counterclockwise,
}

/// <summary>Shows a sprite in its rect.</summary>
public sealed class Image : AlterableGraphic, ISizeReporter, ITellsLayoutChanges
{
    [Authored] private Sprite? sprite;
    [Authored] private ImageKind kind;
    [Authored] private bool keepAspect;

    /// <summary>With the aspect kept: fills the whole rect and cuts what hangs over.</summary>
    [Authored] private bool cover;

    /// <summary>Only the shape of the picture is seen, filled with the colour.</summary>
    [Authored] private bool silhouette;
    [Authored] private float amount = 1;
    [Authored] private FillDirection from;
    [Authored] private float borderScale = 1;
    private VectorPath? pie;
    private float pieAmount;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value))
                return;
            sprite = value;
            MarkLayout();
        }
    }

    public ImageKind Kind
    {
        get => kind;
        set
        {
            if (kind == value)
                return;
            kind = value;
            MarkLayout();
        }
    }

    public bool KeepAspect { get => keepAspect; set => keepAspect = value; }
    public bool Cover { get => cover; set => cover = value; }

    /// <summary>The shown part from 0 to 1.</summary>
    public float FillAmount { get => amount; set => amount = Math.Clamp(value, 0, 1); }
    public FillDirection FillFrom { get => from; set => from = value; }

    public int LayoutPriority => 0;

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) => sprite is null || kind != ImageKind.Plain ? LayoutSize.Unset : new(0, sprite.Size[axis], -1);

    public void SetNativeSize()
    {
        if (sprite is null)
            return;
        Rect.AnchorMax = Rect.AnchorMin;
        Rect.SizeDelta = sprite.Size;
    }

    protected override void OnDestroyed() => pie?.Dispose();

    protected internal override Texture? ShownTexture => sprite?.Texture;

    private protected override void DrawUnaltered(Painter painter)
    {
        var rect = Rect.Rect;
        if (sprite is null)
        {
            painter.FillRect(kind == ImageKind.Filled ? Part(rect) : rect, Color);
            return;
        }

        switch (kind)
        {
            case ImageKind.Sliced:
                painter.DrawSliced(sprite, rect, Color, borderScale);
                break;
            case ImageKind.Tiled:
                painter.DrawTiled(sprite, rect, Color);
                break;
            case ImageKind.Filled:
                DrawPart(painter, rect);
                break;
            default:
                DrawPlain(painter, rect);
                break;
        }
    }

    private protected override bool TryDrawShape(Painter painter, IShapeModifier only)
    {
        if (sprite is not null && (kind != ImageKind.Plain || cover))
            return false;
        var rect = kind == ImageKind.Filled ? Part(Rect.Rect) : Shaped(Rect.Rect);
        return rect.Width <= 0 || rect.Height <= 0 || only.TryDraw(painter, rect, sprite, Color);
    }

    private protected override void AddQuad(Mesh mesh)
    {
        var whole = Shaped(Rect.Rect);
        var shown = kind == ImageKind.Filled ? Part(whole) : whole;
        if (shown.Width <= 0 || shown.Height <= 0)
            return;

        var places = sprite?.TextureCoordinates ?? new(0, 0, 1, 1);
        var (from, to) = ((shown.Min - whole.Min) / whole.Size, (shown.Max - whole.Min) / whole.Size);
        mesh.AddQuad(shown, Engine.Rect.FromMinMax(places.Min + places.Size * from, places.Min + places.Size * to), Color);
    }

    /// <summary>Returns the part of the rect that the picture covers when it keeps its aspect.</summary>
    private Rect Shaped(Rect rect)
    {
        if (!keepAspect || sprite is null)
            return rect;
        var size = sprite.Size * Math.Min(rect.Width / sprite.Size.X, rect.Height / sprite.Size.Y);
        var corner = rect.Min + (rect.Size - size) * Rect.Pivot;
        return new(corner.X, corner.Y, size.X, size.Y);
    }

    private void DrawPlain(Painter painter, Rect rect)
    {
        if (!keepAspect && !cover)
        {
            DrawSprite(painter, rect);
            return;
        }

        var size = sprite!.Size;
        var scale = cover ? Math.Max(rect.Width / size.X, rect.Height / size.Y) : Math.Min(rect.Width / size.X, rect.Height / size.Y);
        var shown = size * scale;
        var place = rect.Min + (rect.Size - shown) * Rect.Pivot;
        if (cover)
        {
            painter.Save();
            painter.ClipRect(rect);
        }
        DrawSprite(painter, new(place.X, place.Y, shown.X, shown.Y));
        if (cover)
            painter.Restore();
    }

    private void DrawSprite(Painter painter, Rect rect)
    {
        if (silhouette)
            painter.DrawTexture(sprite!.Texture, sprite.Part, rect, Color.Black.WithAlpha(Color.A), screen: Color);
        else
            painter.DrawSprite(sprite!, rect, Color);
    }

    private void DrawPart(Painter painter, Rect rect)
    {
        if (amount <= 0)
            return;
        painter.Save();
        if (from is FillDirection.Clockwise or FillDirection.Counterclockwise)
            painter.ClipPath(PieFor(rect));
        else
            painter.ClipRect(Part(rect));
        DrawPlain(painter, rect);
        painter.Restore();
    }

    private Rect Part(Rect rect) => from switch
    {
        FillDirection.Left => rect with { Width = rect.Width * amount },
        FillDirection.Right => new(rect.XMax - rect.Width * amount, rect.Y, rect.Width * amount, rect.Height),
        FillDirection.Bottom => rect with { Height = rect.Height * amount },
        FillDirection.Top => new(rect.X, rect.YMax - rect.Height * amount, rect.Width, rect.Height * amount),
        _ => rect,
    };

    private VectorPath PieFor(Rect rect)
    {
        if (pie is not null && pieAmount == amount)
            return pie;
        pie ??= new();
        pieAmount = amount;
        var radius = rect.Size.Length() / 2;
        var oval = new Rect(rect.Center.X - radius, rect.Center.Y - radius, 2 * radius, 2 * radius);
        pie.Clear().AddPie(oval, 90, amount * (from == FillDirection.Clockwise ? -360 : 360));
        return pie;
    }
}

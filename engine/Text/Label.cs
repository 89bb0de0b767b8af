namespace Nightlore.Engine;

/// <summary>Shows a text in a style of the theme. Tags are shown as written unless the label is marked as markup.</summary>
public sealed class Label : Graphic, IText, ISizeReporter, ITellsLayoutChanges, ISelectionDisplay
{
    [Authored] private string text = "";
    [Authored] private string style = "body";
    [Authored] private bool markup;
    [Authored] private TextAlign align;
    [Authored] private TextVerticalAlign vertical = TextVerticalAlign.Middle;
    [Authored] private bool wrap = true;
    [Authored] private TextOverflow overflow;

    /// <summary>The text size; 0 takes the style's.</summary>
    [Authored] private float size;

    /// <summary>Lets the text shrink to this size where its box is too small; 0 keeps the size.</summary>
    [Authored] private float minSize;

    /// <summary>
    /// The greatest width that the label asks for, as in speech bubbles: longer text wraps, and the longest line sets the width. 0 sets no limit.
    /// </summary>
    [Authored] private float widest;
    [Authored] private TextFlags flags;
    [Authored] private float spacing;
    [Authored] private float lineSpacing;
    [Authored] private Insets margin;
    [Authored] private string language = "";
    [Authored] private Color outline = Color.Clear;
    [Authored] private float outlineWidth = 4;
    private FontAsset? font;
    private TextShadow? shadow;
    private Gradient? gradient;
    private TextLayout? layout;
    private SelectionState state;
    private int toldVersion;
    private bool isStale = true;

    /// <summary>Raised when characters got new places, after the layout and before drawing, so that effects can alter them.</summary>
    public event Action<Label>? LaidOut;

    [Wired]
    public string Text
    {
        get => text;
        set => Set(ref text, value ?? "");
    }

    public string Style { get => style; set => Set(ref style, value); }
    public bool IsMarkup { get => markup; set => Set(ref markup, value); }
    public TextAlign Align { get => align; set => Set(ref align, value); }
    public TextVerticalAlign VerticalAlign { get => vertical; set => Set(ref vertical, value); }
    public bool Wraps { get => wrap; set => Set(ref wrap, value); }
    public TextOverflow Overflow { get => overflow; set => Set(ref overflow, value); }
    public float FontSize { get => Layout.FontSize; set => Set(ref size, value); }
    public float MinSize { get => minSize; set => Set(ref minSize, value); }
    public TextFlags Flags { get => flags; set => Set(ref flags, value); }
    public float CharacterSpacing { get => spacing; set => Set(ref spacing, value); }
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }
    public Insets Margin { get => margin; set => Set(ref margin, value); }

    /// <summary>The language of this text if it may differ from the game's, as in chat messages; otherwise empty.</summary>
    public string Language { get => language; set => Set(ref language, value); }

    /// <summary>Used instead of the font of the style, if set.</summary>
    public FontAsset? Font { get => font ?? Layout.Font; set => Set(ref font, value); }

    public TextOutline Outline
    {
        get => new(outline, outlineWidth);
        set
        {
            Set(ref outline, value.Color);
            Set(ref outlineWidth, value.Width);
        }
    }

    public TextShadow? Shadow { get => shadow; set => Set(ref shadow, value); }
    public Gradient? Gradient { get => gradient; set => Set(ref gradient, value); }

    /// <summary>White takes the colour of the style, with this opacity.</summary>
    public override Color Color
    {
        get => base.Color;
        set
        {
            base.Color = value;
            if (layout is not null)
                layout.Color = TextColor;
        }
    }

    /// <summary>How many characters are shown; all of them if it is larger than their number.</summary>
    public int MaxVisibleCharacters
    {
        get => Layout.MaxVisibleCharacters;
        set => Layout.MaxVisibleCharacters = value;
    }

    /// <summary>The page shown, from 1, where the overflow is cut into pages.</summary>
    public int Page
    {
        get => Layout.Page;
        set
        {
            Layout.Page = value;
            MarkChanged();
        }
    }

    public float PreferredWidth => Layout.PreferredWidth + margin.Horizontal;

    public int LayoutPriority => 0;

    /// <summary>The text's layout, with its characters, lines, carets and effects. It is always up to date with the text and rect.</summary>
    public TextLayout Layout
    {
        get
        {
            layout ??= new(Host.Part<FontLibrary>());
            if (isStale)
            {
                isStale = false;
                layout.Text = text;
                layout.IsMarkup = markup;
                layout.Format = Host.Part<Labels>().FormatFor(FormatKey);
                layout.Color = TextColor;
            }
            layout.Bounds = TextBox;
            return layout;
        }
    }

    /// <summary>Raised before the letters are drawn, so that a text field can mark its selection behind them.</summary>
    internal event Action<Painter>? DrawsBehind;

    internal event Action<Painter>? DrawsAbove;

    internal bool IsMarkedChanged { get; set; }

    protected internal override Rect Bounds
    {
        get
        {
            var now = Layout;
            var around = (now.Format.Outline?.Width ?? 0) + (now.Format.Shadow is { } soft ? soft.Blur + soft.Offset.Length() : 0);
            return Rect.Rect.Union(now.Extent.Grow(around + (now.IsAltered ? 2 * now.FontSize : 0)));
        }
    }

    private Rect TextBox
    {
        get
        {
            var rect = Rect.Rect;
            return new(rect.X + margin.Left, rect.Y + margin.Bottom, rect.Width - margin.Horizontal, rect.Height - margin.Vertical);
        }
    }

    private LabelFormatKey FormatKey => new()
    {
        Style = style,
        Font = font,
        Language = language,
        Size = size,
        MinSize = minSize,
        Flags = flags,
        Align = align,
        VerticalAlign = vertical,
        Wraps = wrap,
        Overflow = overflow,
        CharacterSpacing = spacing,
        LineSpacing = lineSpacing,
        Outline = outline.A > 0 ? Outline : null,
        Shadow = shadow,
        Gradient = gradient,
    };

    private Color TextColor
    {
        get
        {
            var own = base.Color;
            if (own is not { R: 1, G: 1, B: 1 })
                return own;
            var themed = Host.Part<Theme>().Text(style).ColorIn(state);
            return themed.WithAlpha(themed.A * own.A);
        }
    }

    public float PreferredHeight(float width) => Layout.PreferredHeight(width - margin.Horizontal) + margin.Vertical;

    /// <summary>Undoes all effects. Components that place the characters of this label themselves do so again.</summary>
    public void Restore()
    {
        Layout.Restore();
        LaidOut?.Invoke(this);
    }

    /// <summary>Lays the text out now instead of with the next frame, and raises <see cref="LaidOut"/> if anything changed.</summary>
    public void Settle()
    {
        _ = Layout.Extent;
        if (toldVersion == layout!.Version)
            return;
        toldVersion = layout.Version;
        LaidOut?.Invoke(this);
        Host.Part<Labels>().Tell(this);
    }

    /// <summary>Lays the text out now, and raises <see cref="LaidOut"/> even if nothing changed.</summary>
    public void Rebuild()
    {
        toldVersion = -1;
        Settle();
    }

    public void ShowState(SelectionState now, bool isInstant)
    {
        state = now;
        if (layout is not null)
            layout.Color = TextColor;
    }

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) =>
        new(0, axis != 0 ? PreferredHeight(Rect.Width) : widest > 0 ? Layout.LongestLine(widest - margin.Horizontal) + margin.Horizontal : PreferredWidth, -1);

    internal void Refresh()
    {
        isStale = true;
        MarkChanged();
        MarkLayout();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Host.Part<Labels>().Add(this);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Host.Part<Labels>().Remove(this);
    }

    protected override void OnRectChanged() => MarkChanged();

    protected override void OnDestroyed() => layout?.Dispose();

    protected internal override void Draw(Painter painter)
    {
        DrawsBehind?.Invoke(painter);
        Layout.Draw(painter);
        DrawsAbove?.Invoke(painter);
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Refresh();
    }

    private void MarkChanged()
    {
        if (IsRunning)
            Host.Part<Labels>().MarkChanged(this);
    }
}

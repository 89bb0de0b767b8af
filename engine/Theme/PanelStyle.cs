namespace Nightlore.Engine;

/// <summary>A soft light or shade round a shape.</summary>
public sealed record Halo(Color Color, float Blur, float Drop = 0);

/// <summary>How a panel looks. What a state leaves out is taken from the style itself.</summary>
public sealed record PanelStyle
{
    /// <summary>The fill from top to bottom, spread evenly; one colour alone fills it all.</summary>
    public Color[]? Fill { get; init; }
    public Color? Border { get; init; }
    public float? BorderWidth { get; init; }
    public float? Radius { get; init; }

    /// <summary>True if the corners' radius is half the height.</summary>
    public bool? Pill { get; init; }

    /// <summary>True for a shape with a half circle at the top, like a doorway.</summary>
    public bool? Arch { get; init; }
    public Halo? Shadow { get; init; }
    public Halo? Glow { get; init; }

    /// <summary>The width of a bright bar at the top centre, from which light falls on the panel.</summary>
    public float? LitEdge { get; init; }
    public Color? LitColor { get; init; }

    /// <summary>Moves the whole drawing down, as a pressed button does.</summary>
    public float? Sink { get; init; }
    public Dictionary<SelectionState, PanelStyle>? States { get; init; }

    public PanelStyle In(SelectionState state)
    {
        if (States is null || !States.TryGetValue(state, out var other))
            return this;
        return this with
        {
            Fill = other.Fill ?? Fill,
            Border = other.Border ?? Border,
            BorderWidth = other.BorderWidth ?? BorderWidth,
            Radius = other.Radius ?? Radius,
            Shadow = other.Shadow ?? Shadow,
            Glow = other.Glow ?? (state == SelectionState.Highlighted ? Glow : null),
            LitEdge = other.LitEdge ?? LitEdge,
            LitColor = other.LitColor ?? LitColor,
            Sink = other.Sink ?? Sink,
        };
    }
}

/// <summary>How text looks. Serif is for titles and names, sans for the rest.</summary>
public sealed record TextStyle
{
    public bool Serif { get; init; }
    public bool Bold { get; init; }
    public float Size { get; init; } = 34;

    /// <summary>The height of a line.</summary>
    public float Line { get; init; } = 50;
    public Color Color { get; init; } = Color.White;
    public Dictionary<SelectionState, Color>? States { get; init; }

    public Color ColorIn(SelectionState state) => States is not null && States.TryGetValue(state, out var color) ? color : Color;
}

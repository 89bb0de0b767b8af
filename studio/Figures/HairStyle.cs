namespace Nightlore.Studio;

/// <summary>A lock of hair: its outline, and the dark and light leaves inside it. Origin is the middle of the eye line.</summary>
public sealed record Lock(Dot[] Shape)
{
    public Dot[][] Dark { get; init; } = [];
    public Dot[][] Light { get; init; } = [];
    /// <summary>Hangs down, so it darkens towards its end.</summary>
    public bool Long { get; init; }
    /// <summary>A ribbon in the house's colour.</summary>
    public bool Tie { get; init; }
    /// <summary>Lies behind the head but catches the light, like a bun.</summary>
    public bool Top { get; init; }
    /// <summary>Shorn close: the darker tone shows.</summary>
    public bool Shorn { get; init; }
    /// <summary>Inner locks have no light on their edge; it would read as an outline.</summary>
    public bool Inner { get; init; }
}

/// <param name="Big">Wide at the sides: only its upper edge takes light.</param>
public sealed record HairStyle(Lock[] Back, Lock[] Front, bool Big = false);

namespace Nightlore.Studio;

/// <summary>A person of the academy, as described in <c>content/cast</c>. All pictures of the person are drawn from this description.</summary>
public sealed record Character
{
    /// <summary>Three letters by which other files refer to the person.</summary>
    public string Short { get; init; } = "";
    /// <summary>The name of all pictures: Char + the three letters + the card, unless the description says otherwise.</summary>
    public string Key { get => field ?? $"Char{Short}Academy"; init; }
    public string Name { get; init; } = "";
    /// <summary>A sentence about the person, for the authors of the stories.</summary>
    public string About { get; init; } = "";
    public int Age { get; init; } = 18;

    /// <summary>
    /// The expression of the resting face and the way in which the person moves: calm, warm, bright, merry, dreamy, shy, sly, proud, stern or weary.
    /// </summary>
    public string Manner { get; init; } = "calm";

    /// <summary>Semitones added to the pitch that follows from age and build, so that characters who often meet sound different.</summary>
    public double Voice { get; init; }

    public string Skin { get; init; } = "porcelain";
    public string Hair { get; init; } = "tousled";
    public string HairColour { get; init; } = "#4a3038";
    public string Eyes { get; init; } = "#6a8fc0";

    /// <summary>How angular the person is drawn, from 0 (soft) to 1 (square): jaw, neck, shoulders, brows, lids and lips.</summary>
    public double Square { get; init; } = .85;
    public double Build { get; init; } = 1;
    public double Jaw { get; init; } = 1;
    public double Chin { get; init; }
    public double Nose { get; init; } = 1;
    public double Open { get; init; } = 1;
    public double Tilt { get; init; } = 3;
    public double Arch { get; init; } = 1;
    public double Brow { get; init; } = 1;
    public double Smirk { get; init; } = 3;

    /// <summary>The outfit, if it differs from that of the house.</summary>
    public string? Outfit { get; init; }
    public string? Beard { get; init; }
    public string[] Wears { get; init; } = [];
    /// <summary>
    /// What the arm on the left and the arm on the right of the picture do: "behind", "cape", "pocket", "crossed", "chin", or the thing they hold.
    /// </summary>
    public string[] Arms { get; init; } = ["behind", "behind"];
    /// <summary>The thing that the small figure carries, such as "lantern". <see cref="Held"/> draws them.</summary>
    public string? Holds { get; init; }
    public double Turn { get; init; } = 14;
    public double? Lean { get; init; }

    /// <summary>The angle of the head, which turns further than the body.</summary>
    public double HeadTurn => Turn * 1.5;

    public bool Has(string thing) => Wears.Contains(thing);
}

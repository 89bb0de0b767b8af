namespace Nightlore.Studio;

/// <summary>One person of the academy, as described in <c>content/cast</c>. Everything drawn of them follows from this.</summary>
public sealed record Character
{
    /// <summary>Three letters that other records know the person by.</summary>
    public string Short { get; init; } = "";
    /// <summary>The name of all pictures: Char + the three letters + the card, unless the description says otherwise.</summary>
    public string Key { get => field ?? $"Char{Short}Academy"; init; }
    public string Name { get; init; } = "";
    /// <summary>Who they are, in a sentence. For those who write their lines.</summary>
    public string About { get; init; } = "";
    public int Age { get; init; } = 18;

    /// <summary>How the face rests and the person moves: calm, warm, bright, merry, dreamy, shy, sly, proud, stern or weary.</summary>
    public string Manner { get; init; } = "calm";

    /// <summary>Semitones above what age and build give: those who often meet must not sound alike.</summary>
    public double Voice { get; init; }

    public string Skin { get; init; } = "porcelain";
    public string Hair { get; init; } = "tousled";
    public string HairColour { get; init; } = "#4a3038";
    public string Eyes { get; init; } = "#6a8fc0";

    /// <summary>0 draws soft contours, 1 square ones: jaw, neck, shoulders, brows, lids and lips follow.</summary>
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

    /// <summary>Overrides the house's cut.</summary>
    public string? Outfit { get; init; }
    public string? Beard { get; init; }
    public string[] Wears { get; init; } = [];
    /// <summary>What the arm on the left and the arm on the right of the picture do: "behind", "cape", "pocket", "crossed", "chin", or the thing they hold.</summary>
    public string[] Arms { get; init; } = ["behind", "behind"];
    /// <summary>What the small figure carries, such as "lantern"; <see cref="Held"/> knows all things.</summary>
    public string? Holds { get; init; }
    public double Turn { get; init; } = 14;
    public double? Lean { get; init; }

    /// <summary>A head turns further than the body below it.</summary>
    public double HeadTurn => Turn * 1.5;

    public bool Has(string thing) => Wears.Contains(thing);
}

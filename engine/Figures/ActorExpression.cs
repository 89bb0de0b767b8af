namespace Nightlore.Engine;

/// <summary>What a feeling does to a face: which eyes and mouth are shown, and how far the rest moves.</summary>
/// <param name="Name">The name in lists of expressions.</param>
/// <param name="Look">The name of the eyes and the mouth that are shown.</param>
public sealed record ActorExpression(string Name, string Look, params (string Parameter, float Value)[] Values)
{
    /// <summary>Whether the corners of the mouth stay up while the character speaks.</summary>
    public bool IsGlad { get; init; }

    /// <summary>The expressions that all actors have.</summary>
    public static IReadOnlyList<ActorExpression> All { get; } =
    [
        new("e_neutral.expr", "Neutral"),
        new("e_smile.expr", "Smile", ("BrowLeftY", 4), ("BrowRightY", 4), ("Blush", 0.3f), ("HeadZ", 1)) { IsGlad = true },
        new("e_laugh.expr", "Laugh", ("BrowLeftY", 7), ("BrowRightY", 7), ("Blush", 0.4f), ("HeadY", 5), ("HeadZ", -2), ("BodyY", 3)) { IsGlad = true },
        new("e_smug.expr", "Smug", ("BrowLeftY", 2), ("BrowRightY", 6), ("BrowLeftTurn", -7), ("BrowRightTurn", -6),
            ("HeadZ", 3), ("HeadY", 4), ("GazeX", 0.3f)) { IsGlad = true },
        new("e_shy.expr", "Shy", ("BrowLeftY", 4), ("BrowRightY", 4), ("BrowLeftTurn", 9), ("BrowRightTurn", 9), ("Blush", 0.8f),
            ("HeadY", -7), ("HeadZ", -3), ("GazeX", -0.8f), ("GazeY", -0.3f)),
        new("e_angry.expr", "Angry", ("BrowLeftY", -4), ("BrowRightY", -4), ("BrowLeftTurn", -14), ("BrowRightTurn", -14),
            ("BrowIn", 4), ("Blush", -0.2f), ("HeadY", -5), ("Iris", -0.07f)),
        new("e_worried.expr", "Worried", ("BrowLeftY", 4), ("BrowRightY", 4), ("BrowLeftTurn", 13), ("BrowRightTurn", 13),
            ("BrowIn", 3), ("Blush", -0.1f), ("HeadZ", 2), ("Iris", -0.05f)),
        new("e_sad.expr", "Sad", ("BrowLeftY", 4), ("BrowRightY", 4), ("BrowLeftTurn", 15), ("BrowRightTurn", 15), ("BrowIn", 2), ("Blush", -0.1f),
            ("HeadY", -10), ("HeadZ", -3), ("BodyY", -8), ("GazeY", -0.5f)),
        new("e_surprised.expr", "Surprised", ("BrowLeftY", 14), ("BrowRightY", 14), ("HeadY", 5), ("BodyY", 5), ("Iris", -0.14f)),
        new("e_closed.expr", "Closed", ("BrowLeftY", -2), ("BrowRightY", -2), ("HeadY", -4)),
        new("e_wink.expr", "Smile", ("EyeRight", -1), ("BrowLeftY", 6), ("BrowRightY", -2), ("Blush", 0.25f), ("HeadZ", 3)) { IsGlad = true },
        new("e_think.expr", "Neutral", ("BrowLeftY", 7), ("BrowRightY", -2), ("BrowRightTurn", -6),
            ("GazeX", 0.7f), ("GazeY", 0.7f), ("HeadZ", 3), ("HeadY", 3)),
    ];

    /// <summary>Returns the index of an expression by the middle of its name, such as Smile; -1 if there is none.</summary>
    public static int Find(string look)
    {
        for (var i = 0; i < All.Count; i++)
        {
            if (All[i].Name.AsSpan(2, All[i].Name.Length - 7).Equals(look, StringComparison.OrdinalIgnoreCase))
                return i;
        }
        return -1;
    }
}

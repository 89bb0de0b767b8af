namespace Nightlore;

/// <summary>Which chapter of the tutorial comes next, by what the player has done of it.</summary>
public static class TutorialChapters
{
    private static readonly (int Last, string Chapter)[] chapters =
    [
        (3999, "SummonTutorial"),
        (4999, "EquipPostCardTutorial"),
        (5499, "LevelUpTutorial"),
        (5999, "TeamTutorial"),
        (6999, "BuildTutorial"),
        (7999, "ReportTutorial"),
        (8999, "UpgradeTutorial"),
        (9004, "Upgrade2Tutorial"),
        (9009, "Upgrade3Tutorial"),
        (9999, "CampusFlyingCatTutorial"),
        (10999, "BuildAnotherTutorial"),
        (12499, "PlaceAnotherTutorial"),
        (12999, "TowerTutorial"),
        (13999, "TowerSkipTutorial"),
        (14999, "TowerBonusTutorial"),
        (89999, "EndTutorial"),
    ];

    /// <summary>Empty when the player has done it all.</summary>
    public static string Next(TutorialStatus status) => Array.Find(chapters, x => (int)status <= x.Last).Chapter ?? "";

    /// <summary>All that are still to come.</summary>
    public static IEnumerable<string> From(TutorialStatus status) => chapters.Where(x => (int)status <= x.Last).Select(x => x.Chapter);

    /// <summary>What the player has done at the chapter's end.</summary>
    public static TutorialStatus EndOf(string chapter) => (TutorialStatus)(Array.Find(chapters, x => x.Chapter == chapter).Last + 1);

    /// <summary>By name or number; what is neither counts as nothing done.</summary>
    public static TutorialStatus Read(string text) => Enum.TryParse<TutorialStatus>(text, out var status) ? status : TutorialStatus.None;
}

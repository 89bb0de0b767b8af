namespace Nightlore;

/// <summary>What a new player sees first.</summary>
[Engine.Gallery("Comic", "Stories")]
public sealed class ComicPage() : ScreenPage("Sequence", _ => [Address])
{
    public const string Address = "000Aban";
}

[Engine.Gallery("Sequence", "Screens")]
public sealed class SequencePage() : ScreenPage("Sequence", _ => [ComicPage.Address]);

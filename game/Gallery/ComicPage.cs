using Nightlore.Engine;

namespace Nightlore;

/// <summary>A comic with a film and a question; `Comic NAME` plays any other.</summary>
[Gallery("Comic", "Stories")]
public sealed class ComicPage() : ScreenPage("Sequence", static _ => [Host.Current.Part<GalleryPages>().Words.FirstOrDefault() ?? Address])
{
    public const string Address = "OneMoreThing";

    public override int MaxWords => 1;
}

[Gallery("Sequence", "Screens")]
public sealed class SequencePage() : ScreenPage("Sequence", _ => [ComicPage.Address]);

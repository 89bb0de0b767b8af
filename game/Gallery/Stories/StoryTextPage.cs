using Nightlore.Engine;

namespace Nightlore;

/// <summary>A short story with everything that its text can do: read it, choose, open the log, go back, read on.</summary>
[Gallery("StoryText", "Stories")]
public sealed class StoryTextPage : GalleryPage
{
    public override void Build(SceneObject root) => root.AddComponent<StoryTextPageGame>();
}

public sealed class StoryTextPageGame : SampleStoryGame
{
    protected override string Story => "NightPost";
    protected override string Template => "Gallery/StoryText";
}

using Nightlore.Engine;

namespace Nightlore;

/// <summary>The whole shell with three screens and a dozen popups, some of which can't be opened.</summary>
[Gallery("Shell", "Game")]
public sealed class ShellPage : GalleryPage
{
    public override void Build(SceneObject root) => root.AddComponent<ShellPageGame>();
}

/// <summary>Its template is nowhere to be found.</summary>
public sealed class ShellPageTorn : ShellPagePopup;

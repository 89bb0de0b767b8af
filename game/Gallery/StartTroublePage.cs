using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a player reads in place of the game when its world can't be opened.</summary>
[Gallery("Start trouble", "Game")]
public sealed class StartTroublePage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var view = ObjectCopier.Copy(root.Host.Part<TemplateLibrary>().Get("StartUp/Trouble"), root.Transform).GetComponent<StartTroubleView>()!;
        view.AskAsync(new("StartFromCopy", Argument: new DateTime(2026, 3, 2, 21, 5, 0))).Forget();
    }
}

/*
 * Plays the loading screen without loading anything: it copies the template, finds the progress
 * bar and drives it from empty to full over and over.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The loading screen, with a start that takes four seconds.</summary>
[Gallery("Loading screen", "Game")]
public sealed class LoadingScreenPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var screen = ObjectCopier.Copy(root.Host.Part<TemplateLibrary>().Get("StartUp/LoadingScreen"), root.Transform);
        // The path must match the template's hierarchy; a renamed node makes this line throw.
        var bar = screen.Transform.Find("Content/Track/Progress")!.SceneObject;
        Tween.Value(bar, 0, 1, 4, x => LoadingScreenView.ShowProgress(bar.Rect, x)).Repeat();
    }
}

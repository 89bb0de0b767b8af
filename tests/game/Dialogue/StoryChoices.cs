using Nightlore.Engine;

namespace Nightlore.Tests;

/// <summary>A story's choices, on whatever screen it plays.</summary>
internal static class StoryChoices
{
    /// <summary>Those that can be pressed now.</summary>
    public static string[] Options(this GalleryScene scene) => [.. OpenOptions(scene).Select(x => x.Option!.Line.ParsedText)];

    /// <summary>Taps until there are choices, which appear only after the line before them was tapped away.</summary>
    public static void ReadToChoices(this GalleryScene scene)
    {
        for (var taps = 0; scene.Options().Length == 0 && taps < 100; taps++)
        {
            scene.ClickAt(new(540, 1400));
            scene.Run(0.3);
        }
    }

    public static void Choose(this GalleryScene scene, string option)
    {
        var view = OpenOptions(scene).First(x => x.Option!.Line.ParsedText == option);
        scene.ClickAt(ScreenMapping.ToScreen(view.Transform.TransformPoint(new(view.SceneObject.Rect.Rect.Center, 0)), null));
        scene.Run(0.5);
    }

    private static IEnumerable<DialogueOptionPlaybackView> OpenOptions(GalleryScene scene) =>
        scene.Has("Options") ? scene.Find<DialogueScriptOptionsListPlaybackView>("Options").OptionViews.Where(x => x.IsInteractable) : [];
}

using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.StoryStage;

/// <summary>Every command goes the way that a story's commands go.</summary>
public sealed class StageTests : IDisposable
{
    private readonly GalleryScene page = GalleryScene.Open("StoryStage");
    private readonly StoryStagePageView view;

    public StageTests()
    {
        view = page.Find<StoryStagePageView>("StoryStage");
        page.Run(0.1);
        page.Host.Run(1);
    }

    public void Dispose() => page.Dispose();

    private DialogueScene Scene => view.Stage.DialogueScene!;
    private Camera Camera => Scene.OutputCamera!;

    private void Perform(string command, double seconds = 0)
    {
        view.RunAsync(command).Forget();
        page.Run(seconds);
    }

    [Fact]
    public void Pictures()
    {
        var i = 0;
        void Shot(string command, double seconds)
        {
            Perform(command, seconds);
            page.SavePicture($"/tmp/stageshots/{i++:00}.png", 0.25f);
        }
        Shot("BACKGROUND harbour crossfade 1", 0.5);
        Shot("PAN -1 TIME=1", 1.5);
        Shot("PAN 0 TIME=1", 1.5);
        Shot("CAMERA Near Zoom=180% Target=LookRight", 0.1);
        Shot("CAMERA_SELECT Near", 0.3);
        Shot("PAN 0 TIME=0", 1);
        Shot("CAMERA_SELECT Default", 1);
        Shot("CAMERA Dutch=8", 0.1);
        Shot("CAMERA Dutch=0", 0.1);
        Shot("SCREEN FADEIN TIME=1", 0.5);
        Shot("SCREEN FADEOUT TIME=0.2", 0.5);
        Shot("SCREEN MATERIAL Memory", 0.5);
        Shot("SCREEN MATERIAL Moonlight", 0.5);
        Shot("SCREEN MATERIAL Daylight", 0.5);
        Shot("MOSAIC ANCHORED_POSITION=0,300 ANCHOR_SIZE_DELTA=420,260", 0.2);
        Shot("MOSAIC CLEAR", 0.1);
        Shot("OBJECT Rain", 1.6);
        Shot("OBJECT Rain DESTROY", 0.1);
        Shot("OBJECT Snow FADE_IN=1", 10);
        Shot("OBJECT Snow FADE_OUT=1", 0.5);
        Shot("OBJECT Fireflies", 5);
        Shot("OBJECT Sparks SEND_MESSAGE=Play", 0.3);
        Shot("SCREEN SHAKE Big TIME=1", 0.1);
        Shot("SCREEN SHAKE Quake TIME=2", 1);
    }
}

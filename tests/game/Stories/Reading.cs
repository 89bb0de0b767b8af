using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Reads episodes as an impatient player does.</summary>
internal static class Reading
{
    public static void SkipToEnd(PlayedScreen played)
    {
        Skip(played);
        played.Until(() => played.Scene.Has("ToBeContinued"));
    }

    public static void Skip(PlayedScreen played)
    {
        var scene = played.Scene;
        played.Until(() => scene.Has("Skip") && scene.Has("Lines") && scene.Find<DialogueScriptPlaybackLineView>("Lines").CurrentLine is not null);
        scene.Run(1);
        scene.Click("Skip");
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Click("Confirm");
    }

    public static void AnswerQuestionsUntil(PlayedScreen played, Func<bool> condition)
    {
        for (var i = 0; i < 400 && !condition(); i++)
        {
            played.Scene.Run(0.5);
            if (!condition() && played.Scene.Has("Confirm"))
                played.Scene.Click("Confirm");
        }
        Assert.True(condition());
    }

    /// <summary>Goes back to the screen on which the episode was chosen.</summary>
    public static void Continue<T>(PlayedScreen played)
        where T : class
    {
        played.Until(() => played.Current is ToBeContinuedView { ViewModel.CanContinue: true });
        played.Scene.Run(1);
        played.Scene.Click("Ways/Continue");
        played.Until(() => played.Current is T);
        played.Scene.Run(1);
    }
}

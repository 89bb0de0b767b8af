using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Whoever goes back to an earlier line finds everybody as they were.</summary>
public sealed class GoingBackTests
{
    [Fact]
    public void People_come_back_as_they_looked_whatever_became_of_them_later()
    {
        using var story = new PlayedStory("""
            == Start
            > BACKGROUND harbour
            > ACTOR Wes POS=Left
            > ACTOR Emi POS=Right
            > ACTOR Doll AS=@SmallCharQuiAcademy POS=Center
            Nobody has said a word yet. @g0
            Everybody is here. @g1
            > ACTOR Wes COLOR_MULTIPLY=#404040
            > DESTROY Emi
            > ACTOR Doll FADE_OUT=0.1
            Somebody has gone. @g2
            > CLEAR Wes 3 WAIT=false
            Nobody stays. @g3
            """);
        Assert.Equal("g0", story.Line);
        story.ReadTo("g1");
        story.Scene.Run(1);
        Assert.Equal("Doll Emi Wes", Seen(story));
        story.ReadTo("g2");
        story.Scene.Run(1);
        Assert.Equal("Wes, dark", Seen(story));
        story.ReadTo("g3");
        story.Scene.Run(0.5);

        story.GoBackTo("g1");
        story.Scene.Run(4);
        Assert.Equal("Doll Emi Wes", Seen(story));
        story.ReadTo("g2");
        story.Scene.Run(1);
        Assert.Equal("Wes, dark", Seen(story));
        Assert.True(story.Complaints.Count == 0, string.Join("\n", story.Complaints));
    }

    private static string Seen(PlayedStory story) => string.Join(' ', story.Stage.Actors
        .Where(x => x is { DialogueTransform.CurrentPositionInfo.Cleared: false, DialogueRenderer.Opacity: > 0 })
        .Select(x => x.ActorKeyName + (x.GetComponentInChildren<LayeredFigure>()?.Pose.Layers.Any(y => y.Multiply != Color.White) == true ? ", dark" : "")).Order());
}

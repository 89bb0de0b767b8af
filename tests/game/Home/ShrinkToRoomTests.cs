using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class ShrinkToRoomTests
{
    [Fact]
    public void What_a_list_makes_late_in_a_frame_fits_its_card_in_that_frame()
    {
        using var host = new Host();
        var screen = new SceneObject("Screen");
        screen.AddComponent<RectTransform>();
        var card = new SceneObject("Card", screen.Transform).Rect;
        card.SizeDelta = new(100, 150);
        RectTransform? people = null;
        using var list = host.On(FrameStep.Lists, () =>
        {
            if (people is not null)
                return;
            people = new SceneObject("People", card).Rect;
            people.SizeDelta = new(100, 300);
            people.SceneObject.AddComponent<ShrinkToRoom>();
        });
        host.Step();
        Assert.Equal(0.5f, people!.LocalScale.X);
    }
}

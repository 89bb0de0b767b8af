/*
 * Tests the small animated figures that are loaded by character name. Names and animations are
 * asked for through the OnChanged methods, and the tests then read the SkeletonAnimation found
 * below the place, which appears some time after the request.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class ChibiTests
{
    [Fact]
    public void A_figure_follows_its_name_and_plays_what_was_asked_of_the_one_before()
    {
        using var kit = new KitScene("Bound widgets");
        var place = kit.Add("""<object size="300 400"><ChibiEvent m_NamePrefix="Char" m_NameSuffix="Academy" resetToIdle="true"/></object>""");
        var chibi = place.GetComponent<ChibiEvent>()!;
        // A step of no length lets the change take effect without moving the animation on.
        void Name(string name)
        {
            chibi.OnChangedChibi(name);
            kit.Scene.Host.Step(0);
        }
        string Shown() => place.GetComponentInChildren<SkeletonAnimation>() is { } figure ? $"{figure.Skeleton!.Name} {figure.Current.Move?.Name}" : "nobody";

        chibi.OnChangedChibi("Wes");
        chibi.OnChangedAnimation("attack1");
        // Roy is asked for before Wes has appeared. Only Roy may show up, and he takes over the
        // attack.
        chibi.OnChangedChibi("Roy");
        kit.WaitFor(() => Shown() != "nobody");
        Assert.Equal("SmallCharRoyAcademy attack1", Shown());
        kit.Scene.Run(1.2);
        Assert.Equal("SmallCharRoyAcademy idle", Shown());

        Name("");
        Assert.Equal("nobody", Shown());
        Name("Wes");
        kit.WaitFor(() => Shown() != "nobody");
        // The last animation asked for is kept even while nobody is shown, so Wes starts with the
        // attack, not with idle.
        Assert.Equal("SmallCharWesAcademy attack1", Shown());
    }

    [Fact]
    public void Who_trains_ends_what_was_begun_before_resting()
    {
        using var kit = new KitScene("Bound widgets");
        var place = kit.Add("""<object size="300 400"><TrainingChibiRenderTextureEvent/></object>""");
        var chibi = place.GetComponent<TrainingChibiRenderTextureEvent>()!;
        chibi.OnChangedChibi("CharWesAcademy");
        chibi.OnChangedAnimation(true);
        kit.WaitFor(() => place.GetComponentInChildren<SkeletonAnimation>() is not null);
        var figure = place.GetComponentInChildren<SkeletonAnimation>()!;
        var seen = new List<string>();
        for (var frame = 0; frame < 200; frame++)
        {
            // Notes a move when it differs from the one before, so the list holds the order of
            // moves, not frames.
            if (seen.LastOrDefault() != figure.Current.Move!.Name)
                seen.Add(figure.Current.Move.Name);
            // Training stops after about 0.05 seconds, yet the ability must still run to its end
            // before the figure rests.
            if (frame == 5)
                chibi.OnChangedAnimation(false);
            kit.Scene.Run(0.01);
        }
        Assert.Equal(["ability1_pre", "ability1", "ability1_post", "battleidle"], seen);
    }
}

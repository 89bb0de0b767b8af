using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Home;

/// <summary>Small figures that walk about behind the screens.</summary>
public sealed class WalkerTests : IDisposable
{
    private readonly Host host = new();

    public WalkerTests()
    {
        TypeRegistry.Add(typeof(ChibiAnimationController).Assembly);
        ContentFolder.Use(host, ContentFolder.Find());
    }

    public void Dispose() => host.Dispose();

    private SceneObject Open(string steps)
    {
        var walker = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"""
            <object name="Walker"><ChibiAnimationController textBubbleCanvasGroup="@says"><animationData>{steps}</animationData></ChibiAnimationController>
              <object id="says" name="Says" size="0 0" scale="1.5 1.5 1"><CanvasGroup/></object>
              <object name="Figure" size="100 100"><SkeletonAnimation skeleton="WalkerCharWesAcademy" moves="FigureMoves"/></object></object>
            """), null);
        host.Step();
        return walker;
    }

    private static string MoveOf(SceneObject walker) => walker.GetComponentInChildren<SkeletonAnimation>()!.Current.Move!.Name;

    [Fact]
    public void Steps_follow_each_other_without_end_and_ways_add_up()
    {
        var walker = Open("""<a animationName="walk_sw" loop="true" loopTime="2" movement="100 0 0"/><b animationName="sit_sw" flipX="true"/>""");
        host.Run(1);
        Assert.InRange(walker.Transform.LocalPosition.X, 40, 60);
        host.Run(1.2);
        Assert.Equal(("sit_sw", 100, -1), (MoveOf(walker), walker.Transform.LocalPosition.X, walker.Transform.LocalScale.X));
        // What it says is never mirrored.
        Assert.Equal(1.5f, walker.Transform.LocalScale.X * walker.Transform.Find("Says")!.LocalScale.X);
        host.Run(2.2);
        Assert.Equal(("walk_sw", 1), (MoveOf(walker), walker.Transform.LocalScale.X));
        Assert.InRange(walker.Transform.LocalPosition.X, 170, 199);
    }

    [Fact]
    public void What_is_drawn_by_chance_never_comes_twice_and_another_figure_begins_anew()
    {
        var walker = Open("""
            <a animationName="stand_sw"/>
            <b loop="true" loopTime="0.5" disallowRandomRepeats="true"><randomAnimationNames><a value="idle_sw"/><b value="read_sw"/></randomAnimationNames></b>
            <c loop="true" loopTime="0.5" disallowRandomRepeats="true"><randomAnimationNames><a value="idle_sw"/><b value="read_sw"/></randomAnimationNames></c>
            """);
        for (var i = 0; i < 8; i++)
        {
            host.Run(0.95);
            var first = MoveOf(walker);
            host.Run(0.5);
            Assert.NotEqual(first, MoveOf(walker));
            host.Run(0.26);
        }

        var figure = walker.Transform.Find("Figure")!.SceneObject;
        var copy = ObjectCopier.Copy(figure, walker.Transform);
        figure.DestroyNow();
        host.Step();
        Assert.Equal("stand_sw", copy.GetComponent<SkeletonAnimation>()!.Current.Move!.Name);
    }
}

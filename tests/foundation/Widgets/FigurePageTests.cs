using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class FigurePageTests : IDisposable
{
    private readonly GalleryScene page = GalleryScene.Open("Figures");

    private SkeletonAnimation Figure => page.Find<SkeletonAnimation>("Figure");

    public void Dispose() => page.Dispose();

    private void Choose(Dropdown dropdown, string option) => dropdown.Value = dropdown.Options.ToList().IndexOf(option);

    private void Choose(string dropdown, string option) => Choose(page.Find<Dropdown>(dropdown), option);

    private string? MoveAfter(double seconds)
    {
        page.Run(seconds);
        return Figure.Current.Move?.Name;
    }

    [Fact]
    public void Chosen_moves_are_played_one_after_the_other_and_over_again()
    {
        page.Click("Add");
        page.Run(0.1);
        var second = page.Object("Moves").GetComponentsInChildren<Dropdown>()[^1];
        Choose(second, "Jump");
        Choose("Move", "Hurt");
        Assert.Equal(["Hurt", "Jump", "Hurt"], new[] { MoveAfter(0.3), MoveAfter(0.6), MoveAfter(0.9) });

        page.Click("Delete");
        Assert.Equal(["Hurt", "Hurt"], new[] { MoveAfter(0.5), MoveAfter(0.5) });
        Assert.False(page.Has("Delete"));
    }

    [Fact]
    public void Every_figure_makes_every_move_in_every_look()
    {
        var complaints = new List<string>();
        page.Host.LogSink = x => complaints.Add(x.Message);
        foreach (var figure in page.Find<Dropdown>("Skeleton").Options.ToArray())
        {
            Choose("Skeleton", figure);
            Assert.Equal(figure.StartsWith("SmallChar"), page.Has("Skin"));
            foreach (var skin in Figure.Skeleton!.Skins)
                Choose("Skin", skin);
            foreach (var move in Figure.Moves.Names)
            {
                Choose("Move", move);
                Assert.Equal(move, MoveAfter(0.3));
            }
        }
        Choose("Move", "Strike");
        page.Run(0.4);
        page.SavePicture("figure-strikes");
        Assert.Empty(complaints);
    }

    [Fact]
    public void The_wheel_zooms_within_limits_until_another_figure_comes()
    {
        page.Scroll("Figure", 2);
        Assert.Equal(1.1f, Figure.Transform.LocalScale.X, 3);
        page.Scroll("Figure", -100);
        Assert.Equal(0.05f, Figure.Transform.LocalScale.X, 3);
        Choose("Skeleton", "SmallmonBookworm");
        Assert.Equal(1, Figure.Transform.LocalScale.X);
    }

    [Fact]
    public void Two_fingers_zoom_by_the_way_between_them()
    {
        Touch(PointerAction.Down, 500, finger: 0);
        Touch(PointerAction.Move, 400, finger: 0);
        Assert.Equal(1, Figure.Transform.LocalScale.X);
        Touch(PointerAction.Down, 600, finger: 1);
        Touch(PointerAction.Move, 900, finger: 1);
        Assert.Equal(1.3f, Figure.Transform.LocalScale.X, 3);
        Touch(PointerAction.Up, 900, finger: 1);
        Touch(PointerAction.Move, 100, finger: 0);
        Assert.Equal(1.3f, Figure.Transform.LocalScale.X, 3);

        void Touch(PointerAction action, float x, int finger)
        {
            page.Host.Part<InputQueue>().Add(new PointerInput(action, new Vector2(x, 300), finger));
            page.Run(0.02);
        }
    }
}

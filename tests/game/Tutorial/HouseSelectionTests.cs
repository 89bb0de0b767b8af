using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The choice of a house in windows of every shape.</summary>
public sealed class HouseSelectionTests
{
    [Fact]
    public void Every_house_can_be_seen_and_chosen()
    {
        using var played = new PlayedScreen("HouseSelection");
        var screen = played.Scene.Host.Part<GameScreen>();
        foreach (var (room, seen) in new[] { (0, 1), (190, 1), (300, 4), (660, 4), (740, 4), (GameScreen.MaxBeside, 4) })
        {
            screen.FitTo(1080, 1920, room);
            played.Scene.Run(0.5);
            Assert.Equal((room, seen, 4), (room, Whole<InitialHouseDetailsElement>(), Whole<InitialHouseBottomButtonElement>()));
        }
        Assert.Empty(played.Complaints);

        int Whole<T>() where T : Component =>
            played.Top<HouseSelectionView>().GetComponentsInChildren<T>()
                .Count(x => x.IsActiveAndEnabled && Reaches(x.SceneObject.Rect, -1) && Reaches(x.SceneObject.Rect, 1));

        // A banner takes this much of its page.
        bool Reaches(RectTransform rect, int side)
        {
            var edge = rect.TransformPoint(new(rect.Rect.Center.X + side * MathF.Min(rect.Rect.Width / 2, 300), 0, 0)).X;
            return edge >= screen.Area.XMin - 1 && edge <= screen.Area.XMax + 1;
        }
    }
}

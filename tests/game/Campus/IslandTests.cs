using System.Numerics;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Campus;

public sealed class IslandTests : IDisposable
{
    private readonly PlayedScreen played = new("Island");
    private readonly CampusController campus;

    public IslandTests()
    {
        played.Until(() => played.Top<IslandView>().Campus is { IsInitialized: true });
        campus = played.Top<IslandView>().Campus!;
    }

    public void Dispose() => played.Dispose();

    /// <summary>Saves a picture every five seconds in artifacts/pictures/campus. At most two of ten characters should do the same.</summary>
    [Fact]
    public void For_a_minute_nobody_walks_through_a_wall_or_slides()
    {
        var actors = campus.SceneObject.GetComponentsInChildren<CampusActor>();
        Assert.Equal((40, 10, 1), (actors.Count(static x => x is CampusBoy), actors.Count(static x => x is CampusCat), actors.Count(static x => x is Chase)));
        var seen = actors.ToDictionary(static x => x, static x => (x.Place, Slid: 0));
        var alike = new List<int>();
        for (var frame = 0; frame < 3600; frame++)
        {
            if (frame % 300 == 0)
            {
                played.SavePicture($"campus/{frame / 60:00}");
                var ten = campus.Students.Values.OrderBy(static x => x.Place.LengthSquared()).Take(10);
                alike.Add(ten.GroupBy(static x => x.Figure.Player.Current.Move).Max(static x => x.Count()));
            }
            played.Scene.Host.Step();
            foreach (var actor in actors)
            {
                var (place, slid) = seen[actor];
                var way = Vector2.Distance(actor.Place, place);
                Assert.True(way < 0.1f, $"{actor.Name} jumps by {way}");

                // A step may begin a moment before its animation.
                var move = actor.Figure.Player.Current.Move!.Name;
                seen[actor] = (actor.Place,
                    way < 0.001f || move.StartsWith("walk", StringComparison.Ordinal) || move.StartsWith("run", StringComparison.Ordinal) ? 0 : slid + 1);
                Assert.True(seen[actor].Slid < 3, $"{actor.Name} slides during {move} of {actor.CurrentGoal}");
                var house = campus.ActiveBuildings.FirstOrDefault(
                    x => x is CampusClassroomController && IsInHouse(actor.Place - new Vector2(x.Transform.Position.X, x.Transform.Position.Y)));
                Assert.True(house is null,
                    $"{actor.Name} walks through the wall of {house?.Name} on the way from {place} to {actor.GetComponent<WayAgent>()!.Destination}, {actor.CurrentGoal}");
            }
        }
        Assert.True(alike.Average() < 2.3, string.Join(' ', alike));
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void A_class_ends_with_a_common_report_which_its_cat_carries_away()
    {
        CampusClassroomController? classroom = null;
        Run(400, () => (classroom = campus.ActiveBuildings.OfType<CampusClassroomController>()
            .FirstOrDefault(static x => x.AssignedBoys.TrueForAll(static y => y.CurrentGoal is CampusBoyTeamReportGoal))) is not null);
        Assert.Equal(3, classroom!.AssignedBoys.Select(classroom.AssignedSeating).Distinct().Count());
        Run(200, () => classroom.ReportsFull);
        Run(200, () => classroom.Reports == 0);

        void Run(int seconds, Func<bool> until)
        {
            for (var frame = 0; !until(); frame++)
            {
                Assert.True(frame < seconds * 60,
                    $"After {seconds} seconds they are at {string.Join(", ", campus.Students.Values.Where(static x => x.AssignedClassroom is not null).Select(static x => x.CurrentGoal!.GetType().Name).Distinct())}");
                played.Scene.Host.Step();
            }
        }
    }

    [Fact]
    public void Every_place_can_be_reached()
    {
        var finder = campus.GetComponent<WayFinder>()!;
        List<Vector2> way = [];
        var lost = campus.SceneObject.GetComponentsInChildren<CampusPosition>().Select(static x => new Vector2(x.Transform.Position.X, x.Transform.Position.Y))
            .Where(x => !finder.Find(new(0, -19), x, way));
        Assert.Empty(lost);
    }

    private static bool IsInHouse(Vector2 fromTerrace) => MathF.Abs(fromTerrace.X) < 1.8f && fromTerrace.Y is > 1.05f and < 1.25f;
}

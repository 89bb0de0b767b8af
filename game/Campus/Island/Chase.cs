using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Runs after something that moves. Also works without a campus.</summary>
public sealed class Chase : CampusActor
{
    /// <summary>How far the target may move before a new path is searched.</summary>
    private const float Slack = 0.3f;

    [Authored] private List<CampusBuildingController> buildings = [];
    [Authored] private List<IsometricTransform> isometricTransforms = [];
    [Authored] private SceneObject target = null!;

    protected override void OnStarted()
    {
        if (GetComponentInParent<CampusController>() is { } campus)
            Initialize(campus);
    }

    protected override void OnUpdate()
    {
        foreach (var thing in isometricTransforms)
            UpdateSortForRelativePositionOfIsometricTransform(thing);
        foreach (var building in buildings)
        {
            if (building.ShouldSortActors)
                UpdateSortForRelativePositionOfRoom(building);
        }
        if (Campus is null)
            ApplyLayer();
        base.OnUpdate();

        var to = new Vector2(target.Transform.Position.X, target.Transform.Position.Y);
        if (!Agent.CanMove || Vector2.Distance(Agent.Destination, to) > Slack)
            SetDestination(to);
        if (TryGetPathAgentDirection(out var direction))
        {
            Play((direction & ActorDirection.S) != 0 ? "walk_sw" : "walk_nw", loops: true);
            SetDirection(direction);
        }
        else
        {
            Play("idle_sw", loops: true);
        }
    }
}

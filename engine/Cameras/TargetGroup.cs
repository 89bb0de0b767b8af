using System.Numerics;

namespace Nightlore.Engine;

public enum GroupPosition
{
    /// <summary>The middle of the box around all members that have a weight.</summary>
    GroupCenter,

    /// <summary>The mean of all members' places, by their weights.</summary>
    GroupAverage,
}

public enum GroupRotation
{
    Manual,
    GroupAverage,
}

public enum GroupUpdate
{
    Update,
    FixedUpdate,
    LateUpdate,
}

public sealed class GroupMember
{
    [Authored] private Transform? target;
    [Authored] private float weight = 1;
    [Authored] private float radius;

    public Transform? Target { get => target; set => target = value; }
    public float Weight { get => weight; set => weight = value; }
    public float Radius { get => radius; set => radius = value; }
}

/// <summary>Moves to the middle of its members, so that a camera that follows it shows them according to their weights.</summary>
public sealed class TargetGroup : Component
{
    private const float NoWeight = 0.0001f;

    [Authored] private List<GroupMember> members = [];
    [Authored] private GroupPosition positionMode = GroupPosition.GroupAverage;
    [Authored] private GroupRotation rotationMode;
    [Authored] private GroupUpdate updateMethod = GroupUpdate.LateUpdate;

    public IReadOnlyList<GroupMember> Members => members;
    public GroupPosition PositionMode { get => positionMode; set => positionMode = value; }
    public GroupRotation RotationMode { get => rotationMode; set => rotationMode = value; }

    /// <summary>
    /// When the group moves. The engine has no physics steps, so <see cref="GroupUpdate.FixedUpdate"/> acts like <see cref="GroupUpdate.Update"/>.
    /// </summary>
    public GroupUpdate UpdateMethod { get => updateMethod; set => updateMethod = value; }

    public void AddMember(Transform target, float weight, float radius) => members.Add(new() { Target = target, Weight = weight, Radius = radius });

    public void RemoveMember(Transform target) => members.RemoveAll(x => ReferenceEquals(x.Target, target));

    public GroupMember? FindMember(Transform target) => members.Find(x => ReferenceEquals(x.Target, target));

    /// <summary>Moves the group to the place that results from its members. If none has a weight, the group stays where it is.</summary>
    public void Refresh()
    {
        var (sum, total) = (Vector3.Zero, 0f);
        var (min, max) = (new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
        var turn = Transform.Rotation;
        for (var i = 0; i < members.Count; i++)
        {
            if (members[i].Target is not { IsDestroyed: false } target || members[i].Weight < NoWeight)
                continue;
            var (at, weight, radius) = (target.Position, members[i].Weight, new Vector3(members[i].Radius));
            (sum, total) = (sum + at * weight, total + weight);
            (min, max) = (Vector3.Min(min, at - radius), Vector3.Max(max, at + radius));
            if (rotationMode == GroupRotation.GroupAverage)
                turn = Quaternion.Slerp(turn, target.Rotation, weight / total);
        }
        if (total == 0)
            return;
        Transform.Position = positionMode == GroupPosition.GroupAverage ? sum / total : (min + max) / 2;
        if (rotationMode == GroupRotation.GroupAverage)
            Transform.Rotation = turn;
    }

    protected override void OnEnabled() => Refresh();

    protected override void OnUpdate()
    {
        if (updateMethod != GroupUpdate.LateUpdate)
            Refresh();
    }

    protected override void OnLateUpdate()
    {
        if (updateMethod == GroupUpdate.LateUpdate)
            Refresh();
    }
}

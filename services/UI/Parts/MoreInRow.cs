/*
 * Counts the row's active children in each late update and shows how many exceed the room.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Says how many more there are than a row has room for.</summary>
public sealed class MoreInRow : Component
{
    [Authored] private SceneObject row = null!;
    [Authored] private int room = 4;
    [Authored] private CanvasGroup mark = null!;
    [Authored] private Label count = null!;
    private int told;

    protected override void OnLateUpdate()
    {
        // Starts below zero so that only the excess remains: with room for 4, six active children
        // give -4 + 6 = 2, shown as "+2".
        var more = -room;
        for (var i = 0; i < row.Transform.ChildCount; i++)
            more += row.Transform.GetChild(i).SceneObject.ActiveInHierarchy ? 1 : 0;
        if (Math.Max(0, more) is var now && now != told)
            (told, count.Text, mark.Alpha) = (now, $"+{now}", now > 0 ? 1 : 0);
    }
}

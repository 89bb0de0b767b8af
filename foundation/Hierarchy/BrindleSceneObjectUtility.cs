/*
 * Sets hide flags on an object and, by recursion, on everything below it. The flags replace those
 * an object had; they aren't combined.
 */
using Nightlore.Engine;

namespace Brindle;

public static class BrindleSceneObjectUtility
{
    public static void ApplyHideFlagsAll(this SceneObject item, HideFlags flags)
    {
        item.HideFlags = flags;
        for (var i = 0; i < item.Transform.ChildCount; i++)
            item.Transform.GetChild(i).SceneObject.ApplyHideFlagsAll(flags);
    }

    public static void HideAndDontSaveFlagsAll(this SceneObject item) => item.ApplyHideFlagsAll(HideFlags.HideAndDontSave);
}

using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Slides a picture across the stage during a great ability, then removes it.</summary>
public sealed class BattleCutInController : Component
{
    [Authored] private float enterTime = 0.2f;
    [Authored] private float timeInCenter = 0.6f;
    [Authored] private float exitTime = 0.2f;

    /// <summary>Shows who acts.</summary>
    [Authored] private Image? portrait;

    /// <summary>All three places are those of the parent's space.</summary>
    public void Play(Vector2 start, Vector2 middle, Vector2 end, float battleSpeed, Action? onFinished)
    {
        Transform.LocalPosition = new(start, 0);
        Tween.MoveLocal(Transform, new(middle, 0), enterTime / battleSpeed).Ease("OutCubic").Then(() =>
            Tween.MoveLocal(Transform, new(end, 0), exitTime / battleSpeed).Ease("InCubic").After(timeInCenter / battleSpeed).Then(() =>
            {
                onFinished?.Invoke();
                SceneObject.Destroy();
            }));
    }

    public void Show(Sprite? person)
    {
        if (portrait != null && person is not null)
            portrait.Sprite = person;
    }
}

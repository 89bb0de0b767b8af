using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The bars of a lantern that turns round its axle. Only the three on the front are seen.</summary>
public sealed class LanternBars : Component
{
    private const float Turn = 2 * MathF.Tau;

    /// <summary>The lantern's radius, as a part of the picture's width like all lengths here.</summary>
    private const float Radius = 0.184f;
    private const float Width = 0.024f;
    private const float Top = 0.703f;
    private const float Bottom = 0.212f;

    /// <summary>How much wider the glass is at the top.</summary>
    private const float Lean = 0.08f;

    [Authored] private PropertyBindingReference<bool> m_TurnsBinding = new();
    [Authored] private SceneObject left = null!;
    [Authored] private SceneObject middle = null!;
    [Authored] private SceneObject right = null!;

    private readonly LatestTask turning = new();

    protected override void OnCreated()
    {
        Show(0);
        m_TurnsBinding.Bind(this, OnTurns);
    }

    protected override void OnDestroyed() => m_TurnsBinding.Unbind(OnTurns);

    private void OnTurns(bool turns)
    {
        turning.Cancel();
        Show(0);
        if (turns)
            Animations.AnimateAsync(Show, 0, Turn, TimedCumulativeBonusViewModel.SecondsOfTurning,
                ease: Maths.Easing.OutCubic, token: turning.Begin(DestroyToken)).Forget();
    }

    private void Show(float turned)
    {
        var first = turned % (MathF.PI / 3) - MathF.PI / 2;
        Place(left, first);
        Place(middle, first + MathF.PI / 3);
        Place(right, first + MathF.Tau / 3);
    }

    /// <param name="angle">0 at the front, a quarter turn at the edges.</param>
    private static void Place(SceneObject bar, float angle)
    {
        var (aside, half) = (0.5f + Radius * MathF.Sin(angle), Width / 2 * MathF.Cos(angle));
        (bar.Rect.AnchorMin, bar.Rect.AnchorMax) = (new(aside - half, Bottom), new(aside + half, Top));
        bar.Rect.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -Lean * MathF.Sin(angle));
    }
}

using Nightlore.Engine;

namespace Nightlore;

/// <summary>Three dots that light up in turn while a character types.</summary>
public sealed class TypingDots : Component
{
    private const double RoundsPerSecond = 0.8;

    [Authored] private List<Graphic> dots = [];

    protected override void OnUpdate()
    {
        for (var i = 0; i < dots.Count; i++)
        {
            var place = Host.Time.Seconds * RoundsPerSecond - i / (double)dots.Count / 2;
            dots[i].Color = dots[i].Color.WithAlpha(0.3f + 0.7f * (float)Math.Pow(Math.Sin(place * Math.PI), 2));
        }
    }
}

using Nightlore.Engine;

namespace Brindle;

/// <summary>Fills an image along the curve that all bars share.</summary>
internal static class FillAnimation
{
    /// <summary>The first value is set during the call. After a cancellation, the fill stays as it is.</summary>
    public static async Task RunAsync(Image image, float from, float to, float time, CancellationToken token)
    {
        for (var elapsed = 0f; elapsed < time && image != null; elapsed += image.Host.Time.Delta)
        {
            image.FillAmount = from + (to - from) * Math.Clamp(Maths.Easing.OutCubic(elapsed / time), 0, 1);
            await Wait.NextFrame();
            if (token.IsCancellationRequested)
                return;
        }
    }
}

using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>On a layer of the place where a fight is: it goes on to both sides, as high as before.</summary>
public sealed class WideLayer : WiderPicture
{
    /// <summary>How far the camera goes and trembles to both sides, in units of the stage.</summary>
    private const float Pans = 200;

    /// <summary>Without one, the layer has its edges in view in a wide window, and is left out there.</summary>
    [Authored] private string address = "";

    protected override string? FindWider() => address.Length == 0 ? null : address;

    /// <summary>In the widest windows the picture is stretched a little, so that a pan doesn't show its end.</summary>
    protected override Vector2 SizeOfWider(Vector2 own, float proportion)
    {
        var screen = Host.Part<GameScreen>();
        var seen = (GameScreen.Width + 2 * screen.Filled) * GameScreen.MaxHeight / screen.Size.Y;
        return new(Math.Max(own.Y * proportion, seen + Pans), own.Y);
    }

    protected override void Fit()
    {
        base.Fit();
        if (address.Length == 0)
            Image.Enabled = Host.Part<GameScreen>().Filled <= 0;
    }
}

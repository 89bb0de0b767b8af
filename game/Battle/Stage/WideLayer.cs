using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>On a layer of the place where a fight is: it goes on to both sides, as high as before.</summary>
public sealed class WideLayer : WiderPicture
{
    /// <summary>Without one, the layer has its edges in view in a wide window, and is left out there.</summary>
    [Authored] private string address = "";

    protected override string? FindWider() => address.Length == 0 ? null : address;

    protected override Vector2 SizeOfWider(Vector2 own, float proportion) => new(own.Y * proportion, own.Y);

    protected override void Fit()
    {
        base.Fit();
        if (address.Length == 0)
            Image.Enabled = Host.Part<GameScreen>().Filled <= 0;
    }
}

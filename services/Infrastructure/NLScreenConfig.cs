using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A desktop covers no part of the game's window.</summary>
public sealed class NLScreenConfig : IScreenConfig
{
    private readonly GameScreen screen = Host.Current.Part<GameScreen>();

    public Rect SafeArea => new(0, 0, screen.Size.X, screen.Size.Y);
}

/*
 * Fills a figure player from authored values, advances it by the game's time in each update and
 * paints it. Bounds and Draw both map skeleton pixels to units around the feet, so a change to one
 * mapping needs the same change in the other.
 */
namespace Nightlore.Engine;

/// <summary>Shows a skeleton in the world, with its feet at the object's place.</summary>
public sealed class SkeletonRenderer : WorldRenderer
{
    [Authored] private Skeleton? skeleton;
    [Authored] private FigureMoves? moves;
    [Authored] private string skin = "";

    /// <summary>The move that is repeated from the start.</summary>
    [Authored] private string move = "";
    [Authored] private float pixelsPerUnit = 100;

    public FigurePlayer Player { get; } = new();

    protected internal override Texture? ShownTexture => Player.Skeleton?.Texture;

    protected internal override Rect Bounds
    {
        get
        {
            if (Player.Skeleton is not { } figure)
                return default;
            var drawn = Player.Bounds;
            // With 100 pixels per unit and feet at y = 300, a drawn range of 100 to 500 becomes -2
            // to 2.
            return Rect.FromMinMax((drawn.Min - figure.Feet) / pixelsPerUnit, (drawn.Max - figure.Feet) / pixelsPerUnit);
        }
    }

    /// <summary>
    /// Moves, skin, skeleton or a running move already set on the player win over the authored
    /// ones.
    /// </summary>
    protected override void OnCreated()
    {
        (Player.Moves, Player.Skin) = (Player.Moves ?? moves, Player.Skin.Length > 0 ? Player.Skin : skin);
        Player.Skeleton ??= skeleton;
        if (move.Length > 0 && Player.Current.Move is null)
            Player.Play(move, loops: true);
    }

    protected override void OnUpdate() => Player.Update(Host.Time.Delta);

    protected internal override void Draw(Painter painter)
    {
        if (Player.Skeleton is not { } figure)
            return;
        painter.Save();
        painter.Scale(new(1 / pixelsPerUnit, 1 / pixelsPerUnit));
        // Acts on points before the scale does, so the feet are subtracted in pixels.
        painter.Translate(-figure.Feet);
        Player.Draw(painter, Color);
        painter.Restore();
    }
}

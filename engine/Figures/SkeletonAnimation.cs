using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shows a skeleton on a canvas and plays its moves. The skeleton's stage is as high as the rect and in the middle of it.</summary>
public sealed class SkeletonAnimation : Graphic
{
    [Authored] private Skeleton? skeleton;
    [Authored] private FigureMoves moves = null!;
    [Authored] private string skin = "";

    /// <summary>The character's key, for moves that each character does in their own way.</summary>
    [Authored] private string way = "";

    [Authored] private bool hasShadow = true;

    /// <summary>The move that is repeated from the start.</summary>
    [Authored] private string move = "";

    /// <summary>The player with all tracks, for several moves at the same time.</summary>
    public FigurePlayer Player { get; } = new();

    public Skeleton? Skeleton { get => Player.Skeleton; set => Player.Skeleton = value; }
    public FigureMoves Moves { get => Player.Moves ?? moves; set => Player.Moves = value; }

    /// <summary>What is played now. Its move is null at rest.</summary>
    public FigurePlay Current => Player.Current;

    /// <summary>The look that is shown of parts that have several.</summary>
    public string Skin { get => Player.Skin; set => Player.Skin = value; }

    /// <summary>The speed of all tracks; 0 stands still.</summary>
    public float Speed { get => Player.Speed; set => Player.Speed = value; }

    /// <summary>The area that the parts cover now, in the object's own space. It may be larger than the rect.</summary>
    public Rect DrawnBounds => DrawnBoundsOf(null);

    protected internal override Texture? ShownTexture => Player.Skeleton?.Texture;

    protected internal override Rect Bounds => DrawnBounds;

    private float Scale => Rect.Rect.Height / Player.Skeleton!.Size.Y;

    /// <summary>The place of the lower left corner of the skeleton's stage.</summary>
    private Vector2 Corner => new(Rect.Rect.Center.X - Player.Skeleton!.Size.X * Scale / 2, Rect.Rect.Y);

    /// <param name="bone">Counts only what hangs on this bone; null counts everything.</param>
    public Rect DrawnBoundsOf(string? bone)
    {
        if (Player.Skeleton is null)
            return default;
        var drawn = Player.BoundsOf(bone);
        return new(Corner.X + drawn.X * Scale, Corner.Y + drawn.Y * Scale, drawn.Width * Scale, drawn.Height * Scale);
    }

    /// <summary>Plays a move now, in place of the current and the queued ones.</summary>
    /// <param name="name">Null leads back to rest.</param>
    /// <param name="mixSeconds">The seconds of the transition from the present pose.</param>
    public FigurePlay Play(string? name, bool loops = false, float mixSeconds = 0) => Player.Play(name, loops, mixSeconds);

    /// <summary>Plays a move after all others.</summary>
    public FigurePlay Queue(string? name, bool loops = false, float mixSeconds = 0, float delay = 0) => Player.Queue(name, loops, mixSeconds, delay);

    protected override void OnCreated()
    {
        (Player.Moves, Player.Skin) = (Player.Moves ?? moves, Player.Skin.Length > 0 ? Player.Skin : skin);
        Player.Way = Player.Way.Length > 0 ? Player.Way : way;
        Player.HasShadow = hasShadow;
        Player.Skeleton ??= skeleton;
        if (move.Length > 0 && Current.Move is null)
            Play(move, loops: true);
    }

    protected override void OnUpdate() => Player.Update(Host.Time.Delta);

    protected internal override void Draw(Painter painter)
    {
        if (Player.Skeleton is null)
            return;
        painter.Save();
        painter.Translate(Corner);
        painter.Scale(new(Scale, Scale));
        Player.Draw(painter, Color);
        painter.Restore();
    }
}

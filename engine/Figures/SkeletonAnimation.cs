using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shows a skeleton on a canvas and plays its moves. It fills the height of its rect and stands in its middle.</summary>
public sealed class SkeletonAnimation : Graphic
{
    [Authored] private Skeleton? skeleton;
    [Authored] private FigureMoves moves = null!;
    [Authored] private string skin = "";

    /// <summary>The character's key, for moves that each character does in their own way.</summary>
    [Authored] private string way = "";

    [Authored] private bool hasShadow = true;

    /// <summary>Played over and over from the start.</summary>
    [Authored] private string move = "";

    /// <summary>All tracks, for more than one move at a time.</summary>
    public FigurePlayer Player { get; } = new();

    public Skeleton? Skeleton { get => Player.Skeleton; set => Player.Skeleton = value; }
    public FigureMoves Moves { get => Player.Moves ?? moves; set => Player.Moves = value; }

    /// <summary>The current move; none at rest.</summary>
    public FigurePlay Current => Player.Current;

    /// <summary>Which look the parts show that have several.</summary>
    public string Skin { get => Player.Skin; set => Player.Skin = value; }

    /// <summary>0 stands still.</summary>
    public float Speed { get => Player.Speed; set => Player.Speed = value; }

    /// <summary>The area that the parts cover now, in the own space. It may be larger than the rect.</summary>
    public Rect DrawnBounds
    {
        get
        {
            if (Player.Skeleton is null)
                return default;
            var drawn = Player.Bounds;
            return new(Corner.X + drawn.X * Scale, Corner.Y + drawn.Y * Scale, drawn.Width * Scale, drawn.Height * Scale);
        }
    }

    protected internal override Texture? ShownTexture => Player.Skeleton?.Texture;

    protected internal override Rect Bounds => DrawnBounds;

    private float Scale => Rect.Rect.Height / Player.Skeleton!.Size.Y;

    /// <summary>Where the lower left corner of the skeleton's stage lies.</summary>
    private Vector2 Corner => new(Rect.Rect.Center.X - Player.Skeleton!.Size.X * Scale / 2, Rect.Rect.Y);

    /// <summary>Plays now, instead of what plays and waits.</summary>
    /// <param name="name">Nothing leads back to rest.</param>
    /// <param name="mixSeconds">How long it takes to go over from the present pose.</param>
    public FigurePlay Play(string? name, bool loops = false, float mixSeconds = 0) => Player.Play(name, loops, mixSeconds);

    /// <summary>Plays when all before it is over.</summary>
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

using System.Numerics;

namespace Nightlore.Engine;

/// <summary>One playing of a move.</summary>
public sealed class FigurePlay(FigureMove? move, bool loops, float mixSeconds)
{
    public FigureMove? Move => move;
    public bool Loops => loops;
    public float MixSeconds => mixSeconds;
    public float Time { get; internal set; }

    /// <summary>It has reached its end, or another move took its place.</summary>
    public bool IsComplete { get; internal set; }
}

/// <summary>Shows a skeleton and plays its moves. It fills the height of its rect and stands in its middle.</summary>
public sealed class SkeletonAnimation : Graphic
{
    [Authored] private Skeleton? skeleton;
    [Authored] private FigureMoves moves = null!;
    [Authored] private string skin = "";

    /// <summary>Played over and over from the start.</summary>
    [Authored] private string move = "";

    private FigurePlay play = new(null, loops: true, 0);
    private BonePose[] pose = [];
    private BonePose[] former = [];
    private Matrix3x2[] places = [];
    private BonePose whole = BonePose.Rest;
    private BonePose formerWhole = BonePose.Rest;

    public Skeleton? Skeleton
    {
        get => skeleton;
        set
        {
            skeleton = value;
            StandStill();
        }
    }

    public FigureMoves Moves => moves;

    /// <summary>What is played now; at rest it has no move.</summary>
    public FigurePlay Current => play;

    /// <summary>Which look the parts show that have several.</summary>
    public string Skin { get => skin; set => skin = value; }

    /// <param name="name">Nothing leads back to rest.</param>
    /// <param name="mixSeconds">How long it takes to go over from the present pose.</param>
    public FigurePlay Play(string? name, bool loops = false, float mixSeconds = 0)
    {
        play.IsComplete = true;
        pose.CopyTo(former, 0);
        formerWhole = whole;
        play = new(name is null ? null : moves.Get(name), loops, mixSeconds);
        Pose();
        return play;
    }

    protected override void OnCreated()
    {
        StandStill();
        if (move.Length > 0)
            Play(move, loops: true);
    }

    protected override void OnUpdate()
    {
        play.Time += Host.Time.Delta;
        Pose();
    }

    protected internal override void Draw(Painter painter)
    {
        if (skeleton is not { } figure)
            return;
        var rect = Rect.Rect;
        var scale = rect.Height / figure.Size.Y;
        painter.Save();
        painter.Translate(new(rect.Center.X - figure.Size.X * scale / 2, rect.Y));
        painter.Scale(new(scale, scale));
        for (var i = 0; i < figure.Parts.Count; i++)
        {
            var part = figure.Parts[i];
            if (!figure.IsShown(part, skin))
                continue;
            painter.Save();
            painter.Transform(places[part.Bone]);
            painter.DrawTexture(figure.Texture, part.Area, part.Place, Color);
            painter.Restore();
        }
        painter.Restore();
    }

    private void StandStill()
    {
        var count = skeleton?.Bones.Count ?? 0;
        (pose, former, places) = (new BonePose[count], new BonePose[count], new Matrix3x2[count]);
        Array.Fill(pose, BonePose.Rest);
        whole = BonePose.Rest;
        Play(null);
    }

    private void Pose()
    {
        if (skeleton is null)
            return;
        var length = play.Move?.Length ?? 0;
        play.IsComplete |= !play.Loops && play.Time >= length;
        var time = play.Loops && length > 0 ? play.Time % length : play.Time;
        var mixed = play.MixSeconds > 0 ? Math.Min(play.Time / play.MixSeconds, 1) : 1;

        whole = BonePose.Mix(formerWhole, PoseOf(FigureMoves.Whole, time), mixed);
        var figure = whole.About(skeleton.Feet);
        var ground = Matrix3x2.CreateTranslation(whole.Way.X, 0);
        for (var i = 0; i < pose.Length; i++)
        {
            var bone = skeleton.Bones[i];
            pose[i] = BonePose.Mix(former[i], PoseOf(bone.Name, time), mixed);
            places[i] = pose[i].About(bone.Pivot) * (bone.Parent >= 0 ? places[bone.Parent] : bone.Name == "Shadow" ? ground : figure);
        }
    }

    private BonePose PoseOf(string bone, float time) => play.Move?.Of(bone)?.At(time) ?? BonePose.Rest;
}

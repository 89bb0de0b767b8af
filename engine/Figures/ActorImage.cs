using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shows an <see cref="Actor"/> on a canvas. It fills the height of its rect and stands in its middle.</summary>
public sealed class ActorImage : Graphic
{
    private const float ArrivalSeconds = 0.4f;

    [Authored] private string look = "Neutral";

    /// <summary>How far it moves by itself; 0 stands still.</summary>
    [Authored] private float liveliness = 1;
    [Authored] private string? address;

    /// <summary>Also shows the pose of this one: a character who steps out of a frame is drawn both inside it and in front of it.</summary>
    [Authored(Optional = true)] private ActorImage? twin;
    private ActorLoading? loading;
    private float time;
    private float arrivedAt = -ArrivalSeconds;

    /// <summary>A feeling that <see cref="ActorExpression"/> knows: Neutral, Smile, Laugh, Smug, Shy, Angry, Worried, Sad, Surprised, Closed.</summary>
    public string Look
    {
        get => look;
        set => (look, Pose.Expression) = (value, ActorExpression.Find(value));
    }

    public float Liveliness { get => liveliness; set => liveliness = Pose.Liveliness = value; }

    /// <summary>Parameters, layers, mouth and where it looks.</summary>
    public ActorPose Pose => twin?.Pose ?? (field ??= new(Host.Random));

    /// <summary>The one asked for last is not there yet, or just fading in.</summary>
    public bool IsArriving => loading is { IsLoading: true } || Actor is not null && time < arrivedAt + ArrivalSeconds;

    public Actor? Actor => Pose.Actor;

    /// <summary>The one shown, such as ActorCharWesAcademy. The former stays until the new one is there.</summary>
    public string? Address
    {
        get => address;
        set
        {
            address = value;
            loading?.Load(value);
        }
    }

    protected internal override Texture? ShownTexture => Actor?.Texture;

    protected override void OnCreated()
    {
        if (twin is not null)
            return;
        (Liveliness, Look) = (liveliness, look);
        loading = new(this, Pose);
        loading.Load(address);
    }

    protected override void OnDestroyed() => loading?.Release();

    protected override void OnUpdate()
    {
        time += Host.Time.Delta;
        if (Actor is null)
            arrivedAt = time;
        if (twin is not null)
            return;
        Pose.Update(Host.Time.Delta);
    }

    protected internal override void Draw(Painter painter)
    {
        if (Actor is not { } actor)
            return;
        var rect = Rect.Rect;
        var scale = rect.Height / actor.Size.Y;
        painter.Save();
        painter.Translate(new(rect.Center.X - actor.Size.X * scale / 2, rect.Y));
        painter.Scale(new(scale, scale));

        // A character who appears in a place that was empty fades in.
        Pose.Draw(painter, Color with { A = Color.A * Math.Clamp((time - arrivedAt) / ArrivalSeconds, 0, 1) });
        painter.Restore();
    }
}

namespace Nightlore.Engine;

/// <summary>Shows an <see cref="Actor"/> on a canvas, as high as its rect and in the middle of it.</summary>
public sealed class ActorImage : Graphic
{
    private const float ArrivalSeconds = 0.4f;

    [Authored] private string look = "Neutral";

    /// <summary>How strongly the actor moves without commands; 0 stands still.</summary>
    [Authored] private float liveliness = 1;
    [Authored] private string? address;

    /// <summary>Another image whose pose is shown here, too: a character who steps out of a frame is drawn both inside it and in front of it.</summary>
    [Authored(Optional = true)] private ActorImage? twin;
    private ActorLoading? loading;
    private double time;
    private double arrivedAt = -ArrivalSeconds;

    /// <summary>The middle of the name of an <see cref="ActorExpression"/>, such as Neutral, Smile or Angry.</summary>
    public string Look
    {
        get => look;
        set => (look, Pose.Expression) = (value, ActorExpression.Find(value));
    }

    public float Liveliness { get => liveliness; set => liveliness = Pose.Liveliness = value; }

    /// <summary>The actor's parameters, layers, mouth and gaze.</summary>
    public ActorPose Pose => twin?.Pose ?? (field ??= new(Host.Random));

    /// <summary>Whether the requested actor is still being loaded, or fading in.</summary>
    public bool IsArriving => loading is { IsLoading: true } || Actor is not null && time < arrivedAt + ArrivalSeconds;

    public Actor? Actor => Pose.Actor;

    /// <summary>The actor's address, such as ActorCharWesAcademy. The former actor is shown until the new one is loaded.</summary>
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
        Pose.Draw(painter, Color with { A = Color.A * (float)Math.Clamp((time - arrivedAt) / ArrivalSeconds, 0, 1) });
        painter.Restore();
    }
}

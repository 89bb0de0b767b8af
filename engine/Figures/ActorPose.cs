using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// The present pose of a character drawn in layers: motions set the parameters, to which are added breath and balance, the feeling, a blink,
/// the moving mouth, and the changes by listeners to <see cref="Adjusting"/>. Then every layer gets its place.
/// </summary>
public sealed class ActorPose
{
    private const float FeelingSeconds = 0.3f;
    private const float BlinkSeconds = 0.16f;

    /// <summary>
    /// The steps per second in which breath moves without a graphics card. Breath is so slow that they can't be seen, and nothing is painted between them.
    /// </summary>
    private const float BreathSteps = 8;

    /// <summary>The steps in which hair swings, in degrees: it stands still when it would hardly move.</summary>
    private const float MinSwing = 0.1f;

    /// <summary>The distance from the middle of a head, in its own units, at which nothing moves when the head turns.</summary>
    private const float HeadEdge = 158;

    private readonly Random random;
    private readonly List<FigureParameter> parameters = [];
    private readonly FigureParameter headX, headY, headZ, bodyX, bodyY, bodyZ, armLeft, armRight, breath, sway;
    private readonly FigureParameter eyeLeft, eyeRight, gazeX, gazeY, iris, browLeftY, browRightY, browLeftTurn, browRightTurn, browIn, blush, mouth;
    private readonly Spring hair = new(stiffness: 60, damping: 5);
    private Actor? actor;
    private FigureLayer[] layers = [];
    private int[] layerOf = [];
    private Matrix3x2[] places = [];
    private int expression = -1;
    private int formerExpression = -1;
    private float feelingFor = FeelingSeconds;
    private double time;
    private double nextBlink;
    private float steps;
    private float walking;
    private Vector2 lookingAt;
    private Vector2 looking;
    private float lean;

    public ActorPose(Random random)
    {
        this.random = random;
        time = 10 * random.NextSingle();
        nextBlink = time + 1 + 2 * random.NextSingle();

        // The values are degrees around the neck, the hips or the elbow, units of the stage, or fractions of the greatest movement.
        headX = Add("HeadX", -40, 0, 40);
        headY = Add("HeadY", -30, 0, 30);
        headZ = Add("HeadZ", -25, 0, 25);
        bodyX = Add("BodyX", -200, 0, 200);
        bodyY = Add("BodyY", -200, 0, 200);
        bodyZ = Add("BodyZ", -20, 0, 20);
        armLeft = Add("ArmLeft", -40, 0, 40);
        armRight = Add("ArmRight", -40, 0, 40);
        breath = Add("Breath", -2, 0, 2);
        sway = Add("Sway", -20, 0, 20);
        eyeLeft = Add("EyeLeft", 0, 1, 1);
        eyeRight = Add("EyeRight", 0, 1, 1);
        gazeX = Add("GazeX", -1, 0, 1);
        gazeY = Add("GazeY", -1, 0, 1);
        iris = Add("Iris", 0.7f, 1, 1.2f);
        browLeftY = Add("BrowLeftY", -20, 0, 20);
        browRightY = Add("BrowRightY", -20, 0, 20);
        browLeftTurn = Add("BrowLeftTurn", -25, 0, 25);
        browRightTurn = Add("BrowRightTurn", -25, 0, 25);
        browIn = Add("BrowIn", -10, 0, 10);
        blush = Add("Blush", 0, 0.25f, 1);
        mouth = Add("Mouth", 0, 0, 1);
    }

    public Actor? Actor
    {
        get => actor;
        set
        {
            if (ReferenceEquals(actor, value))
                return;
            actor = value;
            var names = (value?.Layers ?? []).Select(static x => x.Name).Distinct().ToList();
            var former = layers;
            layers = [.. names.Select(x => Array.Find(former, y => y.Name == x) ?? new FigureLayer(x))];
            layerOf = [.. (value?.Layers ?? []).Select(x => names.IndexOf(x.Name))];
            places = new Matrix3x2[layerOf.Length];
            Place();
        }
    }

    public IReadOnlyList<FigureParameter> Parameters => parameters;

    /// <summary>Back to front.</summary>
    public IReadOnlyList<FigureLayer> Layers => layers;

    public ActorMouth Mouth { get; } = new();

    /// <summary>How strongly the actor moves without commands; 0 stands still.</summary>
    public float Liveliness { get; set; } = 1;

    /// <summary>The index of an expression in <see cref="ActorExpression.All"/>; -1 for none. The face changes gradually.</summary>
    public int Expression
    {
        get => expression;
        set
        {
            if (expression == value)
                return;
            (formerExpression, expression, feelingFor) = (expression, value, 0);
        }
    }

    /// <summary>The direction of the gaze, sideways and up, from -1 to 1. The eyes move first, the head follows.</summary>
    public Vector2 LooksAt { get => lookingAt; set => lookingAt = Vector2.Clamp(value, -Vector2.One, Vector2.One); }

    /// <summary>Raised when all parameters are calculated, before the layers get their places. Listeners may change the parameters.</summary>
    public event Action? Adjusting;

    public FigureParameter? Find(string id)
    {
        foreach (var parameter in parameters)
        {
            if (parameter.Id == id)
                return parameter;
        }
        return null;
    }

    /// <summary>Finds the present place of the middle of a part, on the actor's stage.</summary>
    public bool TryFindPart(string layer, out Vector2 middle)
    {
        for (var i = 0; i < places.Length; i++)
        {
            if (actor!.Layers[i] is var found && found.Name == layer)
            {
                middle = Vector2.Transform(found.Place.Center, places[i]);
                return true;
            }
        }
        middle = default;
        return false;
    }

    /// <param name="way">How far the figure was moved since the last time, in units of its stage.</param>
    public void Update(float seconds, float way = 0)
    {
        time += seconds;
        feelingFor += seconds;
        foreach (var parameter in parameters)
            parameter.Shown = parameter.Value;
        if (actor is null)
            return;

        Breathe();
        Walk(seconds, way);
        Look(seconds);
        Feel();
        Blink();
        Mouth.Update(seconds, random);
        if (Mouth.IsOpenedByItself)
            mouth.Shown = Mouth.Opening;
        Adjusting.Tell("the last word on a pose");
        sway.Shown += MathF.Round(hair.Follow(-(headZ.Shown + bodyZ.Shown) * 0.5f - lean, seconds) / MinSwing) * MinSwing;
        Place();
    }

    /// <summary>
    /// Draws in the units of the actor's stage. If the figure is translucent, it is drawn as one picture, so that no layer shows through another.
    /// </summary>
    public void Draw(Painter painter, Color color)
    {
        if (actor is not { } figure)
            return;
        var opacity = color.A * painter.Opacity;
        if (opacity <= 0)
            return;
        if (opacity < 1)
            painter.BeginLayer(opacity, bounds: figure.Drawn);
        else
            painter.Save();
        painter.Opacity = 1;

        var feeling = FeelingNow;
        var isInEye = false;
        for (var i = 0; i < figure.Layers.Count; i++)
        {
            var layer = figure.Layers[i];
            var strength = StrengthOf(layer, feeling);
            var isEyeball = layer.IsInside || IsWhite(layer);
            if (isInEye && !isEyeball)
            {
                painter.Restore();
                isInEye = false;
            }
            if (strength <= 0)
                continue;
            if (isEyeball && !isInEye)
            {
                // The iris can only be seen on the white of the eye. If that isn't drawn, the iris isn't either.
                if (layer.IsInside)
                    continue;
                painter.BeginLayer(bounds: Covered(layer.Place, places[i]));
                isInEye = true;
            }

            var shown = layers[layerOf[i]];
            painter.Save();
            painter.Transform(places[i]);
            painter.Blend = layer.IsInside ? Blend.Inside : Blend.Normal;
            painter.DrawTexture(figure.Texture, layer.Part, layer.Place, shown.Tint * color with { A = strength }, screen: shown.Screen);
            painter.Blend = Blend.Normal;
            painter.Restore();
        }
        if (isInEye)
            painter.Restore();
        painter.Restore();
    }

    private FigureParameter Add(string id, float min, float @default, float max)
    {
        var parameter = new FigureParameter(id, min, @default, max);
        parameters.Add(parameter);
        return parameter;
    }

    private void Breathe()
    {
        var manner = actor!.Manner;
        var now = Host.CurrentOrNull?.Part<Display>().HasGpu == true ? time : Math.Floor(time * BreathSteps) / BreathSteps;
        breath.Shown += Liveliness * Wave(now / manner.BreathSeconds);
        var drift = Liveliness * manner.Sway;
        headZ.Shown += drift * 0.7f * Wave(now / (2.7f * manner.BreathSeconds));
        headX.Shown += drift * 2 * Wave(now / (3.9f * manner.BreathSeconds));

        // The body moves sideways without a turn: without a graphics card, a turned picture takes six times as long to draw.
        bodyX.Shown += drift * 4 * Wave(now / (3.1f * manner.BreathSeconds));

        static float Wave(double rounds) => (float)Math.Sin(rounds * Math.Tau);
    }

    /// <summary>Makes an actor who is moved sideways walk: in two steps, the body sways from one foot to the other and back.</summary>
    private void Walk(float seconds, float way)
    {
        const float step = 190;
        var speed = seconds > 0 ? MathF.Abs(way) / seconds : 0;
        var wanted = speed > 30 && MathF.Abs(way) < 400 ? MathF.Min(speed / 400, 1) : 0;
        walking += (wanted - walking) * (1 - MathF.Exp(-seconds * 9));
        lean += (wanted * MathF.Sign(way) * 5 - lean) * (1 - MathF.Exp(-seconds * 6));
        if (walking < 0.01f)
            return;
        steps += MathF.Min(MathF.Abs(way) / step, 0.3f);
        var phase = steps * MathF.PI;
        bodyY.Shown -= walking * 12 * MathF.Abs(MathF.Sin(phase));
        bodyZ.Shown += walking * 1.2f * MathF.Cos(phase) - lean * 0.4f;
        headZ.Shown -= walking * 0.8f * MathF.Cos(phase);
        headX.Shown += lean * 4;
    }

    private void Look(float seconds)
    {
        looking += (lookingAt - looking) * (1 - MathF.Exp(-seconds * 4 * actor!.Manner.Tempo));
        var eyes = lookingAt - looking * 0.4f;
        gazeX.Shown += eyes.X * 0.8f;
        gazeY.Shown += eyes.Y * 0.7f;
        headX.Shown += looking.X * 22 - MathF.Abs(looking.X) * actor.Turn * 0.7f;
        headY.Shown += looking.Y * 9;
        headZ.Shown -= looking.X * 1.5f;
    }

    private void Feel()
    {
        var t = Math.Clamp(feelingFor / FeelingSeconds, 0, 1);
        t = t * t * (3 - 2 * t);
        Feel(formerExpression, 1 - t);
        Feel(expression, t);
    }

    private void Feel(int index, float strength)
    {
        if (index < 0 || index >= ActorExpression.All.Count || strength <= 0)
            return;
        foreach (var (id, value) in ActorExpression.All[index].Values)
        {
            if (Find(id) is { } parameter)
                parameter.Shown += value * strength * actor!.Manner.Feeling;
        }
    }

    private void Blink()
    {
        if (time > nextBlink + BlinkSeconds)
            nextBlink = time + actor!.Manner.BlinkSeconds * (0.4f + 1.2f * random.NextSingle());

        // The eyes of a new look appear during a short blink, so that they don't change while they are open.
        var open = Math.Min(Lids((float)(time - nextBlink), BlinkSeconds), ChangesEyes ? Lids(feelingFor, FeelingSeconds) : 1);
        eyeLeft.Shown *= open;
        eyeRight.Shown *= open;
    }

    private bool ChangesEyes => feelingFor < FeelingSeconds && LookOf(formerExpression) != LookOf(expression);

    /// <summary>Returns how far the lids are open, up to 1. They close quickly and open slowly.</summary>
    private static float Lids(float since, float seconds)
    {
        var t = since / seconds;
        return t is <= 0 or >= 1 ? 1 : t < 0.4f ? 1 - t / 0.4f : (t - 0.4f) / 0.6f;
    }

    private static string LookOf(int index) => index >= 0 && index < ActorExpression.All.Count ? ActorExpression.All[index].Look : "Neutral";

    /// <summary>The look whose eyes are shown: the new one from about the middle of the change on.</summary>
    private string FeelingNow => LookOf(feelingFor < FeelingSeconds * 0.4f ? formerExpression : expression);

    private static bool IsWhite(ActorLayer layer) => layer.Name.StartsWith("White", StringComparison.Ordinal);

    /// <summary>Returns the opacity of a layer; 0 for choices that aren't shown.</summary>
    private float StrengthOf(ActorLayer layer, string feeling)
    {
        if (layer.Name == "Blush")
            return blush.Shown;
        if (layer.Choice is not { } choice)
            return 1;
        if (layer.Name == "Mouth")
            return StrengthOfMouth(choice);
        var open = (layer.Name.EndsWith("Left", StringComparison.Ordinal) ? eyeLeft : eyeRight).Shown;
        var wanted = feeling is "Laugh" or "Closed" || open > 0.7f ? feeling : open > 0.3f ? "Half" : "Closed";
        return choice == wanted ? 1 : 0;
    }

    private float StrengthOfMouth(string choice)
    {
        if (mouth.Shown > 0.08f)
        {
            var isGlad = expression >= 0 && expression < ActorExpression.All.Count && ActorExpression.All[expression].IsGlad;
            return choice == (mouth.Shown < 0.35f ? "Say small" : isGlad ? "Say glad" : Mouth.IsRound ? "Say round" : "Say open") ? 1 : 0;
        }
        var (now, former) = (LookOf(expression), LookOf(formerExpression));
        var t = Math.Clamp(feelingFor / FeelingSeconds, 0, 1);
        if (now == former || t >= 1)
            return choice == now ? 1 : 0;
        return choice == now ? t : choice == former ? 1 - t * t : 0;
    }

    private void Place()
    {
        if (actor is not { } figure)
            return;
        var hips = new Vector2(figure.Size.X / 2, 0);
        var stance = Turned(bodyZ.Shown, hips) * Matrix3x2.CreateTranslation(bodyX.Shown, bodyY.Shown);
        var chest = Matrix3x2.CreateScale(1, 1 + 0.0022f * breath.Shown) * stance;
        var head = Matrix3x2.CreateScale(1, 1 + 0.0006f * headY.Shown, figure.Neck) * Turned(headZ.Shown, figure.Neck)
            * Matrix3x2.CreateTranslation(0.12f * headX.Shown, 2.2f * breath.Shown + 0.3f * headY.Shown) * stance;
        for (var i = 0; i < places.Length; i++)
        {
            var layer = figure.Layers[i];
            places[i] = layer.Name switch
            {
                "Body" => chest,
                "Scarf" => Turned(sway.Shown * 0.25f, figure.Neck) * chest,
                "ArmLeft" or "ArmRight" when layer.Pivot == Vector2.Zero => chest,
                "ArmLeft" => Turned(armLeft.Shown + 0.7f * breath.Shown, layer.Pivot) * chest,
                "ArmRight" => Turned(armRight.Shown - 0.7f * breath.Shown, layer.Pivot) * chest,
                "HairBack" => Turned(sway.Shown * 0.5f, figure.Face + new Vector2(0, 160)) * Matrix3x2.CreateTranslation(-0.25f * headX.Shown, 0) * head,
                "HairFront" => Slid(figure, layer, 0.4f, -0.25f) * head,
                "Face" => head,
                "Blush" => Slid(figure, layer, 0.45f, 0.4f) * head,
                "Nose" => Slid(figure, layer, 1.25f, 0.9f) * head,
                "Whiskers" => Slid(figure, layer, 1.05f, 0.8f) * head,
                "BrowLeft" => Brow(layer, browLeftY.Shown, browLeftTurn.Shown, browIn.Shown) * Slid(figure, layer, 1.05f, 0.6f) * head,
                "BrowRight" => Brow(layer, browRightY.Shown, -browRightTurn.Shown, -browIn.Shown) * Slid(figure, layer, 1.05f, 0.6f) * head,
                "IrisLeft" or "IrisRight" => Matrix3x2.CreateScale(iris.Shown, layer.Place.Center)
                    * Matrix3x2.CreateTranslation(gazeX.Shown * 13, gazeY.Shown * 7) * Slid(figure, layer, 1, 0.6f) * head,
                "Mouth" => Spoken(layer) * Slid(figure, layer, 1.05f, 0.8f) * head,
                "Worn" => Slid(figure, layer, 0.75f, 0.3f) * head,
                _ => Slid(figure, layer, 1, 0.6f) * head,
            };
        }
    }

    /// <summary>Moves a part of a turning head: the middle of the head slides while its outline stays, and parts get narrower near the edge.</summary>
    private Matrix3x2 Slid(Actor figure, ActorLayer layer, float depth, float height)
    {
        var middle = layer.Place.Center;
        var x = Math.Clamp((middle.X - figure.Face.X) / figure.FaceScale, -HeadEdge, HeadEdge);
        var slide = headX.Shown * depth;
        var narrow = Math.Clamp(1 - 2 * x * slide / (HeadEdge * HeadEdge), 0.6f, 1.25f);
        return Matrix3x2.CreateScale(narrow, 1, middle)
            * Matrix3x2.CreateTranslation(slide * (1 - x * x / (HeadEdge * HeadEdge)) * figure.FaceScale, height * headY.Shown);
    }

    private static Matrix3x2 Brow(ActorLayer layer, float up, float turn, float inwards) =>
        Turned(turn, layer.Place.Center) * Matrix3x2.CreateTranslation(inwards, up);

    private Matrix3x2 Spoken(ActorLayer layer) => layer.Choice!.StartsWith("Say", StringComparison.Ordinal)
        ? Matrix3x2.CreateScale(1.04f - 0.08f * mouth.Shown, 0.75f + 0.45f * mouth.Shown, new(layer.Place.Center.X, layer.Place.YMax)) : Matrix3x2.Identity;

    private static Matrix3x2 Turned(float degrees, Vector2 about) => Matrix3x2.CreateRotation(float.DegreesToRadians(degrees), about);

    /// <summary>Returns the upright rect around a transformed one, with room for the other parts of an eye.</summary>
    private static Rect Covered(Rect place, in Matrix3x2 by)
    {
        var middle = Vector2.Transform(place.Center, by);
        var size = place.Width + place.Height;
        return new(middle.X - size / 2, middle.Y - size / 2, size, size);
    }

    /// <summary>Follows a value with some delay, and swings a little beyond it.</summary>
    private sealed class Spring(float stiffness, float damping)
    {
        private float value;
        private float speed;

        public float Follow(float target, float seconds)
        {
            // Calculated in small steps, because long ones would make it swing further and further.
            for (var left = Math.Min(seconds, 0.1f); left > 0; left -= 0.016f)
            {
                var step = Math.Min(left, 0.016f);
                speed += ((target - value) * stiffness - speed * damping) * step;
                value += speed * step;
            }
            return value - target;
        }
    }
}

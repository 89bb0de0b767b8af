using System.Numerics;
using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>
/// Small pictures that appear, move and fade, all drawn as one mesh. Lengths are in units of the object's own space,
/// which are units of the screen below a canvas. Angles are counter-clockwise, and 0 points to the right.
/// </summary>
public sealed class ParticleSystem : WorldRenderer
{
    private const float PrewarmStep = 0.1f;

    [Authored] private Sprite? sprite;
    [Authored] private Blend blend;
    [Authored] private float duration = 1;

    /// <summary>Seconds before the first round.</summary>
    [Authored] private float startDelay;
    [Authored] private bool loop = true;
    [Authored] private bool playOnAwake = true;
    [Authored] private float rate = 20;

    /// <summary>The number of particles that appear together at the start of every round.</summary>
    [Authored] private int burst;
    [Authored] private int most = 400;
    [Authored] private Spread life = new(1, 1);
    [Authored] private Spread speed = new(100, 100);
    [Authored] private Spread size = new(24, 24);
    [Authored] private Spread direction = new(0, 360);
    [Authored] private Spread spin;

    /// <summary>Width and height of the box in which particles appear.</summary>
    [Authored] private Vector2 area;
    [Authored] private Vector2 gravity;

    /// <summary>The part of its speed that a particle loses in a second.</summary>
    [Authored] private float drag;

    /// <summary>The size at the end of a life, as a part of that at its beginning.</summary>
    [Authored] private float endSize = 1;

    /// <summary>How many times longer than wide a particle is, in the direction in which it moves, such as rain and sparks. 0 lets it turn freely.</summary>
    [Authored] private float stretch;

    /// <summary>The colours over a particle's life.</summary>
    [Authored] private Gradient? colors;
    [Authored] private ParticleStopAction stopAction;

    /// <summary>How fast its time runs: 2 is twice as fast.</summary>
    [Authored] private float simulationSpeed = 1;
    [Authored] private bool emissionEnabled = true;

    /// <summary>Seconds that have already passed when it is first seen, as with snow that has fallen all evening.</summary>
    [Authored] private float warmth;

    private readonly List<Particle> particles = [];
    private readonly Mesh mesh = new();
    private float time;
    private float due;
    private bool isEmitting;
    private bool isPaused;
    private bool isAwaitingEnd;

    public bool Loop { get => loop; set => loop = value; }
    public float SimulationSpeed { get => simulationSpeed; set => simulationSpeed = Math.Max(0, value); }

    /// <summary>Whether particles are emitted. The loops continue without emission.</summary>
    public bool EmissionEnabled { get => emissionEnabled; set => emissionEnabled = value; }
    public ParticleStopAction StopAction { get => stopAction; set => stopAction = value; }
    public int ParticleCount => particles.Count;
    public bool IsEmitting => isEmitting && !isPaused;
    public bool IsPaused => isPaused;

    /// <summary>Seconds since the present round began.</summary>
    public float Time
    {
        get => Math.Max(0, time);
        set => time = Math.Clamp(value, 0, duration);
    }

    protected internal override Rect Bounds
    {
        get
        {
            if (particles.Count == 0)
                return default;
            var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
            foreach (ref readonly var it in CollectionsMarshal.AsSpan(particles))
                (min, max) = (Vector2.Min(min, it.Position), Vector2.Max(max, it.Position));
            return Rect.FromMinMax(min, max).Grow(Math.Max(size.From, size.To) * Math.Max(1, endSize) * Math.Max(1, stretch));
        }
    }

    public bool IsAlive(bool withChildren = true)
    {
        if (isEmitting || particles.Count > 0)
            return true;
        return withChildren && AnyBelow(Transform, static x => x.IsAlive(false));
    }

    /// <summary>Starts a round, or continues after a pause. If it is already playing, it just continues.</summary>
    public void Play(bool withChildren = true)
    {
        if (withChildren)
            CallBelow(Transform, static x => x.Play(false));
        isAwaitingEnd = true;
        if (isPaused)
            isPaused = false;
        else if (!isEmitting)
        {
            (isEmitting, time, due) = (true, -startDelay, 0);
            for (var passed = 0f; passed < warmth; passed += PrewarmStep)
            {
                Move(PrewarmStep);
                Spawn(PrewarmStep);
            }
        }
    }

    /// <summary>Stops new particles from appearing. Existing ones live to their end, unless they are to be cleared.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (withChildren)
            CallBelow(Transform, clear ? static x => x.Stop(false, true) : static x => x.Stop(false));
        (isEmitting, isPaused) = (false, false);
        if (clear)
            particles.Clear();
    }

    public void Clear(bool withChildren = true)
    {
        if (withChildren)
            CallBelow(Transform, static x => x.Clear(false));
        particles.Clear();
    }

    public void Pause(bool withChildren = true)
    {
        if (withChildren)
            CallBelow(Transform, static x => x.Pause(false));
        isPaused = isEmitting || particles.Count > 0;
    }

    public void Emit(int count)
    {
        var random = Host.Random;
        for (; count > 0 && particles.Count < most; count--)
        {
            var (sin, cos) = MathF.SinCos(direction.Pick(random) * MathF.PI / 180);
            particles.Add(new()
            {
                Position = area * new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f),
                Speed = new Vector2(cos, sin) * speed.Pick(random),
                Size = size.Pick(random),
                Angle = spin == default ? 0 : random.NextSingle() * 360,
                Spin = spin.Pick(random),
                Life = life.Pick(random),
            });
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (playOnAwake)
            Play(withChildren: false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Stop(withChildren: false, clear: true);
        isAwaitingEnd = false;
    }

    protected override void OnUpdate()
    {
        if (isPaused || SceneObject.StandsStill)
            return;
        var delta = Host.Time.Delta * simulationSpeed;
        if (delta <= 0)
            return;
        Move(delta);
        if (isEmitting)
            Spawn(delta);
        if (isAwaitingEnd && !IsAlive())
            End();
    }

    protected internal override void Draw(Painter painter)
    {
        if (particles.Count == 0)
            return;
        mesh.Clear();
        var texture = sprite?.Texture ?? Host.Part<SoftDot>().Texture;
        var places = sprite?.TextureCoordinates ?? new(0, 0, 1, 1);
        foreach (ref readonly var it in CollectionsMarshal.AsSpan(particles))
            Add(it, places);
        painter.Blend = blend;
        painter.DrawPictures(mesh, texture);
        painter.Blend = Blend.Normal;
    }

    private void Add(in Particle it, Rect places)
    {
        var part = it.Age / it.Life;
        var color = (colors?.ColorAt(part) ?? Color.White) * Color;
        var half = it.Size * (1 + (endSize - 1) * part) / 2;
        var (sin, cos) = MathF.SinCos(it.Angle * MathF.PI / 180);
        var (across, up) = (new Vector2(cos, sin) * half, new Vector2(-sin, cos) * half);
        if (stretch > 0 && it.Speed != Vector2.Zero)
        {
            var way = Vector2.Normalize(it.Speed) * half;
            (across, up) = (way * stretch, new(-way.Y, way.X));
        }
        var first = mesh.AddVertex(it.Position - across - up, places.Min, color);
        mesh.AddVertex(it.Position - across + up, new(places.X, places.YMax), color);
        mesh.AddVertex(it.Position + across + up, places.Max, color);
        mesh.AddVertex(it.Position + across - up, new(places.XMax, places.Y), color);
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }

    private void Move(float delta)
    {
        var all = CollectionsMarshal.AsSpan(particles);
        var alive = 0;
        var kept = MathF.Pow(Math.Clamp(1 - drag, 0, 1), delta);
        for (var i = 0; i < all.Length; i++)
        {
            var it = all[i];
            it.Age += delta;
            if (it.Age >= it.Life)
                continue;
            it.Speed = it.Speed * kept + gravity * delta;
            it.Position += it.Speed * delta;
            it.Angle += it.Spin * delta;
            all[alive++] = it;
        }
        particles.RemoveRange(alive, particles.Count - alive);
    }

    private void Spawn(float delta)
    {
        if (time < 0)
        {
            delta += time;
            time = Math.Min(0, delta);
            if (delta <= 0)
                return;
        }
        if (emissionEnabled)
        {
            if (time == 0)
                Emit(burst);
            due += Math.Min(delta, duration - time) * rate;
            Emit((int)due);
            due -= (int)due;
        }
        time += delta;
        if (time < duration)
            return;
        isEmitting = loop;
        time = loop ? 0 : duration;
    }

    private void End()
    {
        isAwaitingEnd = false;
        if (stopAction == ParticleStopAction.Destroy)
            SceneObject.Destroy();
        else if (stopAction == ParticleStopAction.Deactivate)
            SceneObject.SetActive(false);
    }

    private static void CallBelow(Transform above, Action<ParticleSystem> call)
    {
        for (var i = 0; i < above.ChildCount; i++)
        {
            var child = above.GetChild(i);
            if (child.SceneObject.GetComponent<ParticleSystem>() is { } system)
                call(system);
            CallBelow(child, call);
        }
    }

    private static bool AnyBelow(Transform above, Func<ParticleSystem, bool> holds)
    {
        for (var i = 0; i < above.ChildCount; i++)
        {
            var child = above.GetChild(i);
            if (child.SceneObject.GetComponent<ParticleSystem>() is { IsRunning: true } system && holds(system) || AnyBelow(child, holds))
                return true;
        }
        return false;
    }
}

/// <summary>The picture of particles that have none: a point of light.</summary>
internal sealed class SoftDot : IDisposable
{
    private const int Size = 32;

    public SoftDot()
    {
        var pixels = new byte[Size * Size * 4];
        for (var i = 0; i < Size * Size; i++)
        {
            var fromMiddle = Vector2.Distance(new(i % Size + 0.5f, i / Size + 0.5f), new(Size / 2f)) / (Size / 2f);
            var light = Math.Clamp(1 - fromMiddle, 0, 1);
            pixels.AsSpan(i * 4, 4).Fill((byte)(255 * light * light * (3 - 2 * light)));
        }
        Texture = Texture.FromPixels(Size, Size, pixels);
    }

    public Texture Texture { get; }

    public void Dispose() => Texture.Dispose();
}

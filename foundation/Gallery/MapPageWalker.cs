/*
 * Alternates between walking and resting. Go picks a destination and starts the search; OnUpdate
 * turns the figure along its way and calls Rest on arrival, and a tap calls Rest early. The field
 * restsUntil holds the state: zero means walking, otherwise it is the time at which OnUpdate calls
 * Go again.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Walks to random places, and sits down when it arrives or is tapped.</summary>
public sealed class MapPageWalker : Component, IPointerClick
{
    [Authored] private bool isCat;

    private WayAgent agent = null!;
    private FigurePlayer player = null!;
    private string shown = "";
    private double restsUntil;

    public void OnPointerClick(PointerEvent e) => Rest(4);

    protected override void OnCreated()
    {
        agent = GetComponent<WayAgent>()!;
        player = GetComponent<SkeletonRenderer>()!.Player;
    }

    protected override void OnStarted() => Go();

    protected override void OnUpdate()
    {
        Transform.Position = Transform.Position with { Z = Transform.Position.Y };
        if (restsUntil > 0)
        {
            if (Host.Time.Seconds > restsUntil)
                Go();
            return;
        }
        // Arrival is a distance below 0.05, as an exact match of floats can't be relied on.
        if (Vector2.Distance(agent.Destination, new(Transform.Position.X, Transform.Position.Y)) < 0.05f)
        {
            Rest(2 + Host.Random.NextSingle() * 3);
            return;
        }
        var way = agent.DesiredVelocity;
        // Without a velocity there is no direction to read, so the last move and facing stay.
        if (way == Vector2.Zero)
            return;
        // A cat moving by (1, 1) compares true with true and gets scale 1; a person moving the
        // same way gets -1.
        var isAway = way.Y > 0;

        // The pictures of cats that run away from the viewer face right, all others left.
        Transform.LocalScale = new(way.X > 0 == (isCat && isAway) ? 1 : -1, 1, 1);
        Show(isCat ? isAway ? "run_ne" : "run_sw" : isAway ? "walk_nw" : "walk_sw");
    }

    private void Go()
    {
        restsUntil = 0;
        agent.CanMove = true;
        agent.Destination = new(Host.Random.NextSingle() * 16 - 8, Host.Random.NextSingle() * 12 - 6);
        agent.SearchPath();
    }

    private void Rest(float seconds)
    {
        agent.CanMove = false;
        restsUntil = Host.Time.Seconds + seconds;
        Show("sit_sw", loops: false);
        player.Queue("sitidle_sw", loops: true);
    }

    private void Show(string move, bool loops = true)
    {
        // OnUpdate asks for the same loop repeatedly, which mustn't restart it. Sitting down isn't
        // looped, so a new tap plays it again.
        if (shown == move && loops)
            return;
        shown = move;
        player.Play(move, loops, 0.15f);
    }
}

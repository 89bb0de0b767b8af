using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>A map to move over, on which small people and cats walk about. Those that are tapped take a rest.</summary>
[Gallery("Map", "Foundation")]
public sealed class MapPage() : TemplatePage("Gallery/Map");

public sealed class MapPageView : Component
{
    [Authored] private List<Skeleton> people = [];
    [Authored] private List<Skeleton> cats = [];
    [Authored] private SceneObject world = null!;
    [Authored] private SceneObject person = null!;
    [Authored] private SceneObject cat = null!;

    private SceneObject? shown;
    private CampusCameraController map = null!;

    protected override void OnCreated()
    {
        Transform.Parent!.Parent!.Find("Backdrop")!.SceneObject.SetActive(false);
        shown = ObjectCopier.Copy(world, null);
        map = shown.GetComponent<CampusCameraController>()!;
        for (var i = 0; i < people.Count * 2; i++)
            Add(person, people[i % people.Count]);
        foreach (var coat in cats)
            Add(cat, coat);
    }

    protected override void OnUpdate() => map.HandleTouchInput();

    protected override void OnDestroyed() => shown?.Destroy();

    private void Add(SceneObject template, Skeleton figure)
    {
        var walker = ObjectCopier.Copy(template, shown!.Transform);
        walker.GetComponent<SkeletonRenderer>()!.Player.Skeleton = figure;
        walker.Transform.Position = new(Host.Random.NextSingle() * 12 - 6, Host.Random.NextSingle() * 8 - 4, 0);
    }
}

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
        if (Vector2.Distance(agent.Destination, new(Transform.Position.X, Transform.Position.Y)) < 0.05f)
        {
            Rest(2 + Host.Random.NextSingle() * 3);
            return;
        }
        var way = agent.DesiredVelocity;
        if (way == Vector2.Zero)
            return;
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
        if (shown == move && loops)
            return;
        shown = move;
        player.Play(move, loops, 0.15f);
    }
}

/// <summary>Draws the cells of a grid, and the walls that block them.</summary>
public sealed class MapPageGround : WorldRenderer
{
    [Authored] private IsometricGrid grid = null!;
    [Authored] private int cells = 16;
    [Authored] private List<WayObstacle> walls = [];

    private readonly Mesh mesh = new();

    protected override Rect Bounds => new(-cells * grid.CellSize.X / 2, -cells * grid.CellSize.Y / 2, cells * grid.CellSize.X, cells * grid.CellSize.Y);

    protected override void OnStarted()
    {
        var theme = Host.Part<Theme>();
        for (var i = 0; i < cells * cells; i++)
        {
            if ((i / cells + i % cells) % 2 == 0)
                Add(new(i % cells - cells / 2, i / cells - cells / 2, 1, 1), theme.ColorOf("night800"));
        }
        foreach (var wall in walls)
            Add(wall.CellsOn(grid), theme.ColorOf("night600"));
    }

    protected override void Draw(Painter painter) => painter.DrawMesh(mesh);

    private void Add(Rect area, Color color)
    {
        var first = mesh.AddVertex(grid.CellToLocal(area.Min), default, color);
        mesh.AddVertex(grid.CellToLocal(new(area.XMax, area.Y)), default, color);
        mesh.AddVertex(grid.CellToLocal(area.Max), default, color);
        mesh.AddVertex(grid.CellToLocal(new(area.X, area.YMax)), default, color);
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

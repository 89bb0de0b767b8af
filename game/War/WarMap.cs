using System.Numerics;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The land over which houses fight, with a camera of its own below the screen: castles on their places, and whoever marches on the ways between.</summary>
public sealed class WarMap : Component
{
    [Authored] private int index;
    [Authored] private CampusCameraController cameraController = null!;
    [Authored] private SceneObject castleTemplate = null!;
    [Authored] private SceneObject mayDeclareTrail = null!;
    [Authored] private SceneObject ourTrail = null!;
    [Authored] private SceneObject theirTrail = null!;

    [Inject] private IAssetCatalogService assets = null!;
    [Inject] private IModelContainerProviderEnumerable<HouseCat> cats = null!;

    private readonly Dictionary<string, WarMapNode> nodes = [];
    private readonly List<SceneObject> trails = [];
    private readonly HashSet<WarMapPlan.Way> ways = [];
    private WarViewModel war = null!;
    private WarMapNode? withCat;
    private bool isRunning;
    private float shownZoom;

    public int Index => index;

    /// <summary>What the middle of the view shows.</summary>
    public Vector2 LooksAt => cameraController.CameraViewBounds.Center;

    public bool IsDragging => cameraController.IsDragging || cameraController.WasDragging;
    public Camera Camera => cameraController.MapCamera;

    public void Show(WarViewModel shown)
    {
        war = shown;
        assets.AddScope(war, SceneObject);
        var castles = war.CachedClient!.Castles!;
        var plan = new WarMapPlan(castles.Values.CountBy(static x => x.Points).ToDictionary());
        ways.UnionWith(plan.Ways);
        foreach (var (id, castle) in plan.Castles)
        {
            var made = war.InstantiatorBuild(castleTemplate).SetParent(Transform).Instantiate()!;
            made.Name = id;
            made.Transform.LocalPosition = new(castle.Place, castle.Place.Y);
            nodes.Add(id, made.GetComponent<WarMapNode>()!);
            nodes[id].Show(this, war, id, castle.Points);
        }
    }

    /// <summary>Not while something lies above it.</summary>
    public void SetRunning(bool runs) => isRunning = runs;

    public Vector2 PlaceOf(string castle) => nodes.TryGetValue(castle, out var node) ? new(node.Transform.Position.X, node.Transform.Position.Y) : default;

    public void LookAt(Vector2 place) => cameraController.LookAt(place);

    public void MoveTo(string castle, float seconds) => cameraController.MoveToAsync(PlaceOf(castle), seconds, "InOutExpo").Forget();

    public void ShowOwners()
    {
        foreach (var (id, node) in nodes)
            node.Follow(war.GetCastleDetails(id));
    }

    public void ShowAttackFxOnCastles(HashSet<string> castles)
    {
        foreach (var castle in castles.Where(x => nodes.ContainsKey(x) && cameraController.CameraViewBounds.Contains(PlaceOf(x))))
            nodes[castle].PlayAttackFx();
    }

    /// <summary>Several on one way walk side by side.</summary>
    public void ShowTrails(IEnumerable<WarMarch> marches)
    {
        foreach (var trail in trails)
            trail.Destroy();
        trails.Clear();
        var all = marches.ToArray();
        foreach (var march in all)
        {
            var template = march.Means switch { WarMarch.Meaning.Ours => ourTrail, WarMarch.Meaning.Theirs => theirTrail, _ => mayDeclareTrail };
            var trail = ObjectCopier.Copy(template, Transform);
            var isShared = all.Count(x => (x.From, x.To) == (march.From, march.To) || (x.From, x.To) == (march.To, march.From)) > 1;
            var to = PlaceOf(march.To);
            trail.GetComponent<WarTrail>()!.Walk(march.From is { } from ? PlaceOf(from) : to + new Vector2(0, 5), to, isShared ? 0.16f : 0, march.From is not null && ways.Contains(new(march.To, march.From)));
            trails.Add(trail);
        }
    }

    public void Click(string castle)
    {
        if (!IsDragging)
            war.OnPlayerClickedCastle(castle);
    }

    public void ClickOrder(string castle)
    {
        if (IsDragging || war.GetCastleDetails(castle) is not { } details)
            return;
        if (details.CanDeclare)
            war.DeclareOnCastleAsync(castle).Forget();
        else
            war.ShowPlayerDeploymentsForCastleAsync(castle).Forget();
    }

    protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += HandleKey;

    protected override void OnDisabled() => Host.Part<EventSystem>().KeyPressed -= HandleKey;

    /// <summary>Arrows move the camera, and the cat shows which castle is meant.</summary>
    private void HandleKey(KeyInput key)
    {
        if (isRunning && key.Key == Key.Enter && withCat is not null)
            war.OnPlayerClickedCastle(withCat.SceneObject.Name);
    }

    protected override void OnUpdate()
    {
        if (!isRunning)
            return;
        cameraController.HandleTouchInput();
        ShowNearestCat();
        if (cameraController.CameraCurrentZoom == shownZoom)
            return;
        shownZoom = cameraController.CameraCurrentZoom;
        var part = (shownZoom - cameraController.CameraZoomMin) / Math.Max(cameraController.CameraZoomMax - cameraController.CameraZoomMin, 0.001f);
        foreach (var node in nodes.Values)
            node.ShowZoom(shownZoom, isNear: part > 0.25f);
    }

    /// <summary>Every castle has a cat. It comes out when somebody looks, and is another one in the next war.</summary>
    private void ShowNearestCat()
    {
        var nearest = nodes.Values.MinBy(x => Vector2.DistanceSquared(PlaceOf(x.SceneObject.Name), LooksAt));
        if (nearest == withCat || nearest is null)
            return;
        withCat?.HideCat();
        withCat = nearest;
        var all = cats.AllModels().ToArray();
        var place = nodes.Keys.ToList().IndexOf(nearest.SceneObject.Name) + (war.Schedule?.StartUTX ?? 0) / Constants.SECONDS_IN_DAY;
        nearest.ShowCatAsync(all[place % all.Length].Name.Replace("Guildcat", "SmallCat", StringComparison.Ordinal), war).Forget();
    }
}

/// <summary>Runs along a way, rests at its end, and runs again.</summary>
public sealed class WarTrail : Component
{
    [Authored] private float seconds = 2.4f;
    [Authored] private float rest = 0.8f;

    private Vector2 from, to;
    private float side, elapsed;
    private bool goesBack;

    /// <param name="backwards">Ways bend as they were laid out, from their beginning.</param>
    public void Walk(Vector2 start, Vector2 end, float aside, bool backwards)
    {
        (from, to, side, elapsed, goesBack) = (start, end, aside, Host.Random.NextSingle() * seconds, backwards);
        Place();
    }

    protected override void OnUpdate()
    {
        elapsed += Host.Time.Delta;
        if (elapsed > seconds + rest)
        {
            elapsed = 0;
            Place();
            foreach (var light in GetComponentsInChildren<TrailRenderer>())
                light.Clear();
        }
        Place();
    }

    private void Place()
    {
        var along = Vector2.Normalize(to - from);
        var part = Math.Min(elapsed / seconds, 1);
        var at = (goesBack ? WarMapPlan.Along(to, from, 1 - part) : WarMapPlan.Along(from, to, part)) + new Vector2(-along.Y, along.X) * side;
        Transform.LocalPosition = new(at, Math.Min(from.Y, to.Y) - 1);
    }
}

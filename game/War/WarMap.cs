using System.Numerics;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The war's map, seen by a camera of its own below the screen: castles, and trails for the attacks between them.</summary>
public sealed class WarMap : Component
{
    private const float SecondsBetweenCats = 0.5f;
    private const float SecondsBetweenSigns = 0.5f;
    private const int StepsAside = 12;

    /// <summary>The outer edge of the view, in world units, in which no cat appears: the player would miss it.</summary>
    private const float EdgeOfView = 0.5f;

    /// <summary>The zoom from which signs show their large form: 0 is the farthest, 1 the nearest.</summary>
    private const float NearFrom = 0.6f;

    private static readonly List<string> everybody = [.. Constants.TeamToShortName.Values.SelectMany(static x => x)];

    [Authored] private int index;

    /// <summary>The picture behind the fights over this map's castles.</summary>
    [Authored] private Sprite castleBattleBackgroundSprite = null!;
    [Authored] private CampusCameraController cameraController = null!;
    [Authored] private SceneObject castleTemplate = null!;
    [Authored] private SceneObject mayDeclareTrail = null!;
    [Authored] private SceneObject ourTrail = null!;
    [Authored] private SceneObject theirTrail = null!;

    [Inject] private IAssetCatalogService assets = null!;
    [Inject] private ChibiService chibis = null!;
    [Inject] private IModelContainerProviderEnumerable<HouseCat> cats = null!;

    private readonly Dictionary<string, WarMapNode> nodes = [];
    private readonly List<((Vector2 Centre, Vector2 Half) Place, Vector2 By)> signs = [];
    private readonly List<SceneObject> trails = [];
    private readonly HashSet<WarMapPlan.Way> ways = [];
    private Dictionary<string, string> catsOf = [];
    private WarViewModel war = null!;
    private AudioUnit? call;
    private bool isRunning;
    private float shownZoom;
    private float sinceSigns;
    private float sinceCat;

    public int Index => index;
    public Sprite CastleBattleBackgroundSprite => castleBattleBackgroundSprite;

    /// <summary>The point of the map in the middle of the view.</summary>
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
        catsOf = WarCats.Assign(castles.Values, (int)(war.Schedule?.StartUTX ?? 1));
        foreach (var (id, castle) in plan.Castles)
        {
            var made = war.InstantiatorBuild(castleTemplate).SetParent(Transform).Instantiate()!;
            made.Name = id;
            made.Transform.LocalPosition = new(castle.Place, castle.Place.Y);
            nodes.Add(id, made.GetComponent<WarMapNode>()!);
            nodes[id].Show(this, war, id, castle.Points);
        }
    }

    /// <summary>Stops camera and cats while another screen covers the map.</summary>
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
            nodes[castle].PlayAttackFxAsync().Forget();
    }

    /// <summary>Draws one trail for each march. Trails on the same way run side by side.</summary>
    public void ShowTrails(IEnumerable<WarMarch> marches)
    {
        foreach (var trail in trails)
            trail.GetComponent<WarTrail>()!.Leave();
        trails.Clear();
        var all = marches.ToArray();
        foreach (var march in all)
        {
            var template = march.Means switch { WarMarch.Meaning.Ours => ourTrail, WarMarch.Meaning.Theirs => theirTrail, _ => mayDeclareTrail };
            var trail = ObjectCopier.Copy(template, Transform);
            var isShared = all.Count(x => (x.From, x.To) == (march.From, march.To) || (x.From, x.To) == (march.To, march.From)) > 1;
            var to = PlaceOf(march.To);
            trail.GetComponent<WarTrail>()!.Walk(march.From is { } from ? PlaceOf(from) : to + new Vector2(0, 5), to, isShared ? 0.16f : 0,
                march.From is not null && ways.Contains(new(march.To, march.From)));
            trails.Add(trail);
        }
    }

    /// <returns>False when the press ended a drag and so opens nothing.</returns>
    public bool Click(WarMapNode castle)
    {
        if (IsDragging)
            return false;
        GreetAsync(castle).Forget();
        if (!castle.HasCat)
            ShowCat(castle);
        war.OnPlayerClickedCastle(castle.SceneObject.Name);
        return true;
    }

    /// <returns>False when the press ended a drag and so opens nothing.</returns>
    public bool ClickOrder(string castle)
    {
        if (IsDragging || war.GetCastleDetails(castle) is not { } details)
            return false;
        if (details.CanDeclare)
            war.DeclareOnCastleAsync(castle).Forget();
        else
            war.OnPlayerClickedCastle(castle);
        return true;
    }

    protected override void OnUpdate()
    {
        if (!isRunning)
            return;
        cameraController.HandleTouchInput();
        ShowNextCat();
        sinceSigns += Host.Time.Delta;
        // Signs change their size with their texts, also while the camera rests.
        if (cameraController.CameraCurrentZoom == shownZoom)
        {
            if (sinceSigns > SecondsBetweenSigns)
                SeparateSigns();
            return;
        }
        sinceSigns = SecondsBetweenSigns;
        shownZoom = cameraController.CameraCurrentZoom;
        var part = (shownZoom - cameraController.CameraZoomMin) / Math.Max(cameraController.CameraZoomMax - cameraController.CameraZoomMin, 0.001f);
        foreach (var node in nodes.Values)
            node.ShowZoom(shownZoom, isNear: part > NearFrom);
    }

    /// <summary>Moves overlapping signs apart, each by half of the overlap, along the shorter axis. Signs stay inside the map.</summary>
    private void SeparateSigns()
    {
        sinceSigns = 0;
        signs.Clear();
        foreach (var node in nodes.Values)
            signs.Add((node.MeasureSign(), default));
        var land = cameraController.CameraBoundsSize / 2;
        for (var step = 0; step < StepsAside; step++)
        {
            for (var i = 0; i < signs.Count; i++)
            {
                for (var j = i + 1; j < signs.Count; j++)
                {
                    var ((one, oneHalf), oneBy) = signs[i];
                    var ((other, otherHalf), otherBy) = signs[j];
                    var apart = other + otherBy - one - oneBy;
                    var cover = oneHalf + otherHalf - Vector2.Abs(apart);
                    if (cover.X <= 0 || cover.Y <= 0)
                        continue;
                    var way = cover.X < cover.Y ? new Vector2(apart.X < 0 ? -cover.X : cover.X, 0) : new(0, apart.Y < 0 ? -cover.Y : cover.Y);
                    signs[i] = (signs[i].Place, oneBy - way / 2);
                    signs[j] = (signs[j].Place, otherBy + way / 2);
                }
            }
            for (var i = 0; i < signs.Count; i++)
            {
                var (place, by) = signs[i];
                var most = Vector2.Max(land - place.Half, Vector2.Zero);
                signs[i] = (place, Vector2.Clamp(place.Centre + by, -most, most) - place.Centre);
            }
        }
        var next = 0;
        foreach (var node in nodes.Values)
            node.SignAside = signs[next++].By;
    }

    /// <summary>Shows the next cat in view, beginning in the middle. Cats stay once they have appeared.</summary>
    private void ShowNextCat()
    {
        sinceCat += Host.Time.Delta;
        if (sinceCat < SecondsBetweenCats)
            return;
        sinceCat = 0;
        var view = cameraController.CameraViewBounds.Grow(-EdgeOfView);
        if (nodes.Values.Where(x => !x.HasCat && view.Contains(PlaceOf(x.SceneObject.Name)))
            .MinBy(x => Vector2.DistanceSquared(PlaceOf(x.SceneObject.Name), LooksAt)) is not { } nearest)
        {
            return;
        }
        ShowCat(nearest);
        // More cats appear than there is time to call, so one call at a time.
        if (call is not { SourcePlaying: true })
            GreetAsync(nearest).Forget();
    }

    private void ShowCat(WarMapNode castle)
    {
        var all = cats.AllModels().ToArray();
        var owner = catsOf.GetValueOrDefault(castle.SceneObject.Name) ?? "";
        castle.ShowCatAsync(all[everybody.IndexOf(owner) is >= 0 and var place ? place % all.Length : 0].Name
            .Replace("Guildcat", "SmallCat", StringComparison.Ordinal), war).Forget();
    }

    /// <summary>Plays the voice of the cat's owner, who calls it.</summary>
    private async Task GreetAsync(WarMapNode castle)
    {
        if (catsOf.TryGetValue(castle.SceneObject.Name, out var owner))
            call = await chibis.PlayRandomVoiceForTimingAsync(owner, ChibiVoiceTiming.CatKingdomEnter, war, stopExistingVoices: true);
    }
}

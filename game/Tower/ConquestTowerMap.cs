using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The path of the stairs, which wind once round the tower for each floor. Each floor begins at the left.</summary>
public sealed class TowerPath : Component
{
    [Authored] private float m_Width = 300;
    [Authored] private float m_FloorHeight = 300;

    public float FloorHeight => m_FloorHeight;

    /// <summary>The position on the stairs, from the foot of the section.</summary>
    /// <param name="floor">The floor, counted from 0. Fractions lie between two floors.</param>
    public Vector2 Position(float floor) => new(-m_Width * MathF.Cos(floor * MathF.Tau), floor * m_FloorHeight);
}

/// <summary>One floor on the map.</summary>
public sealed class StageNodeInfo : ObservableComponent
{
    private int stage;
    private int currentStage;
    private bool isMainStory;

    public int Stage { get => stage; set => Set(ref stage, value); }
    public int CurrentStage { get => currentStage; set => Set(ref currentStage, value); }

    /// <summary>Whether a chapter of the story begins here.</summary>
    public bool IsMainStory { get => isMainStory; set => Set(ref isMainStory, value); }
    public bool IsPreview => CurrentStage < Stage;
    public bool IsCurrent => Stage == CurrentStage;
    public bool IsCompleted => Stage < CurrentStage;

    [Wired]
    public void Press() => GetComponentInParent<ConquestTowerView>()?.GoToAsync(Stage).Forget();

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        OnPropertyChanged(string.Empty);
    }
}

/// <summary>A step between two floors, lit if the player has passed it.</summary>
public sealed class ConquestBreadcrumbInfo : Component
{
    [Authored] private SceneObject offImage = null!;
    [Authored] private SceneObject onImage = null!;

    private int index;

    public void UpdateInfo(int currentIndex, int segment)
    {
        index = segment;
        UpdateInfo(currentIndex);
    }

    public void UpdateInfo(int currentIndex)
    {
        offImage.SetActive(index >= currentIndex);
        onImage.SetActive(index < currentIndex);
    }
}

/// <summary>A section of the tower: its floors, the steps between them, and the player's characters in front of the next door.</summary>
public sealed class ConquestTowerMap : Component
{
    private const int FloorsPerFrame = 4;
    private const float ScrollSeconds = 0.6f;

    private const float ClimbSeconds = 1.8f;

    /// <summary>The parts of the way to the next floor at which the stairs lead behind the tower, and come out again.</summary>
    private const float GoesBehind = 0.06f;
    private const float ComesOut = 0.46f;
    private const float TimeBehind = 0.3f;

    /// <summary>Seconds until the characters arrive, so that the screen is seen first.</summary>
    private const float MarkerDelay = 0.5f;

    [Authored] private TowerPath m_Path = null!;
    [Authored] private StageNodeInfo m_ConquestNode = null!;
    [Authored] private ConquestBreadcrumbInfo m_Breadcrumb = null!;
    [Authored] private RectTransform m_NodesContainer = null!;
    [Authored] private RectTransform m_Content = null!;
    [Authored] private RectTransform m_Marker = null!;

    /// <summary>Both are parts of the marker.</summary>
    [Authored] private RectTransform m_Door = null!;
    [Authored] private SkeletonAnimation m_Climber = null!;

    /// <summary>Steps from one floor to the next, including both floors.</summary>
    [Authored] private int breadcrumbsAmount = 5;

    [Inject] private InjectableInstantiator instantiator = null!;

    private readonly List<StageNodeInfo> stages = [];
    private readonly List<ConquestBreadcrumbInfo> breadcrumbs = [];
    private int builds;
    private int climbed;

    /// <summary>Where the climber waits beside the door.</summary>
    private Vector2 waitingPlace;

    public ConquestTowerMapData? MapData { get; private set; }
    public IReadOnlyList<StageNodeInfo> Stages => stages;

    /// <summary>Builds the map for a new section; for the same section only updates it.</summary>
    public void Show(ConquestTowerMapData data, IReadOnlySet<int> storyFloors)
    {
        var isBuilt = MapData?.Config == data.Config && stages.Count > 0;
        MapData = data;
        if (!isBuilt)
        {
            BuildAsync(data, storyFloors, ++builds).Forget();
            return;
        }
        UpdateNodes(data, storyFloors);
        if (IndexOf(data) == climbed + 1)
            Climb(IndexOf(data));
        else
            ShowMarker(IndexOf(data), ScrollSeconds);
    }

    /// <summary>Lets the characters disappear through the door.</summary>
    public void HideMarker()
    {
        StandStill();
        m_Marker.SceneObject.SetActive(false);
    }

    /// <summary>Brings the characters back when the player doesn't start the fight.</summary>
    public void BringMarkerBack()
    {
        if (!m_Marker.SceneObject.ActiveSelf && MapData is { } data)
            ShowMarker(IndexOf(data), ScrollSeconds);
    }

    protected override void OnCreated() => waitingPlace = m_Climber.SceneObject.Rect.AnchoredPosition;

    private async Task BuildAsync(ConquestTowerMapData data, IReadOnlySet<int> storyFloors, int build)
    {
        foreach (var old in stages.Select(static x => x.SceneObject).Concat(breadcrumbs.Select(static x => x.SceneObject)))
            old.Destroy();
        stages.Clear();
        breadcrumbs.Clear();
        var (count, current) = ((int)data.MaxFloor + 1, IndexOf(data));
        m_Content.SizeDelta = m_Content.SizeDelta with { Y = count * m_Path.FloorHeight };
        ShowMarker(current, seconds: 0);
        for (var i = 0; i < count; i++)
        {
            if (data.FirstTime && i % FloorsPerFrame == 0)
                await Wait.Frames(1);
            if (build != builds || IsDestroyed)
                return;
            for (var step = 1; i > 0 && step < breadcrumbsAmount - 1; step++)
                breadcrumbs.Add(Place(m_Breadcrumb, i - 1 + (float)step / (breadcrumbsAmount - 1)));
            stages.Add(Place(m_ConquestNode, i));
            UpdateNodes(data, storyFloors, i);
            m_Marker.SetAsLastSibling();
        }
    }

    private void UpdateNodes(ConquestTowerMapData data, IReadOnlySet<int> storyFloors, int from = 0)
    {
        var current = IndexOf(data);
        for (var i = from; i < stages.Count; i++)
        {
            stages[i].Stage = (int)data.Config.StartFloor + i;
            stages[i].CurrentStage = (int)data.CurrentFloor;
            stages[i].IsMainStory = storyFloors.Contains(stages[i].Stage - 1);
        }
        var stairs = breadcrumbsAmount - 2;
        for (var i = Math.Max(0, from - 1) * stairs; i < breadcrumbs.Count; i++)
            breadcrumbs[i].UpdateInfo(current, i / stairs);
    }

    private T Place<T>(T template, float floor) where T : Component
    {
        var placed = instantiator.Builder(template.SceneObject).SetParent(m_NodesContainer, false).Instantiate()!;
        ((RectTransform)placed.Transform).AnchoredPosition = m_Path.Position(floor);
        placed.SetActive(true);
        return placed.GetComponent<T>()!;
    }

    /// <summary>Scrolls the floor to the middle, where the characters appear.</summary>
    private void ShowMarker(int index, float seconds)
    {
        StandStill();
        MoveMarker(index, seconds);
        Tween.CancelAll(m_Door.SceneObject);
        m_Door.LocalScale = Vector3.One;
        m_Marker.LocalScale = Vector3.Zero;
        Tween.Scale(m_Marker, Vector3.One, 0.5f).Ease("OutElastic").After(MarkerDelay);
    }

    /// <summary>
    /// The climber walks up the stairs from the floor below, first behind the tower and then along its front. The next door opens on arrival.
    /// </summary>
    private void Climb(int index)
    {
        StandStill();
        MoveMarker(index, ClimbSeconds);
        m_Marker.LocalScale = Vector3.One;
        m_Door.LocalScale = Vector3.Zero;
        Tween.Scale(m_Door, Vector3.One, 0.5f).Ease("OutElastic").After(ClimbSeconds);
        Show("Walk", isLeaving: true);
        Tween.Value(m_Climber.SceneObject, 0, 1, ClimbSeconds, time =>
        {
            // Nobody sees the half of the way that lies behind the tower.
            var part = time < TimeBehind ? time / TimeBehind / 2 : 1 - (1 - time) / (1 - TimeBehind) / 2;
            var beside = waitingPlace * new Vector2((2 * part - 1) * (2 * part - 1), 1);
            m_Climber.SceneObject.Rect.AnchoredPosition = m_Path.Position(index - 1 + part) - m_Path.Position(index) + beside;
            m_Climber.Color = m_Climber.Color with { A = Math.Clamp(part < ComesOut ? 1 - part / GoesBehind : (part - ComesOut) / GoesBehind, 0, 1) };
        }).Then(StandStill);
    }

    private void MoveMarker(int index, float seconds)
    {
        climbed = index;
        var place = m_Path.Position(index);
        m_Marker.AnchoredPosition = place;
        m_Marker.SceneObject.SetActive(true);
        var seen = ((RectTransform)m_Content.Parent!).Rect.Height;
        var to = m_Content.AnchoredPosition with { Y = -Math.Clamp(place.Y - seen / 2, 0, Math.Max(0, m_Content.SizeDelta.Y - seen)) };
        if (seconds > 0)
            Tween.MoveAnchored(m_Content, to, seconds).Ease("InOutSine");
        else
            m_Content.AnchoredPosition = to;
    }

    /// <summary>Whoever is on the way has arrived.</summary>
    private void StandStill()
    {
        Tween.CancelAll(m_Marker.SceneObject);
        Tween.CancelAll(m_Climber.SceneObject);
        m_Climber.SceneObject.Rect.AnchoredPosition = waitingPlace;
        m_Climber.Color = m_Climber.Color with { A = 1 };
        Show("Idle", isLeaving: false);
    }

    /// <param name="isLeaving">Turns away from the door.</param>
    private void Show(string move, bool isLeaving)
    {
        m_Climber.Transform.LocalScale = new(isLeaving ? 1 : -1, 1, 1);
        // A figure that still loads begins by itself.
        if (m_Climber.Skeleton is not null)
            m_Climber.Play(move, loops: true);
    }

    private static int IndexOf(ConquestTowerMapData data) => (int)Math.Clamp(data.CurrentFloor - data.Config.StartFloor, 0, data.MaxFloor);
}

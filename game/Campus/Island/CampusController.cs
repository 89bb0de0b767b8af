using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The island on which the school stands, with its buildings, characters and camera. After each change of the school's data it shows what is built and
/// who sits where.
/// </summary>
public sealed partial class CampusController : Component
{
    private const int MostWhoSpeak = 3;
    private const double LineTime = 3.5;

    [Authored] private Camera campusCamera = null!;
    [Authored] private CampusCameraController cameraController = null!;
    [Authored] private WayFinder pathfinder = null!;
    [Authored] private IsometricGrid navigationGrid = null!;
    [Authored] private CampusCoinController coinController = null!;
    [Authored] private CampusFlyingCatController flyingCatController = null!;
    [Authored] private Transform buildingParent = null!;
    [Authored] private SceneObject plot = null!;

    /// <summary>Where characters without a class appear.</summary>
    [Authored] private Transform boyStartPosition = null!;
    [Authored] private SceneObject student = null!;
    [Authored] private List<SceneObject> cats = [];
    [Authored] private List<IsometricTransform> isometricTransforms = [];
    [Authored] private List<IsometricTransform> spawnPointAreas = [];
    [Authored] private List<CampusPosition> campusPositions = [];
    [Authored] private CampusPosition catPostPosition = null!;

    /// <summary>Pictures of the tray with no reports to six.</summary>
    [Authored] private List<Sprite> reportSprites = [];
    [Authored] private SkeletonRenderer? stampCatAnimation;
    [Authored] private CanvasGroup? stampCatBubble;
    [Authored] private AudioClip? touchSoundClip;

    [Inject] private IAudioManager audioManager = null!;
    [Inject] private ChibiService chibiService = null!;

    private readonly List<CampusClassroomController> classrooms = [];
    private readonly List<CampusPlayroomController> playrooms = [];
    private readonly List<CampusBuildingController> objects = [];
    private readonly List<CampusBuildingController> activeBuildings = [];
    private readonly Dictionary<string, CampusBoy> allCampusBoys = [];
    private readonly List<(double At, string Key)> linesSpoken = [];
    private ICampusSchool? school;
    private float bubbleZoom;

    /// <summary>Whether the buildings and characters have been loaded.</summary>
    public bool IsInitialized { get; private set; }

    /// <summary>The player can neither tap buildings nor move the map.</summary>
    public bool BlockControllerInput { get; set; }

    /// <summary>The player can't move the map.</summary>
    public bool BlockMovementInput { get; private set; }

    /// <summary>If set, only the building of this name can be opened.</summary>
    public string TargetBulding { get; set; } = "";

    public Camera CampusCamera => campusCamera;
    public CampusCameraController CameraController => cameraController;
    public CampusCoinController CoinController => coinController;
    public CampusFlyingCatController FlyingCat => flyingCatController;
    public CampusPosition CatPostPosition => catPostPosition;
    public IReadOnlyList<CampusBuildingController> ActiveBuildings => activeBuildings;
    public IReadOnlyList<IsometricTransform> IsometricTransforms => isometricTransforms;
    public IReadOnlyDictionary<string, CampusBoy> Students => allCampusBoys;
    public bool IsCampusActivePopup => school?.IsCurrentPopup == true;

    /// <summary>A random free place; null when all are taken.</summary>
    public CampusPosition? GetOpenPosition(CampusActorType actor) => PickFrom(campusPositions.FindAll(x => x.IsEmpty && (x.AllowedActorType & actor) == actor));

    public CampusPlayroomController? GetOpenPlayroom() => PickFrom(playrooms.FindAll(static x => x.IsBuilt && x.IsEmpty));

    public CampusClassroomController? GetCampusClassroom(string name) => classrooms.Find(x => x.RoomName == name);

    public int BuildingVisualLevel(string name) => school!.BuildingVisualLevel(name);

    public string RevenueForClassroomDisplay(string name) => school!.RevenueForClassroomDisplay(name);

    public float XpForClassroomDisplay(string name) => school!.XpForClassroomDisplay(name);

    public string RevenueForPlayroomDisplay(string name) => school!.RevenueForPlayroomDisplay(name);

    public Sprite ReportSpriteForCount(int count) => reportSprites[count];

    public void DoTimeSimulationUpdate() => school!.DoTimeSimulationUpdate();

    public void OpenVisualNovel(string character, int index) => school!.OpenVisualNovel((character, index));

    public void OnCatTap() => school!.OnCatTapAsync().Forget();

    public void HideShowCoins(bool show) => coinController.HideShowCoins(show);

    public void OpenBuildingView(CampusBuildingData data)
    {
        if (TargetBulding.Length > 0 && TargetBulding != data.Name)
            return;
        PlayAudioClip(touchSoundClip);
        school!.OpenBuildingView(data);
    }

    public void OpenBuildView()
    {
        if (BlockControllerInput || !IsCampusActivePopup || TargetBulding.Length > 0)
            return;
        PlayAudioClip(touchSoundClip);
        school!.OpenBuildView();
    }

    /// <summary>The character's own way of walking; if two others already walk that way, the rarest one.</summary>
    public string WayToWalk(CampusBoy boy)
    {
        var taken = allCampusBoys.Values.Where(x => x != boy && x.CurrentState is CampusBoyWalkState).Select(static x => x.Figure.Player.Way).ToList();
        var own = OwnWay(boy);
        return taken.Count(x => x == own) < 2 ? own : allCampusBoys.Values.Select(OwnWay).Distinct().MinBy(x => taken.Count(y => y == x)) ?? own;

        static string OwnWay(CampusBoy boy) => boy.Figure.Player.Skeleton!.Way;
    }

    /// <summary>What the character says at this moment, if anything. Few speak at once, and no two say the same.</summary>
    public string? GetTextKeyForTiming(string character, ChibiVoiceTiming timing)
    {
        linesSpoken.RemoveAll(x => Host.Time.Seconds - x.At > LineTime);
        if (linesSpoken.Count >= MostWhoSpeak || chibiService.GetTextKeyForTiming(character, timing) is not { } key
            || linesSpoken.Exists(x => AreAlike(x.Key, key)))
        {
            return null;
        }
        linesSpoken.Add((Host.Time.Seconds, key));
        return key;
    }

    /// <summary>Whether two lines are the same apart from the speaker: characters of the same temper share their lines.</summary>
    private static bool AreAlike(string one, string other) => one == other || one.Length > 3 && other.Length > 3 && one[3..] == other[3..];

    /// <summary>Plays a sound, unless another screen covers the campus.</summary>
    public void PlayAudioClip(AudioClip? clip)
    {
        if (clip is not null && IsCampusActivePopup)
            audioManager.PlayAudioUnit(clip, AudioChannelType.SFX, new(), audioManager.GetScope(SceneObject));
    }

    public void PlayLevelUpEffectOnBuilding(string name) => activeBuildings.Find(x => x.RoomName == name)?.PlayLevelUpEffect();

    public void SetCampusCharacterChat(string character, int index, bool isNew) => allCampusBoys.GetValueOrDefault(character)?.SetChat(index, isNew);

    public void SetCampusCharacterBubbleState(string character, BubbleState state) => allCampusBoys.GetValueOrDefault(character)?.SetBubbleState(state);

    public void SetCampusCharacterTextBubble(string character, string? key) => allCampusBoys.GetValueOrDefault(character)?.SetTextBubble(key);

    /// <summary>Takes over the campus' data from any of the server's answers.</summary>
    public void ReceiveCampusData(GameResponse? response)
    {
        if (response is not CampusResponse answer || answer.IsErroredOrMaintenance)
            return;
        flyingCatController.ReceiveCampusData(answer);
        if (answer.Campus?.Campus is not { CharacterConversations: { } talks } campus)
            return;
        foreach (var (name, boy) in allCampusBoys)
        {
            if (!talks.ContainsKey(name))
                boy.RemoveChatIfNeeded();
        }
        foreach (var (name, index) in talks)
            SetCampusCharacterChat(name, index,
                campus.CharacterConvoClaimed?.GetValueOrDefault(name) is not { } claimed || index >= 0 && index < claimed.Length && !claimed[index]);
    }

    protected override void OnCreated()
    {
        pathfinder.Enabled = true;
        SceneObject.SetLayerDescending(Layers.Map);
        campusCamera.CullingMask = Layers.MaskOf(Layers.Map);
        foreach (var thing in isometricTransforms)
            thing.NavigationGrid ??= navigationGrid;
    }

    protected override void OnStarted()
    {
        if (stampCatAnimation is null || stampCatBubble is null)
            return;
        stampCatAnimation.Player.Current.Ended += () => Tween.Alpha(stampCatBubble, 1, 0.5f).Then(() => Tween.Alpha(stampCatBubble, 0, 0.5f).After(1.5f));
    }

    protected override void OnUpdate()
    {
        if (IsCampusActivePopup && !BlockControllerInput && !BlockMovementInput)
            cameraController.HandleTouchInput();
    }

    protected override void OnLateUpdate()
    {
        UpdateFreeView();
        if (bubbleZoom != campusCamera.OrthographicSize)
        {
            bubbleZoom = campusCamera.OrthographicSize;
            foreach (var boy in allCampusBoys.Values)
                boy.SetBubbleScale(BubbleScale);
            foreach (var building in activeBuildings)
                building.SetLabelScale(BubbleScale);
        }
        ArrangeBubbles();
    }

    protected override void OnDestroyed() => school?.UnregisterIncidentalListener(ReceiveCampusData);

    /// <summary>Size of texts on the island in world units. From afar they are a little smaller, since there are more of them.</summary>
    private float BubbleScale =>
        campusCamera.OrthographicSize * 2 / campusCamera.PixelSize.Y * Math.Clamp(0.3f + 0.65f * cameraController.CameraCurrentZoom, 0.6f, 1);

    private T? PickFrom<T>(List<T> all) where T : class => all.Count > 0 ? all[Host.Random.Next(all.Count)] : null;
}

using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where a battle is seen: two rows of fighters before a backdrop, the camera that films them, and what their abilities look like.</summary>
public sealed partial class BattleStage : Component
{
    private const float SecondsToMakeRoom = 0.4f;

    /// <summary>In a wide window the rows widen by this part at most, so that a team still looks like one.</summary>
    private const float MostElbowRoom = 0.45f;

    [Authored] private List<BattleCharacterSlot> rightSlots = [];
    [Authored] private List<BattleCharacterSlot> leftSlots = [];
    [Authored] private Camera skeletonCamera = null!;
    [Authored] private BattleCameraController battleCameraController = null!;
    [Authored] private BattleCameraShakeSettings defaultCameraShakeSettings = new();
    [Authored] private Transform backgroundParent = null!;

    /// <summary>Where the pictures of great abilities slide past.</summary>
    [Authored] private RectTransform? cutIn;

    private readonly Dictionary<int, BattleMonsterInstance> monsters = [];
    private readonly HashSet<List<BattleCharacterSlot>> rowsOfThree = [];
    private SceneObject? backdrop;

    /// <summary>Where the places of both rows are for a full team.</summary>
    private Vector2[] rightHomes = [];
    private Vector2[] leftHomes = [];
    private float elbowRoom = 1;

    /// <summary>Those of team one, by their place in it.</summary>
    public IReadOnlyList<BattleCharacterSlot> RightSlots => rightSlots;

    /// <summary>Those of team two.</summary>
    public IReadOnlyList<BattleCharacterSlot> LeftSlots => leftSlots;

    public Camera SkeletonCamera => skeletonCamera;
    public BattleCameraController Camera => battleCameraController;
    public IBattleBackground? Background { get; private set; }
    public BattleTeam? Team1 { get; private set; }
    public BattleTeam? Team2 { get; private set; }

    /// <summary>All fighters that an update has shown, by id.</summary>
    public IReadOnlyDictionary<int, BattleMonsterInstance> Monsters => monsters;

    /// <summary>1, 2 or 4 for what starts from now on.</summary>
    public float BattleSpeed { get; set; } = 1;

    /// <summary>Copies for display. The battle screen updates the slots itself.</summary>
    public void SetTeams(BattleTeam team1, BattleTeam team2)
    {
        if (Team1 is null)
        {
            Arrange(rightSlots, rightHomes, team1);
            Arrange(leftSlots, leftHomes, team2);
        }
        else
        {
            MakeRoom(rightSlots, rightHomes, team1);
            MakeRoom(leftSlots, leftHomes, team2);
        }
        (Team1, Team2) = (team1, team2);
        foreach (var monster in team1.AllMonsters())
            monsters[monster.Id] = monster;
        foreach (var monster in team2.AllMonsters())
            monsters[monster.Id] = monster;
    }

    /// <summary>Ends all effects that are still running.</summary>
    public void EndEffects()
    {
        StopAllRoutines();
        backgroundTintRoutine = null;
        positionalEffect++;
        Background?.Tint.SceneObject.SetActive(false);
    }

    /// <summary>Before another run.</summary>
    public void ForgetTeams()
    {
        EndEffects();
        monsters.Clear();
        rowsOfThree.Clear();
        (Team1, Team2) = (null, null);
    }

    /// <summary>None when no slot shows the fighter.</summary>
    public BattleCharacterSlot? SlotForMonster(BattleMonsterInstance? monster) =>
        monster is null ? null : rightSlots.Find(x => x.SlotIsMonster(monster)) ?? leftSlots.Find(x => x.SlotIsMonster(monster));

    public BattleCharacterSlot? SlotForMonster(int id) => SlotForMonster(monsters.GetValueOrDefault(id));

    public BattleTeam? TeamForMonster(int id) => IsInTeam1(id) ? Team1 : Team2;

    /// <summary>Puts a copy of the template behind the fighters.</summary>
    public void ShowBackground(SceneObject? template, IAssetScope assetScope)
    {
        if (backdrop != null)
            backdrop.Destroy();
        Background = null;
        if (template is null)
            return;
        backdrop = assetScope.InstantiatorBuild(template).SetParent(backgroundParent).Instantiate()!;
        if (backdrop.GetComponent<ParallaxBackground>() is { } layered)
        {
            layered.Initialize(skeletonCamera);
            Background = layered;
        }
        else
        {
            Background = backdrop.GetComponent<BattleBackground>();
        }
    }

    /// <summary>The camera's work during an attack. At the highest speed it rests.</summary>
    public void Film(AnimationConfig config, BattleCharacterSlot user, IReadOnlyCollection<BattleCharacterSlot> targets)
    {
        if (BattleSpeed >= 4)
            return;
        var seen = config.CameraTarget switch
        {
            AnimationConfigCameraTarget.User => [user],
            AnimationConfigCameraTarget.Target => targets,
            _ => [],
        };
        if (seen.Count > 0 && Background is not null)
        {
            var middle = new Vector2(seen.Average(static x => x.CenterMonsterTransform.Position.X),
                seen.Average(static x => x.CenterMonsterTransform.Position.Y));
            battleCameraController.DoPan(config, middle, Background, BattleSpeed);
        }
        if (config.AmountToZoom != 1)
            battleCameraController.DoZoom(config, BattleSpeed);
    }

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += FitWindow;
        FitWindow();
    }

    protected override void OnDisabled() => Host.Part<GameScreen>().Resized -= FitWindow;

    /// <summary>In a wide window one sees more of the place, and pictures slide past from edge to edge.</summary>
    private void FitWindow()
    {
        var beside = Host.Part<GameScreen>().Filled / GameScreen.Width;
        if (cutIn != null)
            cutIn.SizeDelta = cutIn.SizeDelta with { X = GameScreen.Width * (1 + 2 * beside) * GameScreen.MaxHeight / Host.Part<GameScreen>().Size.Y };
        var former = elbowRoom;
        elbowRoom = 1 + Math.Min(beside, MostElbowRoom);
        foreach (var slot in rightSlots.Concat(leftSlots))
        {
            slot.StepBack();
            slot.SceneObject.Rect.AnchoredPosition *= new Vector2(elbowRoom / former, 1);
        }
    }

    protected override void OnCreated()
    {
        (rightHomes, leftHomes) = ([.. rightSlots.Select(static x => x.SceneObject.Rect.AnchoredPosition)],
            [.. leftSlots.Select(static x => x.SceneObject.Rect.AnchoredPosition)]);
        foreach (var slot in rightSlots.Concat(leftSlots))
            slot.CutInTransform ??= cutIn;
    }

    /// <summary>One or two fighters stand in the middle, and the next ones beside them. Three stand between the places of four.</summary>
    private void Arrange(List<BattleCharacterSlot> slots, Vector2[] homes, BattleTeam team)
    {
        var count = team.AllMonsters().Count;
        ReadOnlySpan<int> order = count <= 2 ? [1, 2, 0, 3] : [0, 1, 2, 3];
        var isOfThree = count == 3 && team.ActiveMonsters[^1] is null;
        if (isOfThree)
            rowsOfThree.Add(slots);
        for (var i = 0; i < slots.Count && slots.Count == order.Length; i++)
            slots[i].SceneObject.Rect.AnchoredPosition = Widen(isOfThree && i < 3 ? (homes[i] + homes[i + 1]) / 2 : homes[order[i]]);
    }

    /// <summary>A fourth one joins three.</summary>
    private void MakeRoom(List<BattleCharacterSlot> slots, Vector2[] homes, BattleTeam team)
    {
        if (team.ActiveMonsters[^1] is null || !rowsOfThree.Remove(slots))
            return;
        for (var i = 0; i < slots.Count; i++)
            Tween.MoveAnchored(slots[i].SceneObject.Rect, Widen(homes[i]), SecondsToMakeRoom);
    }

    private Vector2 Widen(Vector2 home) => home * new Vector2(elbowRoom, 1);

    private bool IsInTeam1(int id) => Team1?.AllMonsters().Exists(x => x.Id == id) == true;
}

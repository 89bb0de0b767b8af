/*
 * Shows one campus building with its furniture, its animations and the level sign above its roof,
 * and opens its screen on a tap. Initialize decides whether the building is visible, hands the
 * grid to everything that is sorted, and starts the endless animation loop. After that, OnUpdate
 * checks in each frame whether the sign has free space, fades it in or out through ShowLevel, and
 * refreshes Level, whose setter switches the added parts.
 */
using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class CampusBuildingAnimation
{
    [Authored] public string animation = "";
    [Authored] public bool loop;
    [Authored] public float loopDuration;
}

/// <summary>A part that is added to a building at a certain level.</summary>
public sealed class CampusBuildingGrowth
{
    [Authored] public int level;
    [Authored] public SceneObject part = null!;
}

/// <summary>Something built on the campus. A tap opens its screen.</summary>
public class CampusBuildingController : ObservableComponent, IPointerClick, ISubmit
{
    private const float LabelRise = 0.5f;
    private const float LabelMargin = 0.1f;

    [Authored] private protected string roomName = "";

    /// <summary>Furniture that figures are sorted against, the furthest first.</summary>
    [Authored] private List<IsometricTransform> furnitureIsometricTransforms = [];

    [Authored] private List<CampusBuildingAnimation> buildingAnimations = [];
    [Authored] private SkeletonRenderer? animation;
    [Authored] private RectTransform? levelViewTransform;
    [Authored] private ParticleSystem? levelUpParticle;
    [Authored] private ParticleSystem? buildParticle;
    [Authored] private List<CampusBuildingGrowth> growths = [];

    /// <summary>
    /// Shared buffer that each call of AreaOf overwrites, so checking the sign in every frame needs
    /// no new array.
    /// </summary>
    private readonly Vector3[] labelCorners = new Vector3[4];
    private IsometricTransform? isometricTransform;
    private CampusBuildingData? buildingData;
    private CanvasGroup? levelGroup;
    private float labelStart;
    private bool isLevelShown;
    private int level;

    public string RoomName => roomName;
    public bool IsBuilt => buildingData is not null;
    public IReadOnlyList<IsometricTransform> Furniture => furnitureIsometricTransforms;
    public ParticleSystem? BuildParticle => buildParticle;

    public int Level
    {
        get => level;
        private set
        {
            // Parts are switched only when the level really changes. A part for level 5 is hidden
            // at 4 and shown from 5 on, and a falling level hides it again.
            if (!SetProperty(ref level, value))
                return;
            foreach (var growth in growths)
                growth.part.SetActive(value >= growth.level);
        }
    }

    /// <summary>
    /// Ask this before SortingOrder or RelativePosition, which both need the transform that
    /// OnCreated looks up.
    /// </summary>
    public bool ShouldSortActors => isometricTransform != null;
    public int SortingOrder => isometricTransform!.SortingOrder;

    protected CampusController Controller { get; private set; } = null!;

    public int RelativePosition(Vector2 world) => isometricTransform!.RelativePosition(world);

    /// <summary>Shows the building at its level. Without data, or at level 0, it stays hidden.</summary>
    public virtual void Initialize(CampusController campus, CampusBuildingData? data, IsometricGrid grid)
    {
        (Controller, buildingData) = (campus, data);
        SceneObject.SetActive(data is { Level: > 0 });
        if (!SceneObject.ActiveSelf)
            return;
        isometricTransform?.NavigationGrid = grid;
        foreach (var furniture in furnitureIsometricTransforms)
            furniture.NavigationGrid = grid;
        Level = campus.BuildingVisualLevel(roomName);
        if (buildingAnimations.Count > 0 && animation != null)
            AnimateAsync().Forget();
    }

    /// <summary>Keeps the sign above the roof readable at every zoom.</summary>
    public void SetLabelScale(float scale) => levelViewTransform?.Parent!.LocalScale = new(scale);

    /// <summary>Adds the areas of the texts that are shown above the roof.</summary>
    public virtual void AddWritten(List<Rect> written)
    {
        if (isLevelShown)
            written.Add(AreaOf(levelViewTransform!));
    }

    public void PlayLevelUpEffect()
    {
        // Clears what is left of an earlier burst, so that two level-ups in quick succession each
        // start from the beginning.
        levelUpParticle?.Stop(clear: true);
        levelUpParticle?.Play();
    }

    /// <summary>
    /// Needs the data from Initialize, which hides a building that has none.
    /// </summary>
    public void DoOpenBuildingView() => Controller.OpenBuildingView(buildingData!);

    public void OnPointerClick(PointerEvent e) => OnSubmit();

    public void OnSubmit()
    {
        if (!Controller.BlockControllerInput && Controller.IsCampusActivePopup)
            DoOpenBuildingView();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        isometricTransform = GetComponent<IsometricTransform>();
        levelGroup = levelViewTransform?.SceneObject.GetComponent<CanvasGroup>();
        labelStart = levelViewTransform?.LocalPosition.Y ?? 0;
        levelGroup?.Alpha = 0;
    }

    protected override void OnUpdate()
    {
        if (!IsBuilt || levelViewTransform is null)
            return;
        // The margin depends on whether the sign is shown, so showing and hiding have different
        // limits. The area moves along while the sign rises or sinks.
        var isInside = Controller.IsFree(AreaOf(levelViewTransform), isLevelShown ? LabelMargin : 0);
        if (isInside != isLevelShown)
            ShowLevel(isInside);
        // A new level, and the parts that come with it, appear only while the sign has free space;
        // until then the old level stays.
        if (isInside)
            Level = Controller.BuildingVisualLevel(roomName);
    }

    private protected Rect AreaOf(RectTransform written)
    {
        // Corners 0 and 2 lie diagonally opposite each other, at the lower left and the upper
        // right, so these two are enough for the rectangle.
        written.GetWorldCorners(labelCorners);
        return Rect.FromMinMax(new(labelCorners[0].X, labelCorners[0].Y), new(labelCorners[2].X, labelCorners[2].Y));
    }

    private void ShowLevel(bool shown)
    {
        isLevelShown = shown;
        Tween.CancelAll(levelViewTransform!.SceneObject);
        // The time matches the alpha still to be covered, so a fade that turns back halfway keeps
        // its pace: at alpha 0.3, showing takes 0.7 seconds and hiding 0.3.
        var seconds = shown ? 1 - levelGroup!.Alpha : levelGroup!.Alpha;
        Tween.MoveLocalY(levelViewTransform, shown ? labelStart + LabelRise : labelStart, seconds).Ease("OutCubic");
        Tween.Alpha(levelGroup, shown ? 1 : 0, seconds).Ease("OutCubic");
    }

    private async Task AnimateAsync()
    {
        for (var i = 0; ; i = (i + 1) % buildingAnimations.Count)
        {
            var next = buildingAnimations[i];
            var play = animation!.Player.Play(next.animation, next.loop);
            // An animation of length 0 takes the second branch, which avoids a remainder by zero
            // and waits 0.1 seconds, so the endless loop still pauses in each round. The token
            // ends the loop when the building is destroyed.
            await Wait.Seconds(next.loop && play.Length > 0 ? next.loopDuration + next.loopDuration % play.Length : Math.Max(play.Length, 0.1f), DestroyToken);
        }
    }
}

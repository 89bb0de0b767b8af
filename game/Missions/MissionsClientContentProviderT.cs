using System.Numerics;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A list of missions with a button that claims all. The progress bars fill when they come into view.</summary>
public abstract class MissionsClientContentProviderT<T> : ListContentProviderAsync<T> where T : class
{
    private const float ProgressDuration = 0.3f;
    private const float HalfLife = 0.5f;
    private const float FoldSeconds = 0.2f;

    [Authored] private Button? m_ClaimAllButton;

    /// <summary>The row of missions that can be claimed, which come first.</summary>
    [Authored] private RectTransform? m_ReadyTemplate;

    /// <summary>How far the bar of each mission has been filled. Kept when the list changes.</summary>
    private readonly Dictionary<string, FloatAnim> progression = [];

    /// <summary>Rows that have folded up while their reward is claimed.</summary>
    private readonly List<RectTransform> folded = [];

    public MissionService MissionService { get; private set; } = null!;
    public IPopupFactory PopupFactory { get; private set; } = null!;
    public IModelMultiContainerProvider Models { get; private set; } = null!;

    protected virtual bool CanClaimAll => false;
    protected virtual bool CanDisplayProgress => true;

    [Inject]
    public void Constructor(MissionService missions, IPopupFactory popups, IModelMultiContainerProvider models) =>
        (MissionService, PopupFactory, Models) = (missions, popups, models);

    [Wired]
    public virtual void ClaimAll() { }

    public virtual Task<PackagePayout?> GetRewardAsync(int index) => Task.FromResult<PackagePayout?>(null);

    /// <summary>The mission's key for its progress bar; null for rows without one.</summary>
    public abstract string? GetKey(int index);
    public sealed override object? KeyAt(int row) => GetKey(row) ?? base.KeyAt(row);
    public abstract bool IsClaimed(int index);
    public virtual bool IsClaimable(int index) => false;
    public virtual float GetProgressNormalized(int index) => 0;

    public FloatAnim GetProgressAnim(string key)
    {
        if (!progression.TryGetValue(key, out var anim))
            progression[key] = anim = default;
        return anim;
    }

    /// <summary>Lets the bars continue from where they are. Those of claimed missions are full at once.</summary>
    public void ResetAllProgressFillAnimationUnlessClaimed()
    {
        if (!CanDisplayProgress)
            return;
        for (var i = 0; i < Count; i++)
        {
            if (GetKey(i) is { } key)
                progression[key] = progression.TryGetValue(key, out var old)
                    ? new(GetProgressNormalized(i), old.value, old.interpolation)
                    : new(GetProgressNormalized(i), 0, IsClaimed(i) ? 1 : 0);
        }
    }

    public void ResetProgressFillAnimation(int index)
    {
        if (CanDisplayProgress && ItemAt(index) is not null && GetKey(index) is { } key && progression.TryGetValue(key, out var old))
            progression[key] = new(old.value, 0, IsClaimed(index) ? 1 : 0);
    }

    /// <summary>Loads the list again after an error, and closes a screen that shows nothing else.</summary>
    public void ErrorOccured_ForceCacheInvalidationAndClose()
    {
        MissionService.ForceMissionsCacheInvalidation();
        if (Transform.TryGetInSelfOrAncestor<MissionView>(out _))
            PopupFactory.CloseThisPopupAsync(SceneObject).Forget();
    }

    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement is null && m_ReadyTemplate != null && IsClaimable(index) ? m_ReadyTemplate : base.GetItemTemplate(index, existingElement);

    protected T? ItemAt(int index) => List is { } list && index >= 0 && index < list.Count ? list[index] : null;

    /// <summary>Waits for a claim. The player has seen any error already.</summary>
    protected async Task GuardAsync(Task claim)
    {
        try
        {
            await claim;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Logger?.LogException(e);
            ErrorOccured_ForceCacheInvalidationAndClose();
        }
    }

    protected Task ClaimOneAsync(int index, Func<Task<bool>> claim) => FoldAndClaimAsync(x => x == index, async () =>
    {
        if (await claim())
            ResetProgressFillAnimation(index);
    });

    /// <summary>Folds up the claimed rows and then shows their reward. A second press meanwhile does nothing.</summary>
    protected async Task FoldAndClaimAsync(Func<int, bool> isCollected, Func<Task> claim)
    {
        if (folded.Count > 0)
            return;
        if (ContentLayout is { ViewIndexRange: var (first, end) } layout && first >= 0)
        {
            for (var i = first; i < end; i++)
            {
                if (isCollected(i) && layout.ElementAt(i) is { } row && row.GetComponent<IMissionClientElement>() is { IsClaimable: true })
                    folded.Add(row);
            }
        }
        try
        {
            foreach (var row in folded)
                _ = Tween.Scale(row, new Vector3(1, 0, 1), FoldSeconds).Ease("InCubic");
            if (folded.Count > 0)
                await Wait.Seconds(FoldSeconds);
            await claim();
        }
        finally
        {
            Unfold();
        }
    }

    private void Unfold()
    {
        foreach (var row in folded)
        {
            if (row == null)
                continue;
            Tween.CancelAll(row.SceneObject);
            row.LocalScale = Vector3.One;
        }
        folded.Clear();
    }

    protected virtual void UpdateClaimAllButton()
    {
        if (m_ClaimAllButton != null)
            m_ClaimAllButton.Interactable = CanClaimAll;
    }

    protected override void OnListChanged()
    {
        ResetAllProgressFillAnimationUnlessClaimed();
        base.OnListChanged();
        UpdateClaimAllButton();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (progression.Count == 0 || ContentLayout is not { ViewIndexRange: var (first, end) } layout || first < 0)
            return;
        // The last line of a grid may have free places.
        for (var i = first; i < Math.Min(end, Count); i++)
        {
            if (GetKey(i) is not { } key || !progression.TryGetValue(key, out var anim)
                || layout.ElementAt(i)?.GetComponent<MissionClientElementProgress>() is not { } bar)
            {
                continue;
            }
            bar.UpdateProgressTrackFillAmount(anim.Evaluate());
            Maths.Damping.SmoothSpring(ref anim.interpolation, ref anim.velocity, 1, HalfLife, Host.Time.Delta / ProgressDuration);
            progression[key] = anim;
        }
    }
}

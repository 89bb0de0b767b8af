using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The missions of one page, whose goals rise, with one bar along all of them.</summary>
[DefaultListElement(typeof(LimitedMissionClientElement))]
public sealed class LimitedMissionsClientContentProvider : MissionsClientContentProviderT<LimitedMissionClient>
{
    private const int TriesToFindCell = 3;

    [Authored] private PropertyBindingReference<LimitedMissionPageClient> m_PageBinding = new();
    [Authored] private Image? m_ProgressBarFill;

    /// <summary>Whether the bar fills from the left; otherwise it fills from the top.</summary>
    [Authored] private bool m_ProgressBarFillIsHorizontal;
    [Authored] private bool m_ProgressAnimateScroll;
    [Authored] private LocalizeTextEvent? m_ProgressTextEvent;

    /// <summary>Moves along with the end of the bar.</summary>
    [Authored] private RectTransform? m_SpendInfoAnchor;

    private readonly LatestTask progressRun = new();
    private (float Fill, long Progress) last;
    private (float Fill, long Progress) target;
    private long shownProgress = -1;

    public LimitedMissionPageClient? Page { get; private set; }
    public RectTransform RectTransform => SceneObject.Rect;

    public override string? GetKey(int index) => ItemAt(index)?.Name;
    public override bool IsClaimed(int index) => MissionService.IsClaimed(Page?.Name, ItemAt(index));
    public override bool IsClaimable(int index) => MissionService.IsClaimable(Page?.Name, ItemAt(index));
    public bool CanGoto(int index) => MissionService.CanGoto(Page?.Name, ItemAt(index));
    public long Progress(int index) => MissionService.Progress(Page?.Name, ItemAt(index));
    public bool IsProgressComplete(LimitedMissionClient mission) => MissionService.ProgressNormalized(Page?.Name, mission) >= 1;
    public void Goto(int index) => MissionService.Goto(Page?.Name, ItemAt(index));

    public override async Task<PackagePayout?> GetRewardAsync(int index) =>
        ItemAt(index) is { } mission ? await MissionService.GetRewardPackageAsync(mission) : null;

    public Task ClaimAsync(int index) =>
        ItemAt(index) is { } mission && Page is { } page
            ? GuardAsync(ClaimOneAsync(index, () => MissionService.ClaimAsync(page.Name, mission))) : Task.CompletedTask;

    public void StartProgressAnimation() => StartProgressAnimationAsync().Forget();

    /// <summary>Scrolls the first unfinished mission to the middle.</summary>
    public async Task ScrollToClearedMissionIndexAsync()
    {
        if (!m_ProgressAnimateScroll || ContentLayout is not GridView grid || Page is null || List is not { Count: > 0 } missions)
            return;
        var progress = Progress(missions.Count - 1);
        var next = missions.TakeWhile(x => x.Goal < progress).Count();
        await grid.ScrollToAsync(next, 0.5f, 0.5f, 1, Maths.Easing.InOutCubic, DestroyToken);
    }

    /// <summary>Sets the bar's animation, from 0 to 1.</summary>
    public void AnimateProgressBar(float t)
    {
        t = Math.Clamp(t, 0, 1);
        var fill = last.Fill + t * (target.Fill - last.Fill);
        var progress = (long)MathF.Round(last.Progress + t * (target.Progress - last.Progress));
        if (m_ProgressBarFill != null)
            m_ProgressBarFill.FillAmount = fill;
        if (m_SpendInfoAnchor != null && m_ProgressBarFill != null)
            m_SpendInfoAnchor.AnchoredPosition = m_SpendInfoAnchor.AnchoredPosition with { Y = -(m_ProgressBarFill.SceneObject.Rect.Height * fill) };
        if (progress == shownProgress)
            return;
        shownProgress = progress;
        m_ProgressTextEvent?.SetArg("variable", progress);
    }

    /// <summary>How full the bar is. The way to the first mark is given; from there on all goals are the same distance apart.</summary>
    public static float FillFor(IList<LimitedMissionClient> missions, long progress, float first)
    {
        var part = (1 - first) / Math.Max(missions.Count - 1, 1);
        var next = Math.Min(missions.TakeWhile(x => x.Goal < progress).Count(), missions.Count - 1);
        var goal = missions[next].Goal;
        if (next == 0)
            return goal < 1 ? 0 : first * progress / goal;
        var before = missions[next - 1].Goal;
        return first + part * (next - 1) + (goal > before ? (float)(progress - before) / (goal - before) * part : 0);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_PageBinding.Bind(this, HandlePageChanged);
        if (m_ProgressBarFill != null)
            m_ProgressBarFill.FillAmount = 0;
    }

    protected override void OnDestroyed()
    {
        m_PageBinding.Unbind(HandlePageChanged);
        progressRun.Cancel();
        base.OnDestroyed();
    }

    private void HandlePageChanged(LimitedMissionPageClient? page) => Page = page;

    private async Task StartProgressAnimationAsync()
    {
        progressRun.Cancel();
        if (List is not { Count: > 0 } missions)
        {
            target = default;
            return;
        }
        var cancel = progressRun.Begin(DestroyToken);
        if (m_ProgressBarFill is not { } bar || ContentLayout is not GridView grid)
            return;
        var (cell, row) = await FindCellAsync(grid, cancel);
        if (cell is null)
            return;
        target = (FillFor(missions, Progress(missions.Count - 1), MeasureFirstTick(grid, cell, row, bar.SceneObject.Rect)), Progress(missions.Count - 1));
        shownProgress = -1;
        await Animations.AnimateAsync(AnimateProgressBar, 0, 1, 1, ease: Maths.Easing.InOutCubic, token: cancel);
        if (!cancel.IsCancellationRequested)
            last = target;
    }

    private static async Task<(RectTransform? Cell, int Row)> FindCellAsync(GridView grid, CancellationToken cancel)
    {
        for (var tries = 0; tries < TriesToFindCell && !cancel.IsCancellationRequested; tries++)
        {
            var first = grid.ViewIndexRange.First;
            if (grid.ElementAt(first) is { } cell)
                return (cell, first);
            await Wait.NextFrame();
        }
        return default;
    }

    /// <summary>Measures the way to the first mark from any cell, since all are the same distance apart.</summary>
    private float MeasureFirstTick(GridView grid, RectTransform cell, int row, RectTransform bar)
    {
        Host.Part<CanvasScheduler>().RebuildNow(bar);
        if (cell.GetComponentInChildren<ProgressBarTick>()?.Tick is not { } tick)
            return 0;
        var middle = ContentLayoutUtility.CalculateBounds(tick, bar).Center;
        var step = grid.CellSize + grid.Spacing;
        var rect = bar.Rect;
        return m_ProgressBarFillIsHorizontal
            ? Part(middle.X - row * step.X, rect.X, rect.XMax)
            : 1 - Part(middle.Y + row * step.Y, rect.Y, rect.YMax);

        static float Part(float at, float min, float max) => max > min ? Math.Clamp((at - min) / (max - min), 0, 1) : 0;
    }
}

using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LimitedMissionClientElement : MissionClientElementT<LimitedMissionClient>
{
    [Authored] private PropertyBindingReference<IRelayCommand<LimitedMissionClientElement>> m_RewardPreviewCommand = new();

    private LimitedMissionsClientContentProvider? Missions => MissionsContentProvider as LimitedMissionsClientContentProvider;

    public override bool IsClaimed => Missions?.IsClaimed(Index) ?? false;
    public override bool IsClaimable => Missions?.IsClaimable(Index) ?? false;
    public override bool CanGoto => Missions?.CanGoto(Index) ?? false;
    public override bool CanDisplayReward => true;
    public override long Progress => Missions?.Progress(Index) ?? 0;
    public override long Goal => Item?.Goal ?? 0;
    public override string DescriptionKey => Item?.Description ?? "";
    protected override string? Place => Missions?.Page?.Popup;

    [Wired]
    public override void Claim() => Missions?.ClaimAsync(Index).Forget();

    [Wired]
    public override void Goto() => Missions?.Goto(Index);

    [Wired]
    public override void DisplayRewardPreview()
    {
        if (m_RewardPreviewCommand.GetValueNoBinding(this) is { } command)
            command.Execute(this);
        else
            base.DisplayRewardPreview();
    }

    /// <summary>Shows the button. If no screen belongs to the mission, the button is there from the start, but disabled until the mission is done.</summary>
    protected override void UpdateClaimButton() => Show(ClaimButton, !IsClaimed && (IsClaimable || !CanGoto), IsClaimable);
}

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

    public override async Task<PackagePayout?> GetRewardAsync(int index) => ItemAt(index) is { } mission ? await MissionService.GetRewardPackageAsync(mission) : null;

    public Task ClaimAsync(int index) =>
        ItemAt(index) is { } mission && Page is { } page ? GuardAsync(ClaimOneAsync(index, () => MissionService.ClaimAsync(page.Name, mission))) : Task.CompletedTask;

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

/// <summary>The page behind one of the tabs made by <see cref="LimitedMissionClientPageTabsAndContentProvider"/>.</summary>
public sealed class LimitedMissionTabPage : ObservableComponent
{
    [Inject] private MissionService missions = null!;

    [Authored] private LimitedMissionsClientContentProvider list = null!;
    private LimitedMissionPageClient? page;
    private Task<List<LimitedMissionClient>>? missionsAsync;

    /// <summary>The red dot on the page's tab.</summary>
    public NotificationDot? Dot { get; set; }
    public LimitedMissionPageClient? Page { get => page; private set => SetProperty(ref page, value); }
    public Task<List<LimitedMissionClient>>? MissionsAsync { get => missionsAsync; private set => SetProperty(ref missionsAsync, value); }
    public long Stop => Page?.Stop ?? 0;
    public string DescriptionKey => Page?.Description ?? "";

    /// <summary>The picture of the page's stand, the same as among the specials.</summary>
    public string StandAddress => IsOfRaids ? "StandRaid" : "StandWeek";
    public string PlaceAddress => IsOfRaids ? "uibg_rooftops" : "uibg_canal";
    private bool IsOfRaids => Page?.Popup == "House?Raid";

    public void Show(LimitedMissionPageClient shown)
    {
        Page = shown;
        MissionsAsync = Task.FromResult(shown.Missions?.Values.OrderBy(static x => x.Goal).ToList() ?? []);
        OnPropertyChanged(nameof(Stop));
        OnPropertyChanged(nameof(DescriptionKey));
        OnPropertyChanged(nameof(StandAddress));
        OnPropertyChanged(nameof(PlaceAddress));
        Dot?.OverrideVisible = missions.IsAnyClaimable(shown);
        if (IsActiveAndEnabled)
            AnimateAsync().Forget();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        missions.OnMissionsChanged += Follow;
    }

    protected override void OnEnabled() => AnimateAsync().Forget();

    protected override void OnDestroyed()
    {
        missions.OnMissionsChanged -= Follow;
        base.OnDestroyed();
    }

    private async Task AnimateAsync()
    {
        await Wait.Frames(2, DestroyToken);
        list.StartProgressAnimation();
        await list.ScrollToClearedMissionIndexAsync();
    }

    private void Follow()
    {
        if (missions.GetLimitedMissionPage(Page?.Name) is { } now)
            Show(now);
    }
}

/// <summary>Keeps a tab for each page of limited missions. Next week's page takes the tab of the last one.</summary>
public sealed class LimitedMissionClientPageTabsAndContentProvider : Component
{
    private const string Content = "LimitedMission";

    [Authored] private TabGroupDynamicProvider TabGroupDynamicProvider = null!;
    [Authored] private PropertyBindingReference<List<LimitedMissionPageClient>> m_LimitedPages = new();

    /// <summary>By the page's title, which stays the same from week to week; null while the tab is being made.</summary>
    private readonly Dictionary<string, (Tab Tab, LimitedMissionTabPage Content)?> tabs = [];

    protected override void OnStarted() => m_LimitedPages.Bind(this, ShowPages);

    protected override void OnDestroyed() => m_LimitedPages.Unbind(ShowPages);

    private static string TitleOf(LimitedMissionPageClient page) => string.IsNullOrEmpty(page.LocalizeNameKey) ? page.Name : page.LocalizeNameKey;

    private void ShowPages(List<LimitedMissionPageClient>? shown)
    {
        foreach (var (title, made) in tabs)
        {
            if (made is not var (tab, content))
                continue;
            var page = shown?.Find(x => TitleOf(x) == title);
            if (page is null && tab.isOn)
                TabGroupDynamicProvider.TabGroup.CurrentTab = TabGroupDynamicProvider.TabGroup.Tabs[0];
            tab.SceneObject.SetActive(page is not null);
            if (page is null || page.Name == content.Page?.Name)
                continue;
            tab.SceneObject.Name = $"Tab {page.Name}";
            content.Show(page);
        }
        AddTabsAsync(shown ?? []).Forget();
    }

    /// <summary>Adds missing tabs one after another, so that they keep the order of the pages.</summary>
    private async Task AddTabsAsync(List<LimitedMissionPageClient> shown)
    {
        foreach (var page in shown)
        {
            var title = TitleOf(page);
            if (!tabs.TryAdd(title, null))
                continue;
            var (tab, content) = await TabGroupDynamicProvider.CreateTabAndContent(page.Name, "UI/" + title, Content);
            var shownPage = content.GetComponent<LimitedMissionTabPage>()!;
            shownPage.Dot = tab.GetComponentInChildren<NotificationDot>();
            shownPage.Show(page);
            tabs[title] = (tab, shownPage);
            GetComponentInParent<MissionView>()?.OnTabAdded(tab);
        }
    }
}

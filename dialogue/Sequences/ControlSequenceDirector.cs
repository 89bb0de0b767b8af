using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Makes a timeline something to leaf through. The clips of one track are its shots; signals named WaitForInput and WaitForNext end its pages.
/// </summary>
public sealed class ControlSequenceDirector : Component, ITimelineReceiver
{
    public const string WaitForInputSignal = "WaitForInput";
    public const string WaitForNextSignal = "WaitForNext";
    private const string AttributionSignal = "AttributionSendEvent";

    /// <summary>The last picture is seen for this long before the end.</summary>
    private const double WaitOffset = 1 / 30.0;
    private const double ShotAtEndWaitOffset = 0.05;
    private const double JumpOffset = 1 / 60.0;
    private const double LookBehind = 0.1;
    private const double StillTolerance = 0.001;
    private const double SecondsOfLastPage = 0.5;

    /// <summary>What comes so soon needs no hurry.</summary>
    private const double SecondsOfSoon = 0.5;
    private static readonly Dictionary<string, string> noValues = [];

    [Authored] private string ControlTrackName = "Control Track";

    /// <summary>Table and entry of the title.</summary>
    [field: Authored] public string Title { get; private set; } = "";
    private readonly List<TimelineClip> shots = [];
    private readonly List<SignalMarker> waits = [];
    private readonly List<SignalMarker> attributionEvents = [];
    private readonly List<ShowChoiceMarker> choices = [];
    private ChoiceSequencesView? m_ChoiceSequenceView;
    private float fastForwardSpeed = 1;
    private bool paused;
    private long jumpFrame = -1;
    [Inject] private InjectableInstantiator instantiator = null!;

    public TimelineDirector? RootDirector { get; private set; }
    public IReadOnlyList<TimelineClip> Shots => shots;

    /// <summary>The ends of the pages.</summary>
    public IReadOnlyList<SignalMarker> Waits => waits;
    public ITimelineSequenceView? TimelineSequenceView { get; set; }
    public Action? onSequencePaused { get; set; }
    public Action? onSequenceResumed { get; set; }

    /// <summary>The latest pause or resume was the reader's wish. The component that shows it resets this.</summary>
    public bool UserChangedAutoPlay { get; set; }
    public bool ReachedTimelineEnd { get; set; }

    public bool IsTimelinePaused => RootDirector is { } root && root.Speed <= StillTolerance;

    public bool CanDoPageToPage => !SequenceUtility.ForceMangaAutoPlay && waits.Count > 0;

    public float FastForwardSpeed
    {
        get => fastForwardSpeed;
        set
        {
            if (fastForwardSpeed != value)
                InitializeFastForward(value);
        }
    }

    /// <summary>The page at the current time, from 0. A page is seen until just behind its end.</summary>
    public int CurrentPage
    {
        get
        {
            var page = 0;
            while (page < waits.Count - 1 && waits[page].Time + JumpOffset * 1.5 < Time)
                page++;
            return page;
        }
    }

    /// <summary>Nothing is still to come before the end of the page.</summary>
    public bool IsPageWhole => waits.Find(x => Time < x.Time) is { } end && !choices.Exists(x => IsAhead(x.Time, end)) && !StartsBefore(end).Any();

    private double Time
    {
        get => RootDirector?.Time ?? 0;
        set
        {
            if (RootDirector is { } root)
                root.Time = value;
        }
    }

    private double Duration => RootDirector?.Duration ?? 0;

    public void InitializeFastForward(float ff)
    {
        fastForwardSpeed = ff;
        ApplyState();
    }

    public void PauseTimeline(bool userPausedAutoPlay)
    {
        if (RootDirector is not { } root || paused && Math.Abs(root.Speed) <= StillTolerance)
            return;
        (paused, UserChangedAutoPlay) = (true, userPausedAutoPlay);
        ApplyState();
        onSequencePaused.Tell("the pause of a sequence");
    }

    public void ResumeTimeline(bool userChangedAutoPlay)
    {
        if (RootDirector is not { } root || !paused && Math.Abs(root.Speed) > StillTolerance)
            return;
        (paused, UserChangedAutoPlay) = (false, userChangedAutoPlay);
        ApplyState();
        onSequenceResumed.Tell("the going on of a sequence");
    }

    /// <summary>Shows the next page whole, or its question. After the last page, the screen is asked to go on.</summary>
    [Wired]
    public void GotoNextPage()
    {
        var next = waits.Find(x => Time < x.Time - ShotAtEndWaitOffset);
        if (m_ChoiceSequenceView.Live() is not null && choices.Find(x => Time < x.Time) is { } choice && (next is null || choice.Time < next.Time))
        {
            jumpFrame = Host.Time.Frame;
            ReachedTimelineEnd = false;
            Ask(choice);
            return;
        }
        if (next is not null)
        {
            Jump(next.Time + JumpOffset, pause: true);
            return;
        }
        Time = Duration - WaitOffset;
        ReachedTimelineEnd = true;
        StartRoutine(ContinueAfterLastPage());
    }

    /// <summary>Brings at once what comes next on this page, or the next page once this one has shown everything, and plays on.</summary>
    public void ReadOn()
    {
        var end = waits.Find(x => Time < x.Time);
        var next = end is null ? 0 : StartsBefore(end).Where(x => x > Time + SecondsOfSoon).Append(StartsBefore(end).DefaultIfEmpty(end.Time).Max()).Min();
        if (m_ChoiceSequenceView.Live() is not null && choices.Find(x => Time < x.Time) is { } choice && choice.Time <= next)
            Ask(choice);
        else
            Jump(end is null ? Duration - WaitOffset : next + JumpOffset, pause: false);
    }

    /// <summary>
    /// Shows the present page whole. A page that shows everything already looks the same at its end, so the next one comes; the last one stays.
    /// </summary>
    public void BeginPageByPage()
    {
        if (IsPageWhole && CurrentPage < waits.Count - 1)
            GotoNextPage();
        if (Time < waits[^1].Time - ShotAtEndWaitOffset)
            GotoNextPage();
        else
            PauseTimeline(false);
    }

    [Wired]
    public void GotoPreviousPage()
    {
        if (waits.Count == 0)
            return;
        var index = waits.FindIndex(x => Time < x.Time + LookBehind);
        if (index < 0)
            index = waits.Count - 1;
        if (index == 0)
            return;
        Time = waits[index - 1].Time;
        PauseTimeline(false);
        ReachedTimelineEnd = false;
    }

    [Wired]
    public void GotoBeginningOfShot()
    {
        if (shots.Count == 0)
            return;
        Time = StartOfShot();
        PauseTimeline(false);
    }

    public void GotoBeginningOfShotAndAutoPlay()
    {
        if (shots.Count > 0)
            Jump(StartOfShot(), pause: false);
    }

    [Wired]
    public void GotoPreviousPageOld()
    {
        if (waits.Count == 0)
            return;
        Time = StartOfPreviousPage();
        if (IsTimelinePaused)
            ResumeTimeline(false);
    }

    [Wired]
    public void GotoPreviousPageAndAutoPlay()
    {
        if (waits.Count > 0)
            Jump(StartOfPreviousPage(), pause: false);
    }

    [Wired]
    public void ChangeModeToPageByPage()
    {
        if (shots.Find(x => Time < x.End - JumpOffset) is { } shot)
        {
            Jump(shot.Start + JumpOffset, pause: true);
            return;
        }
        Time = Duration - WaitOffset;
        ReachedTimelineEnd = true;
    }

    public void GotoShotEnd(string waitTypeUsed)
    {
        if (waits.Count == 0)
            return;
        if (waits.Find(x => x.Time >= Time) is { } wait)
            Jump(wait.Time + JumpOffset, pause: waitTypeUsed != WaitForNextSignal && waitTypeUsed != wait.Signal);
        else
            Time = Duration - WaitOffset;
    }

    public bool IsWaitForNextButton() => waits.Count == 0
        ? Math.Abs(Time - Duration) <= WaitOffset
        : waits.Exists(x => x.Signal == WaitForNextSignal && Math.Abs(Time - x.Time) <= WaitOffset);

    [Wired]
    public void Continue()
    {
        if (IsWaitForNextButton())
            return;
        if (IsTimelinePaused)
            ResumeTimeline(false);
        else
            GotoShotEnd(WaitForInputSignal);
    }

    /// <summary>Stops here, unless a jump has only just led here.</summary>
    [Wired]
    public void WaitForInput()
    {
        if (Host.Time.Frame != jumpFrame)
            PauseTimeline(false);
    }

    [Wired]
    public void WaitForNext() => WaitForInput();

    /// <summary>A component beside this one, which is added when it is first needed.</summary>
    public T? GetOrCreateExtension<T>() where T : Component, new() =>
        IsDestroyed || SceneObject.IsDestroyed ? null : SceneObject.GetComponent<T>() ?? instantiator.AddComponent<T>(SceneObject);

    public void OnNotify(TimelineDirector origin, TimelineMarker marker)
    {
        switch (marker)
        {
            case ShowChoiceMarker choice:
                Ask(choice);
                break;
            case SignalMarker { Signal: WaitForInputSignal or WaitForNextSignal } wait:
                FindView()?.RequestWaitForInput(wait.Signal);
                break;
            case SignalMarker { Signal: AttributionSignal }:
                FindView()?.AttributionSendEvent(marker.Name, noValues);
                break;
        }
    }

    protected override void OnCreated()
    {
        RootDirector = GetComponent<TimelineDirector>();
        m_ChoiceSequenceView = Transform.Parent?.SceneObject.GetComponentInParent<ChoiceSequencesView>();
        GenerateShots();
    }

    /// <summary>What the reader skipped counts as seen.</summary>
    protected override void OnDestroyed()
    {
        if (attributionEvents.Count == 0 || FindView() is not { SkipTime: >= 0 and var skipped } view)
            return;
        foreach (var missed in attributionEvents.Where(x => x.Time >= skipped))
            view.AttributionSendEvent(missed.Name, noValues);
    }

    private void GenerateShots()
    {
        if (RootDirector?.Asset is not { } timeline)
            return;
        if (timeline.Tracks.FirstOrDefault(x => x.Name == ControlTrackName) is { } track)
        {
            shots.Clear();
            shots.AddRange(track.Clips.OrderBy(x => x.Start));
        }
        var signals = timeline.Markers.OfType<SignalMarker>().OrderBy(x => x.Time).ToArray();
        waits.Clear();
        waits.AddRange(signals.Where(x => x.Signal is WaitForInputSignal or WaitForNextSignal));
        attributionEvents.Clear();
        attributionEvents.AddRange(signals.Where(x => x.Signal == AttributionSignal));
        choices.Clear();
        choices.AddRange(timeline.Markers.OfType<ShowChoiceMarker>().OrderBy(x => x.Time));
    }

    private void Ask(ShowChoiceMarker choice)
    {
        if (m_ChoiceSequenceView.Live() is not { } view)
            return;
        Time = choice.Time + JumpOffset;
        view.OnChoiceSignal(choice);
    }

    private ITimelineSequenceView? FindView() => Transform.Parent?.SceneObject.GetComponentInParent<ITimelineSequenceView>();

    private bool IsAhead(double time, SignalMarker end) => time > Time && time < end.Time;

    private IEnumerable<double> StartsBefore(SignalMarker end) =>
        RootDirector!.Asset!.Tracks.SelectMany(static x => x.Clips).Select(static x => x.Start).Where(x => IsAhead(x, end));

    private double StartOfShot() => shots.Find(x => Time < x.End) is { } shot ? shot.Start + JumpOffset : 0;

    private double StartOfPreviousPage()
    {
        var before = (RootDirector?.PreviousTime ?? 0) - LookBehind;
        var index = waits.FindIndex(x => before < x.Time);
        return index >= 2 ? waits[index - 2].Time + LookBehind : 0;
    }

    private void Jump(double time, bool pause)
    {
        jumpFrame = Host.Time.Frame;
        (Time, ReachedTimelineEnd) = (time, false);
        if (pause)
            PauseTimeline(false);
        else
            ResumeTimeline(false);
    }

    private void ApplyState()
    {
        if (RootDirector is { } root)
            root.Speed = paused ? 0 : fastForwardSpeed;
    }

    private IEnumerator ContinueAfterLastPage()
    {
        yield return Pause.Seconds(SecondsOfLastPage);
        // The reader may have gone back meanwhile.
        if (ReachedTimelineEnd)
            TimelineSequenceView?.RequestContinue();
    }
}

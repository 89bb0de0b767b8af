using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// A bar with rewards along its track. The track's layout places the markers; the bar measures their positions, fills itself accordingly,
/// and updates the markers one by one a frame later.
/// </summary>
public class ProgressBarWithMarkers : LayoutBehaviour, IChildPlacer
{
    [Authored] private RectTransform? Viewport;
    [Authored] private RectTransform? Track;
    [Authored] private Image? Fill;
    [Authored] private ProgressBarMarker Template = null!;

    private List<ProgressBarMarker> m_Markers = [];
    private float[] m_MarkerPointsNormalized = [];
    private Routine? delayAndSetProgressRoutine;

    [field: Authored] public int Progress { get; private set; }
    public RectTransform rectTransform => SceneObject.Rect;
    [field: Authored] public WiredEvent<int> OnMarkerClicked { get; private set; } = new();

    /// <summary>Raised for each marker, so that listeners can set its state. Without listeners, reached markers count as claimed.</summary>
    [field: Authored] public WiredEvent<ProgressBarMarker> OnProgressChanged { get; private set; } = new();

    public List<ProgressBarMarker> Markers
    {
        get => m_Markers;
        set
        {
            if (ReferenceEquals(m_Markers, value))
                return;
            m_Markers = value;
            SetDirty();
        }
    }

    public ProgressBarMarker AddMarker()
    {
        var marker = ObjectCopier.Copy(Template, Track);
        (marker.ProgressBar, marker.Index) = (this, m_Markers.Count);
        m_Markers.Add(marker);
        marker.SceneObject.SetActive(true);
        return marker;
    }

    public void RemoveMarker()
    {
        if (m_Markers.Count == 0)
            return;
        m_Markers[^1].SceneObject.Destroy();
        m_Markers.RemoveAt(m_Markers.Count - 1);
    }

    public void ClearMarkers()
    {
        foreach (var marker in m_Markers)
            marker.SceneObject.Destroy();
        m_Markers.Clear();
        SetDirty();
    }

    /// <summary>Places each marker in the middle of its part of the track, and the last one at the end.</summary>
    public void SetMarkerAnchorsAlongTrack()
    {
        for (var i = 0; i < m_Markers.Count; i++)
        {
            var content = m_Markers[i].Content;
            var x = i == m_Markers.Count - 1 ? 1 : 0.5f;
            (content.AnchorMin, content.AnchorMax) = (content.AnchorMin with { X = x }, content.AnchorMax with { X = x });
        }
    }

    public void Refresh() => SetDirty();

    public void SetProgress(int value)
    {
        if (Progress == value)
            return;
        Progress = value;
        SetDirty();
    }

    public void MarkClicked(int index) => OnMarkerClicked.Invoke(index);

    public void SetLayoutHorizontal()
    {
        if (Track == null || Viewport == null)
            return;
        Layout.RebuildNow(Track);
        Array.Resize(ref m_MarkerPointsNormalized, m_Markers.Count);
        if (m_Markers.Count == 0)
            return;

        var track = ContentLayoutUtility.CalculateBounds(Track, Viewport);
        for (var i = 0; i < m_Markers.Count; i++)
        {
            var middle = ContentLayoutUtility.CalculateBounds(m_Markers[i].Content, Viewport).Center.X;
            m_MarkerPointsNormalized[i] = track.Width > 0 ? Math.Clamp((middle - track.X) / track.Width, 0, 1) : 0;
        }
        if (Fill != null)
            Fill.FillAmount = FillFor(Progress);
        this.StartRoutine(DelayAndSetProgress(), ref delayAndSetProgressRoutine);
    }

    public void SetLayoutVertical() { }

    /// <summary>Called when the bar is about to be laid out again.</summary>
    protected virtual void OnSetDirty() { }

    protected override void OnCreated() => Template.SceneObject.SetActive(false);

    protected override void OnEnabled() => SetDirty();

    protected override void OnRectChanged() => SetDirty();

    protected override void OnChildrenChanged() => SetDirty();

    private void SetDirty()
    {
        if (!IsRunning)
            return;
        if (Layout.IsRebuilding)
            StartRoutine(MarkNextFrame());
        else
            Mark();
    }

    private IEnumerator MarkNextFrame()
    {
        yield return null;
        Mark();
    }

    private void Mark()
    {
        MarkForLayout();
        OnSetDirty();
    }

    private int LowValue(int segment) => segment == 0 ? 0 : m_Markers[segment - 1].Value;

    private float FillFor(int progress)
    {
        var count = m_Markers.Count;
        var segment = 0;
        while (progress >= 1 && segment < count && !(LowValue(segment) <= progress && progress < m_Markers[segment].Value))
            segment++;

        var (lowValue, highValue) = (LowValue(segment), m_Markers[Math.Min(segment, count - 1)].Value);
        var lowPoint = segment == 0 ? 0 : m_MarkerPointsNormalized[segment - 1];
        var highPoint = segment == count ? 1 : m_MarkerPointsNormalized[segment];
        var part = progress > highValue ? 1 : lowValue == highValue ? 0 : Math.Clamp((progress - lowValue) / (float)(highValue - lowValue), 0, 1);
        return float.Lerp(lowPoint, highPoint, part);
    }

    private IEnumerator DelayAndSetProgress()
    {
        yield return null;
        delayAndSetProgressRoutine = null;
        foreach (var marker in m_Markers.ToArray())
        {
            if (marker == null)
                continue;
            marker.ShowValue(Progress);
            if (OnProgressChanged.IsHeard)
                OnProgressChanged.Invoke(marker);
            else
                marker.ProgressBarMarkerState = marker.Value <= Progress ? ProgressBarMarkerState.Claimed : ProgressBarMarkerState.InProgress;
        }
    }
}

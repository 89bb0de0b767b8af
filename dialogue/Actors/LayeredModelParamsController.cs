/*
 * Keeps a table of parameter values and writes them over the figure's pose whenever the pose
 * raises Adjusting. SetParam, ResetParam and ClearParams only change the table and raise their
 * event. The writing is left to Hold, which is subscribed while the component is enabled.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Holds single parameters of a figure at the values that a script sets, regardless of motions, feelings and speech.</summary>
[Requires(typeof(LayeredFigure))]
public sealed class LayeredModelParamsController : Component
{
    private readonly Dictionary<string, float> held = [];
    private LayeredFigure figure = null!;

    public IReadOnlyDictionary<string, float> Params => held;

    public event Action<string, float>? OnParamChanged;
    public event Action<string>? OnParamReset;
    public event Action? OnParamsCleared;

    public void SetParam(string id, float value)
    {
        held[id] = value;
        OnParamChanged?.Invoke(id, value);
    }

    public void ResetParam(string id)
    {
        // Only the hold ends here; no earlier value is written back to the figure.
        held.Remove(id);
        OnParamReset?.Invoke(id);
    }

    public void ClearParams()
    {
        held.Clear();
        OnParamsCleared?.Invoke();
    }

    protected override void OnCreated() => figure = GetComponent<LayeredFigure>()!;

    protected override void OnEnabled() => figure.Pose.Adjusting += Hold;

    protected override void OnDisabled() => figure.Pose.Adjusting -= Hold;

    private void Hold()
    {
        foreach (var (id, value) in held)
        {
            // An id that the pose doesn't know is passed over but stays in the table.
            if (figure.Pose.Find(id) is { } parameter)
                parameter.Shown = value;
        }
    }
}

namespace Nightlore.Engine;

/// <summary>Lets a widget of the gallery look as if it were hovered or pressed.</summary>
public sealed class ShownState : Component
{
    [Authored] private SelectionState state;

    protected override void OnStarted()
    {
        foreach (var display in GetComponentsInChildren<ISelectionDisplay>())
            display.ShowState(state, isInstant: true);
    }
}

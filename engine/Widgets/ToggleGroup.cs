namespace Nightlore.Engine;

/// <summary>Toggles of which only one can be on. The player can't switch that one off unless the group allows none.</summary>
public sealed class ToggleGroup : Component
{
    [Authored] private bool allowNone;
    private readonly List<Toggle> toggles = [];

    public Toggle? Current => toggles.Find(x => x.IsOn);

    internal void Add(Toggle toggle)
    {
        if (toggles.Contains(toggle))
            return;
        toggles.Add(toggle);
        if (toggle.IsOn)
            SwitchOthersOff(toggle, tells: false);
    }

    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal bool MaySwitchOff(Toggle toggle) => allowNone || toggles.Exists(x => x != toggle && x.IsOn);

    internal void SwitchOthersOff(Toggle chosen, bool tells)
    {
        foreach (var toggle in toggles.ToArray())
        {
            if (toggle == chosen || !toggle.IsOn)
                continue;
            if (tells)
                toggle.IsOn = false;
            else
                toggle.SetIsOnWithoutNotify(false);
        }
    }
}

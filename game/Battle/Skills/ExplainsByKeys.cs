using Nightlore.Engine;

namespace Nightlore;

/// <summary>A button that only explains something: for whoever walks by keys, it does so once the ring stands on it.</summary>
public sealed class ExplainsByKeys : Component, ISelect
{
    public void OnSelect()
    {
        if (Host.Part<EventSystem>().ShowsFocus)
            GetComponent<Button>()?.OnClick.Invoke();
    }
}

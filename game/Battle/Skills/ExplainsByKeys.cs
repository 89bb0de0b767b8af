using Nightlore.Engine;

namespace Nightlore;

/// <summary>A button that only explains something. By keys, it does so as soon as it has the focus.</summary>
public sealed class ExplainsByKeys : Component, ISelect
{
    public void OnSelect()
    {
        if (Host.Part<EventSystem>().ShowsFocus)
            GetComponent<Button>()?.OnClick.Invoke();
    }
}

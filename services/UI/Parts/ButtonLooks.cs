using Nightlore.Engine;

namespace Nightlore;

public static class ButtonLooks
{
    /// <summary>Which of several buttons invites may follow from what happened.</summary>
    /// <param name="style">That of the panel, the words and the sign.</param>
    public static void Wear(this Button button, string style)
    {
        button.GetComponent<Panel>()?.Style = style;
        button.GetComponentInChildren<Label>()?.Style = style;
        button.GetComponentInChildren<Icon>()?.Style = style;
    }
}

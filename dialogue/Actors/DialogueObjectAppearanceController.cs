/*
 * Sets the colour of every layer of the figure below it, white in focus and the inactive colour
 * otherwise.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Greys out a figure in layers while the story looks at another one.</summary>
public sealed class DialogueObjectAppearanceController : Component
{
    [Authored] private Color inactiveColor = new(0.6f, 0.6f, 0.6f);

    public Color InactiveColor { get => inactiveColor; set => inactiveColor = value; }

    public void SetAppearance(DialogueObjectLifetimeType appearance)
    {
        // Active only switches the object on and leaves the layer colours as they are; any other
        // value than Focus greys the figure.
        if (appearance == DialogueObjectLifetimeType.Active)
            SceneObject.SetActive(true);
        else
            SetDialogueActive(appearance == DialogueObjectLifetimeType.Focus);
    }

    public void SetDialogueActive(bool enabled)
    {
        // Without a figure the list is empty and nothing happens.
        foreach (var layer in GetComponentInChildren<LayeredFigure>()?.Pose.Layers ?? [])
            layer.Color = enabled ? Color.White : inactiveColor;
    }
}

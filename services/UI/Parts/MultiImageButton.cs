/*
 * Tints several graphics together as one button changes state. MultiImageButton hands each state
 * to its targets, and each target takes the colour from its own ColorBlock, then sets it at once
 * or fades to it. A target keeps its last fade, so that the next state can replace it.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The colours of a graphic by the state of its button.</summary>
public sealed class ColorBlock
{
    [Authored] public Color Normal = Color.White;
    [Authored] public Color Highlighted = new(0.96f, 0.96f, 0.96f);
    [Authored] public Color Pressed = new(0.78f, 0.78f, 0.78f);
    [Authored] public Color Selected = new(0.96f, 0.96f, 0.96f);
    [Authored] public Color Disabled = new(0.78f, 0.78f, 0.78f, 0.5f);
    [Authored] public float FadeDuration = 0.1f;

    public Color For(SelectionState state) => state switch
    {
        SelectionState.Normal => Normal,
        SelectionState.Highlighted => Highlighted,
        SelectionState.Pressed => Pressed,
        SelectionState.Selected => Selected,
        SelectionState.Disabled => Disabled,
        _ => Color.White,
    };
}

public sealed class MultiImageButtonTargetGraphic
{
    [Authored] public Graphic targetGraphic = null!;
    [Authored] public ColorBlock colors = new();
    private Tween? fade;

    public void Show(SelectionState state, bool isInstant)
    {
        // Comes before both branches: a fade still running would go on writing its old colour over
        // the new one, even over one set instantly.
        fade?.Cancel();
        // The fade runs on unscaled time, so slowed or paused game time doesn't hold it up.
        if (isInstant)
            targetGraphic.Color = colors.For(state);
        else
            fade = Tween.Colour(targetGraphic, colors.For(state), colors.FadeDuration).Unscaled();
    }
}

/// <summary>Changes the colours of more than one graphic when the button is pressed or disabled.</summary>
public sealed class MultiImageButton : Button, ISelectionDisplay
{
    [Authored] private List<MultiImageButtonTargetGraphic> targetGraphics = [];

    public void ShowState(SelectionState state, bool isInstant)
    {
        foreach (var target in targetGraphics)
            target.Show(state, isInstant);
    }
}

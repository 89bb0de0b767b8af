using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One choice of a story.</summary>
public class DialogueOptionPlaybackView : Selectable, IPointerClick, ISubmit, IKeyScrolled
{
    [Authored] private Image? portrait;
    [Authored] private Drawable? checkmark;
    [Authored] private Drawable? highlight;
    [Authored] private RectTransform? selectionGroup;
    [Authored] private Label text = null!;
    [Authored] private bool showCharacterName;
    private DialogueOptionPlayback? option;
    private bool hasSubmittedOptionSelection;

    /// <summary>What it was copied from, and to whose spares it returns.</summary>
    public DialogueOptionPlaybackView? SourceTemplate { get; set; }
    public Image? Portrait => portrait;
    public Action<DialogueOptionPlayback>? OnOptionSelected { get; set; }
    public bool IsSelected { get; private set; }

    public DialogueOptionPlayback? Option
    {
        get => option;
        set
        {
            option = value;
            hasSubmittedOptionSelection = false;
            text.Text = value is null ? "" : TextOf(value.Line.Text);
            Interactable = value is { IsAvailable: true };
        }
    }

    public void SetPortrait(Sprite? sprite, bool forceEnable)
    {
        if (portrait is not { } image)
            return;
        image.Sprite = sprite;
        image.SceneObject.SetActive(forceEnable || sprite is not null);
        if (sprite is null)
            return;
        image.SetNativeSize();
        if (image.GetComponent<AspectFitter>() is { } fitter && sprite.Size.Y > 0)
            fitter.Ratio = sprite.Size.X / sprite.Size.Y;
    }

    public void ResetPortrait()
    {
        SetPortrait(null, forceEnable: false);
        if (portrait is { } image)
            image.Color = Color.White;
    }

    public void SetPortraitColor(string? colorName)
    {
        if (portrait is { } image && DialogueUtility.TryParseColor(colorName, out var color))
            image.Color = color;
    }

    public void SetDisplaySelection(bool on)
    {
        if (checkmark is { } check)
            check.Enabled = on;
        if (highlight is { } glow)
            glow.Enabled = on;
        IsSelected = on;
    }

    public void SetSelectionGroup(bool on) => selectionGroup?.SceneObject.SetActive(on);

    /// <summary>The keyboard's focus starts here; until it shows, Enter and Space read on.</summary>
    public void OfferToKeys()
    {
        var events = Host.Part<EventSystem>();
        if (events.IsCovered(this))
            return;
        events.Selected = SceneObject;
        events.Selected = null;
    }

    /// <summary>These walk from choice to choice, and the list follows.</summary>
    public bool ScrollByKey(Key key) => key is Key.Up or Key.Down;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            InvokeOptionSelected();
    }

    public void OnSubmit() => InvokeOptionSelected();

    public void MarkOptionSubmitted() => hasSubmittedOptionSelection = true;

    protected virtual void InvokeOptionSelected()
    {
        if (!IsInteractable || option is null)
            return;
        SetDisplaySelection(true);
        if (hasSubmittedOptionSelection)
            return;
        GetComponent<PlayClipOnButtonClick>()?.PlayClickSE();
        OnOptionSelected?.Invoke(option);
    }

    private string TextOf(StoryText shown)
    {
        if (shown.Find("hide") is { } hidden)
            shown = shown.Delete(hidden);
        return showCharacterName ? shown.Text : shown.WithoutCharacterName;
    }
}

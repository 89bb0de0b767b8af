namespace Nightlore.Engine;

/// <summary>Shows one of several texts, and all of them in a list when it is pressed.</summary>
public sealed class Dropdown : Selectable, IPointerClick, ISubmit, ICancel
{
    [Authored] private Label caption = null!;
    [Authored] private DropdownList list = null!;
    [Authored] private List<string> options = [];
    [Authored] private int value;
    [Authored] private WiredEvent<int> Changed = new();
    private DropdownList? opened;

    public WiredEvent<int> OnValueChanged => Changed;

    public IReadOnlyList<string> Options => options;

    /// <summary>The number of the chosen option, from 0.</summary>
    public int Value { get => value; set => Set(value, tells: true); }

    public bool IsOpen => opened != null;

    public void SetValueWithoutNotify(int now) => Set(now, tells: false);

    /// <summary>Replaces all options. The number of the chosen one stays the same if possible.</summary>
    public void SetOptions(IEnumerable<string> texts)
    {
        options = [.. texts];
        Close();
        Set(value, tells: false);
        ShowCaption();
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        if (IsOpen)
            Close();
        else
            Open();
    }

    public bool OnCancel()
    {
        var wasOpen = IsOpen;
        Close();
        return wasOpen;
    }

    /// <summary>Opens the list above everything else on the canvas, so that nothing around the dropdown cuts it off.</summary>
    public void Open()
    {
        if (IsOpen || !IsRunning || !IsInteractable || options.Count == 0 || GetComponentInParent<Canvas>()?.Root is not { } root)
            return;
        opened = ObjectCopier.Copy(list, root.Transform);
        opened.SceneObject.SetActive(true);
        opened.Show(this, Choose, Close);
    }

    public void Close()
    {
        if (opened != null)
        {
            // After a choice by keyboard, the selection returns here.
            if (Host.Part<EventSystem>() is { ShowsFocus: true, Selected: { } selected } events && selected.Transform.IsChildOf(opened.Transform))
                events.Selected = SceneObject;
            opened.SceneObject.DestroyNow();
        }
        opened = null;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowCaption();
    }

    protected override void OnDisabled()
    {
        Close();
        base.OnDisabled();
    }

    private void Choose(int option)
    {
        Close();
        Value = option;
    }

    private void Set(int now, bool tells)
    {
        now = Math.Clamp(now, 0, Math.Max(0, options.Count - 1));
        if (now == value)
            return;
        value = now;
        ShowCaption();
        if (tells)
            Changed.Invoke(value);
    }

    private void ShowCaption() => caption.Text = value < options.Count ? options[value] : "";
}

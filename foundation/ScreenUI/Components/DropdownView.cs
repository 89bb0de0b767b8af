using Nightlore.Engine;

namespace Brindle;

/// <summary>Can be selected, and ignores presses.</summary>
public sealed class DropdownView : Selectable, IPointerClick, ISubmit, ICancel
{
    public void OnPointerClick(PointerEvent e) { }

    public void OnSubmit() { }

    public bool OnCancel() => false;
}

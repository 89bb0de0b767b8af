using Nightlore.Engine;

namespace Brindle;

/// <summary>A field that can be selected but ignores presses.</summary>
public sealed class DropdownView : Selectable, IPointerClick, ISubmit, ICancel
{
    public void OnPointerClick(PointerEvent e) { }

    public void OnSubmit() { }

    public bool OnCancel() => false;
}

using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Seen, and pressed, only while there is a set to show. Without one it leaves its room to the others.</summary>
public sealed class SetModelEvent : BoundWidget<SetModel>
{
    [Authored] private PropertyBindingReference<SetModel> m_ShowBinding = new();
    private (bool Blocks, bool Interactable) shown;

    protected override PropertyBindingReference<SetModel> Reference => m_ShowBinding;

    protected override void OnCreated()
    {
        if (GetComponent<CanvasGroup>() is { } group)
            shown = (group.BlocksRaycasts, group.Interactable);
        base.OnCreated();
    }

    protected override void OnValue(SetModel? value)
    {
        if (GetComponent<CanvasGroup>() is not { } group)
            return;
        var isSeen = value is { Count: > 0 };
        group.Alpha = isSeen ? 1 : 0;
        (group.BlocksRaycasts, group.Interactable) = isSeen ? shown : (false, false);
        GetComponent<LayoutElement>()?.IgnoreLayout = !isSeen;
    }
}

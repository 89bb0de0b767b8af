using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public sealed record ChatStampViewModel(int Icon, bool Locked = false)
{
    public string IconAsset => $"stamp_{Icon}";
}

/// <param name="Icon">-1 for those that the player sent last.</param>
public sealed record ChatStampGroupViewModel(int Icon, List<ChatStampViewModel> Stamps)
{
    public string IconAsset => $"stamp_{Icon}";
}

public sealed class ChatStampListElement : ListElementT<ChatStampViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_SelectCommand = new("");

    [Wired]
    public void SelectCommand()
    {
        if (Item is { Locked: false } stamp)
            m_SelectCommand.GetValueNoBinding(this)?.Execute(stamp.Icon);
    }
}

[DefaultListElement(typeof(ChatStampListElement))]
public sealed class ChatStampContentProvider : ListModelContentProvider<ChatStampViewModel>;

public sealed class ChatStampGroupListElement : ListElementT<ChatStampGroupViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<ChatStampGroupViewModel>> m_SelectCommand = new("");

    [Wired]
    public void SelectCommand()
    {
        if (Item is { } group)
            m_SelectCommand.GetValueNoBinding(this)?.Execute(group);
    }
}

[DefaultListElement(typeof(ChatStampGroupListElement))]
public sealed class ChatStampGroupContentProvider : ListModelContentProvider<ChatStampGroupViewModel>;

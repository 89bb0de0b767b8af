using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public sealed record ChatStampViewModel(int Icon, bool Locked = false)
{
    public string IconAsset => $"stamp_{Icon}";
}

/// <param name="icon">-1 for the stamps that the player sent last.</param>
public sealed partial class ChatStampGroupViewModel(int icon, List<ChatStampViewModel> stamps) : ObservableObject
{
    [ObservableProperty] private bool isChosen;

    public List<ChatStampViewModel> Stamps => stamps;
    public string IconAsset => $"stamp_{icon}";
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

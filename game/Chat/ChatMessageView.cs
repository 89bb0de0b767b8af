using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A message as its row shows it.</summary>
public sealed class ChatMessageView : ListElementT<ChatMessageViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<ChatMessageViewModel>> m_LikeCommand = new("");
    [Authored] private PropertyBindingReference<IRelayCommand<ChatMessageViewModel>> m_BubbleCommand = new("");
    [Authored] private PropertyBindingReference<IRelayCommand<ChatMessageViewModel>> m_ProfileCommand = new("");

    /// <summary>The character whose house colours the row has.</summary>
    public string? Character => (ContentProvider as ChatMessageList)?.CharacterOf(Item);

    [Wired]
    public void DoLike() => Run(m_LikeCommand);

    [Wired]
    public void DoCommand() => Run(m_BubbleCommand);

    [Wired]
    public void DoProfile() => Run(m_ProfileCommand);

    protected override void HandleAfterItemChanged(ChatMessageViewModel? old, ChatMessageViewModel? value)
    {
        base.HandleAfterItemChanged(old, value);
        OnPropertyChanged(nameof(Character));
    }

    private void Run(PropertyBindingReference<IRelayCommand<ChatMessageViewModel>> reference)
    {
        if (Item is { } message && reference.GetValueNoBinding(this) is { } command && command.CanExecute(message))
            command.Execute(message);
    }
}

/// <summary>A room's messages, the newest first; the list grows upwards.</summary>
[DefaultListElement(typeof(ChatMessageView))]
public sealed class ChatMessageList : MultiTemplateContentProvider<ChatMessageViewModel>
{
    private IModelContainerProvider<Monster> monsters = null!;

    [Inject]
    public void Construct(IModelContainerProvider<Monster> characters) => monsters = characters;

    public string? CharacterOf(ChatMessageViewModel? message) => message?.Message.Favorite is { } favorite ? monsters.Get(favorite)?.CharacterName : null;

    /// <summary>Index of the template: gifts, stamps, golden and plain texts, each for others and then for the player's own, then system messages.</summary>
    protected override int GetPoolIndexForData(int row)
    {
        var message = List![row];
        if (message.IsSystemMessage)
            return 8;
        var kind = message switch
        {
            { IsGift: true } => 0,
            { IsSticker: true } => 1,
            { Message.ChatBubble: 1 } => 2,
            _ => 3,
        };
        return 2 * kind + (message.IsOwn ? 1 : 0);
    }
}

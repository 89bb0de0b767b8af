using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Provides the message that a button would send, without sending it. The navigation bar marks its items by this message.</summary>
public interface ISendMessageComponentT<out TMessage>
{
    TMessage CreateMessage();
}

/// <summary>Opens a route when its button is pressed.</summary>
public class SendNavigateMessage : Component, ISendMessageComponentT<NavigateMessage>
{
    [Authored] private string m_NavigateTo = "";

    public string NavigateTo { get => m_NavigateTo; set => m_NavigateTo = value; }

    public NavigateMessage CreateMessage() => new(m_NavigateTo, []);

    [Wired]
    public virtual void Send() => Host.Part<GameMessenger>().Messenger.Send(CreateMessage());
}

/// <summary>Opens a route with the objects that a view model provides for it.</summary>
public sealed class SendNavigateMesssageWithUserObjects : SendNavigateMessage
{
    [Authored] private PropertyBindingReference<object[]> m_BindUserObjects = new();

    public override void Send()
    {
        var message = CreateMessage();
        message.UserObjects = m_BindUserObjects.GetValueNoBinding(this);
        Host.Part<GameMessenger>().Messenger.Send(message);
    }
}

/// <summary>Opens a screen or popup by its address.</summary>
public sealed class SendChangeToPopupMessage : Component, ISendMessageComponentT<ChangeToPopupMessage>
{
    [Authored] private string m_Popup = "";
    [Authored] private bool m_InitBeforeTransition;

    public string PopupKey { get => m_Popup; set => m_Popup = value; }

    /// <summary>The view's class, if the key is the name of a class.</summary>
    public Type? PopupType => TypeRegistry.Find(m_Popup, typeof(IVisualBase));

    public ChangeToPopupMessage CreateMessage() => new(m_Popup, m_InitBeforeTransition, []);

    [Wired]
    public void Send() => Host.Part<GameMessenger>().Messenger.Send<IChangeToPopupMessage>(CreateMessage());
}

public sealed class SendGoHomeMessage : Component
{
    [Wired]
    public void Send() => Host.Part<GameMessenger>().Messenger.Send(new GoHomeMessage());
}

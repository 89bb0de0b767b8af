using CommunityToolkit.Mvvm.Messaging.Messages;

namespace Brindle;

/// <summary>Opens a route, with the data that its screen needs.</summary>
public sealed class NavigateMessage(string name, object[]? userObjects)
{
    public string Name { get; } = name;
    public object[]? UserObjects { get; set; } = userObjects;
}

/// <summary>Goes one step back in the history.</summary>
public sealed class GoBackMessage;

public sealed class GoHomeMessage;

/// <summary>Sent as this interface: recipients register for it, not for the class.</summary>
public interface IChangeToPopupMessage
{
    /// <summary>An address, or the type of a view.</summary>
    object PopupKey { get; }
    bool InitBeforeTransition { get; }
    object[]? UserObjects { get; }
}

public sealed class ChangeToPopupMessage(object popupKey, bool initBeforeTransition, object[]? userObjects) : IChangeToPopupMessage
{
    public object PopupKey { get; } = popupKey;
    public bool InitBeforeTransition { get; } = initBeforeTransition;
    public object[]? UserObjects { get; } = userObjects;

    /// <summary>Without an address the view's type is the key.</summary>
    public static ChangeToPopupMessage Create<T>(string? address, bool initBeforeTransition, object[]? userObjects) =>
        new(string.IsNullOrEmpty(address) ? typeof(T) : address, initBeforeTransition, userObjects);
}

/// <summary>Asks whether a route may be opened. It may if no recipient replies.</summary>
public sealed class CanIGoHere_NavigateRequestMessage : RequestMessage<bool>
{
    public string DesiredNavigateTo { get; set; } = "";
    public bool FromUserInput { get; set; } = true;
}

/// <summary>Asks for the user objects of a route that is opened on the way to another one.</summary>
public sealed class PleaseProvideDefaultUserObjects_NavigateRequestMessage : RequestMessage<object[]>
{
    public string DesiredNavigateTo { get; set; } = "";
    public bool FromUserInput { get; set; } = true;
}

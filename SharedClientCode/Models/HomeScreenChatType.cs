namespace Brindle.Battle;

/// <summary>What makes a character speak on the home screen.</summary>
public enum HomeScreenChatType
{
    None,
    Set,
    Inbox,
    Tap,
    Wait,
    FirstHomeToday,
    FirstHome2Days,
}

namespace Nightlore;

internal sealed class ChatModule : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.Singleton<FriendsService>();
        slots.Singleton<ChatService>();
        slots.Singleton<ServerNotificationService>();
    }
}

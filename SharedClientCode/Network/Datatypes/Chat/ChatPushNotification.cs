/*
 * Carries a push notification: title and body each have a plain field and a key field, and a
 * person, a topic or a guild can be named as receiver.
 */
namespace Duskmere;

public sealed class ChatPushNotification
{
    public string? Title { get; set; }
    public string? TitleKey { get; set; }
    public string? Body { get; set; }
    public string? BodyKey { get; set; }
    public object[]? Args { get; set; }
    public string? ToWho { get; set; }
    public string? Topic { get; set; }
    public string? ToGuild { get; set; }
    public NotificationType Type { get; set; }
}

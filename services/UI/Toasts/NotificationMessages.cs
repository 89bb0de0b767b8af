using Duskmere;

namespace Nightlore;

public enum RoutineStatus
{
    NotRunning = 0,
    Running = 1,
    Canceled = 2,
}

/// <summary>The data of one toast.</summary>
public interface INotificationOverlayMessage
{
    string? Message { get; set; }
    RoutineStatus Status { get; set; }
}

public abstract class NotificationMessage(string? message) : INotificationOverlayMessage
{
    public string? Message { get; set; } = message;
    public RoutineStatus Status { get; set; }
}

public sealed class WarningNotificationMessage(string localizationKey) : NotificationMessage(localizationKey)
{
    public string? LocalizationKey => Message;
}

public sealed class RelationshipUnlockedNotificationMessage(string nameKey) : NotificationMessage(nameKey);

public sealed class ChatMessageNotificationMessage(string playerName, string? message, int? stamp) : NotificationMessage(message)
{
    public string PlayerName { get; set; } = playerName;

    /// <summary>Who has written it: several players may have the same name.</summary>
    public string Uid { get; init; } = "";
    public int? Stamp { get; set; } = stamp;

    /// <summary>The toast has room for one line.</summary>
    public string? Line => Message?.ReplaceLineEndings(" ");

    public string? StampAddress => Stamp is { } number ? $"stamp_{number}" : null;
}

public sealed class StoryChatMessageNotificationMessage(string character, string message, string chatName) : NotificationMessage(message)
{
    public string CharacterName { get; set; } = character;
    public string ChatName { get; set; } = chatName;
}

public sealed class ServerNotificationMessage(string message, List<string> args, string uid) : NotificationMessage(message)
{
    public string? imageAddress;

    public List<string> Args { get; set; } = args;
    public string Uid { get; set; } = uid;

    /// <summary>When it came, in Unix seconds.</summary>
    public long Utx { get; init; }
    public bool HasImage => !string.IsNullOrEmpty(imageAddress);
}

public sealed class MissionClaimedMessage(string missionType, string name) : NotificationMessage(name)
{
    public string MissionType { get; set; } = missionType;

    /// <summary>The key of what was to be done.</summary>
    public string? DescriptionKey { get; init; }
}

public sealed class RaidInviteMessage() : NotificationMessage(null)
{
    public string? RaidID { get; set; }
    public string? RaidName { get; set; }
    public string? RaidPassword { get; set; }
    public int FreeSeats { get; set; }

    /// <summary>When it came, in Unix seconds.</summary>
    public long Utx { get; } = CommonUtils.UnixTimeSeconds();
}

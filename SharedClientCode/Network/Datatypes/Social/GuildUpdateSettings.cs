namespace Duskmere;

/// <summary>A change of a guild's settings. Null keeps the present value.</summary>
public sealed class GuildUpdateSettings
{
    public long? MinTotalPower { get; set; }

    /// <summary>Players who meet the requirement join without approval.</summary>
    public bool? AutoAccept { get; set; }

    /// <summary>For the members alone.</summary>
    [Secret]
    public string? Message { get; set; }

    /// <summary>The <see cref="GuildIncidental.MessageLastChange"/> that the player has seen. The change is refused if there is a newer one.</summary>
    public long? MessageRead { get; set; }

    public string? Intro { get; set; }

    /// <summary>User id to new role.</summary>
    public Dictionary<string, GuildRole>? ChainOfCommand { get; set; }

    public string? Icon { get; set; }
}

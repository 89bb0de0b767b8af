namespace Duskmere;

/// <summary>A change of a guild's settings: what is absent stays as it is.</summary>
public sealed class GuildUpdateSettings
{
    public long? MinTotalPower { get; set; }

    /// <summary>Whoever meets the requirement joins without approval.</summary>
    public bool? AutoAccept { get; set; }

    /// <summary>For the members alone.</summary>
    [Secret]
    public string? Message { get; set; }

    /// <summary>The <see cref="GuildIncidental.MessageLastChange"/> that the writer has read: nobody writes over something newer unawares.</summary>
    public long? MessageRead { get; set; }

    public string? Intro { get; set; }

    /// <summary>User id to new role.</summary>
    public Dictionary<string, GuildRole>? ChainOfCommand { get; set; }

    public string? Icon { get; set; }
}

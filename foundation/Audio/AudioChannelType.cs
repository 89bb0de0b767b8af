namespace Brindle;

/// <summary>Each name is also the name of a mixer group; with "Volume" in front, it is the name of that group's volume.</summary>
public enum AudioChannelType
{
    BGM = 0,
    SFX = 1,
    Voice = 2,
    Ambient = 3,

    /// <summary>Only a volume; nothing plays on this channel.</summary>
    Master = 4,
}

public static class AudioManagerConstants
{
    /// <summary>Seconds.</summary>
    public const float FadeDefaultTime = 1;
}

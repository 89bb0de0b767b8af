namespace Brindle;

/// <summary>Each name is also that of a mixer group, and with "Volume" in front that of its volume.</summary>
public enum AudioChannelType
{
    BGM = 0,
    SFX = 1,
    Voice = 2,
    Ambient = 3,

    /// <summary>Only a volume: nothing plays on it.</summary>
    Master = 4,
}

public static class AudioManagerConstants
{
    /// <summary>Seconds.</summary>
    public const float FadeDefaultTime = 1;
}

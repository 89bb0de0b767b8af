using Nightlore.Engine;

namespace Brindle;

/// <summary>Connects the audio source on the same object to the mixer group of a channel, so that the channel's volume applies to it.</summary>
public sealed class AudioSourceRuntimeMixer : Component
{
    private static readonly (AudioChannelType Type, string[] Tokens)[] suffixes =
    [
        (AudioChannelType.SFX, ["SFX", "se"]),
        (AudioChannelType.Voice, ["Voice", "v", "ve"]),
        (AudioChannelType.Ambient, ["Ambient", "amb"]),
        (AudioChannelType.BGM, ["BGM", "bg"]),
    ];

    [Authored] private AudioChannelType m_ChannelType;
    [Inject] private IAudioManager? audioManager;
    private bool m_DidSetMixer;

    public AudioChannelType ChannelType { get => m_ChannelType; set => m_ChannelType = value; }

    public bool NeedsReset => GetComponent<AudioSource>() is { Output: not null };

    public void AssignAudioMixer(bool forced = false)
    {
        if (m_DidSetMixer && !forced || GetComponent<AudioSource>() is not { Output: null } source || audioManager is not IAudioManagerChannel channels)
            return;
        source.Output = channels.GetMixerGroup(m_ChannelType);
        m_DidSetMixer = true;
    }

    /// <summary>Returns the channel that a name such as Boss_bg or se_Click hints at, or null.</summary>
    public static AudioChannelType? GetChannelTypeHintFromName(string componentName)
    {
        foreach (var (type, tokens) in suffixes)
        {
            if (Array.Exists(tokens, x => componentName.EndsWith("_" + x, StringComparison.OrdinalIgnoreCase)
                || componentName.StartsWith(x + "_", StringComparison.OrdinalIgnoreCase)))
                return type;
        }
        return null;
    }

    protected override void OnCreated() => AssignAudioMixer(forced: true);
}

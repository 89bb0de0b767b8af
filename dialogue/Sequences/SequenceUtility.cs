using Nightlore.Engine;

namespace Nightlore;

public static class SequenceUtility
{
    public const string ForceMangaAutoPlayKey = "ForceMangaAutoPlay";

    /// <summary>The next sequence plays by itself, whatever the reader set.</summary>
    public static bool ForceMangaAutoPlay
    {
        get => Host.Current.Part<Preferences>().GetInt(ForceMangaAutoPlayKey) == 1;
        set => Host.Current.Part<Preferences>().SetInt(ForceMangaAutoPlayKey, value ? 1 : 0);
    }
}

/// <summary>Finds a sequence's directors from a clip's director: beside it, or above.</summary>
public static class SequenceExtensions
{
    public static ControlSequenceDirector? GetControlSequenceDirector(this TimelineDirector director) =>
        director.GetComponentInParent<ControlSequenceDirector>();

    public static AudioSequenceDirector? GetAudioSequenceDirector(this TimelineDirector director) => director.GetComponentInParent<AudioSequenceDirector>();
}

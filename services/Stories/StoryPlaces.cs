using Nightlore.Engine;

namespace Nightlore;

/// <summary>Remembers where the player left which story, beside what stories have saved: both are written together.</summary>
public static class StoryPlaces
{
    private const string Key = "StoryPlace.";

    public static StoryPlace? FindStoryPlace(this PlayerSave save, string story) => StoryPlace.Parse(save.Data?.GetCustomString(Key + story, null));

    public static void KeepStoryPlace(this PlayerSave playerSave, string story, StoryPlace place)
    {
        if (playerSave.Data is not { } save)
            return;
        save.SetCustomString(Key + story, place.ToString());
        playerSave.WriteAsync().Forget();
    }

    /// <summary>The next time it begins at its beginning.</summary>
    public static void ForgetStoryPlace(this PlayerSave save, string story)
    {
        if (save.Data?.EraseCustomString(Key + story) == true)
            save.WriteAsync().Forget();
    }
}

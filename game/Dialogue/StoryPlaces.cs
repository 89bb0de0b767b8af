using Nightlore.Engine;

namespace Nightlore;

/// <summary>Remembers where the player left which story, beside what stories have saved: both are written together.</summary>
public static class StoryPlaces
{
    private const string Key = "StoryPlace.";

    public static StoryPlace? FindStoryPlace(this PlayerDataService player, string story) => StoryPlace.Parse(player.LocalSaveData?.GetCustomString(Key + story, null));

    public static void KeepStoryPlace(this PlayerDataService player, string story, StoryPlace place)
    {
        if (player.LocalSaveData is not { } save)
            return;
        save.SetCustomString(Key + story, place.ToString());
        player.SaveLocalData().Forget();
    }

    /// <summary>The next time it begins at its beginning.</summary>
    public static void ForgetStoryPlace(this PlayerDataService player, string story)
    {
        if (player.LocalSaveData?.EraseCustomString(Key + story) == true)
            player.SaveLocalData().Forget();
    }
}

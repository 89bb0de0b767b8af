using Nightlore.Engine;

namespace Nightlore;

/// <summary>The place and the people of the episode that the player has just read.</summary>
public sealed class LastEpisodeScene : Component
{
    [Authored] private AssetTemplateEvent scene = null!;
    [Inject] private EventsService? events;

    protected override void OnStarted() => scene.ChangeObjectForAddress(events?.LastWatchedEpisode?.SceneAddress);
}

using Duskmere;

namespace Nightlore;

/// <summary>Deeds that the game counts itself, since only it sees them. They are sent to the server once all training is sent.</summary>
public interface IClientSideLifetimeCounters
{
    void IncrementClientSideLifetimeAchievement(GameRequest? request, GameResponse? response);
    Task NotifyClientSideLifetimeCounters();
    void ResetClientSideLifetimeCounters();
}

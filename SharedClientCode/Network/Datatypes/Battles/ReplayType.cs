/*
 * Tells which kind of fight a ReplayDesc records; Arena is the default value.
 */
namespace Duskmere;

public enum ReplayType
{
    Arena,
    Event,
    War,
    ClusterArena,
}

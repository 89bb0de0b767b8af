/*
 * Lists the states of the cluster arena; an unset value reads as Open, which is 0.
 */
namespace Duskmere;

public enum ClusterArenaState
{
    Open,
    Ranking,
    Recess,
    EndDay,
}

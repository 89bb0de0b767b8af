/*
 * Lists a shard's states; an unset ShardConfig.State is Closed, the zero value.
 */
namespace Duskmere;

public enum ShardState
{
    Closed,
    Open,
    New,
}

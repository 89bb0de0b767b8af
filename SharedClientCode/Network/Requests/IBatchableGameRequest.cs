namespace Duskmere;

/// <summary>Can be merged with a later request of its kind, as long as it isn't sent.</summary>
public interface IBatchableGameRequest
{
    void MergeRequest(IBatchableGameRequest? otherBatchable);
}

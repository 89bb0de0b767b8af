namespace Duskmere;

/// <summary>Can take in what a later request of its kind asks for, as long as it is not sent.</summary>
public interface IBatchableGameRequest
{
    void MergeRequest(IBatchableGameRequest? otherBatchable);
}

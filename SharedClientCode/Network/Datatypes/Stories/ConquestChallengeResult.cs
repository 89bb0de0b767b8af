/*
 * Reports how one conquest stage ended.
 */
namespace Duskmere;

public sealed class ConquestChallengeResult
{
    public string? StageName { get; set; }
    public ConquestStageType StageType { get; set; }
    public bool Success { get; set; }
    /// <summary>
    /// Null means no score, which differs from a score of 0.
    /// </summary>
    public int? Score { get; set; }
}

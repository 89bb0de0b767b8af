/*
 * Reports claimed affinity rewards and story progress after a call; either dictionary may be null.
 */
namespace Duskmere;

/// <summary>Everything by character.</summary>
public sealed class CharacterStoryIncidental : Incidental
{
    public Dictionary<string, List<int>>? AffinityRewardClaims { get; set; }
    public Dictionary<string, StoryChatProgress>? StoryProgress { get; set; }
}

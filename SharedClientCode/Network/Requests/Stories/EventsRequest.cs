namespace Duskmere;

/// <summary>Each member that is set is one action or question.</summary>
public sealed class EventsRequest : TimestampCacheableRequest
{
    public bool ConquestDetails { get; set; }
    public bool ActiveEventDetails { get; set; }
    public bool ListEventFamilies { get; set; }
    public int? ChallengeEventFloors { get; set; }
    public bool ChallengeConquest { get; set; }
    public ConquestChallengeResult? SubmitConquestChallengeResult { get; set; }
    public ConquestInvestigate? ConquestInvestigate { get; set; }
    public bool StoryInvestigate { get; set; }
    public bool ClaimEventFamilyRewards { get; set; }
    public string? UnlockArchivedEventFamily { get; set; }
    public List<string>? UnlockArchivedEvent { get; set; }
    public string? WatchedEvent { get; set; }
    public string? WatchedEventFamily { get; set; }
    public bool ClaimWatchedEventRewards { get; set; }

    /// <summary>How many refills to buy.</summary>
    public int RefillConquestInvestigate { get; set; }
}

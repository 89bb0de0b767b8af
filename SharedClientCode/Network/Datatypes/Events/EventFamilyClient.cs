namespace Duskmere;

/// <summary>A season of story events.</summary>
public sealed class EventFamilyClient
{
    public string Name { get; set; } = null!;
    public string Template1 { get; set; } = null!;
    public string Template2 { get; set; } = null!;

    /// <summary>Event points to the package that they earn.</summary>
    public Dictionary<int, string>? PointRewards { get; set; }

    /// <summary>Names of content of any kind.</summary>
    public List<string>? FeaturedRewards { get; set; }

    public List<string>? RaidChibis { get; set; }
    public string? RaidPackage { get; set; }
    public long Start { get; set; }

    /// <summary>Episodes can be played until then.</summary>
    public long SoftStop { get; set; }

    /// <summary>The preview begins.</summary>
    public long SoftStart { get; set; }

    public bool IsPreview { get; set; }

    /// <summary>A second track of rewards.</summary>
    public Dictionary<int, string>? PointPayouts { get; set; }

    /// <summary>By character.</summary>
    public Dictionary<string, StoryEventStatContribution>? CharBonuses { get; set; }

    public Dictionary<string, StoryEventStatContribution>? PostCardBonuses { get; set; }
    public List<EventClient>? Events { get; set; }
    public bool DisableComments { get; set; }

    public bool IsInPreview(long now) => IsPreview || (now > SoftStart && now < Start);
}

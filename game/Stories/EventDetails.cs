using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One episode as lists show it.</summary>
public sealed partial class EventDetails(EventClient client, EventFamilyDetails family, int number, bool isLocked, bool isWatched) : ObservableModel
{
    /// <summary>What the first reading pays; none until the server has told it.</summary>
    [ObservableProperty] private PackagePayout? reward;

    public string Name => client.Name;
    public string FamilyName => family.Name;
    public EventFamilyDetails EventFamilyDetails => family;

    /// <summary>The first is 1.</summary>
    public long EpisodeNumber => number;

    public bool IsLocked => isLocked;
    public bool IsWatched => isWatched;
    public bool New => !isWatched && !isLocked;
    public bool IsOpen => !isLocked;
    public string TitleKey => "Title" + Name;
    public string SubtitleKey => Name + "Subtitle";
    public string ReadKey => isWatched ? "StoryHubAgain" : "StoryHubRead";

    /// <summary>The name of the cell that shows it.</summary>
    public string? Template => client.Template;

    public string? Package => client.Package;

    public static List<EventDetails> ToList(EventFamilyDetails? family, Dictionary<string, HashSet<string>> watched, Dictionary<string, HashSet<string>> unlocked)
    {
        if (family is null)
            return [];
        var (seen, open) = (watched.GetValueOrDefault(family.Name) ?? [], unlocked.GetValueOrDefault(family.Name) ?? []);
        return [.. family.Events.Select((x, i) => new EventDetails(x, family, i + 1, !open.Contains(x.Name), seen.Contains(x.Name)))];
    }
}

using System.Diagnostics.CodeAnalysis;

namespace Duskmere;

/// <summary>All that can be built on the campus, and what it costs and brings. Amounts are numbers with letters, such as "12a".</summary>
public sealed class Campus
{
    public const string FileName = "Campus.json";

    public Dictionary<string, CampusClassroom> Classrooms { get; set; } = [];
    public Dictionary<string, CampusPlayroom> Playrooms { get; set; } = [];
    public Dictionary<string, CampusObject> Objects { get; set; } = [];
    public Dictionary<string, CampusReport> Reports { get; set; } = [];

    /// <summary>The equipment that students find, in order, for every four floors of the tower.</summary>
    public List<List<string>> AccessoryTiersAndOrder { get; set; } = [];

    public Dictionary<string, CampusFastForwardTicket> FastForwardTickets { get; set; } = [];

    /// <summary>Packages, by the level of all buildings together that earns them.</summary>
    public SortedDictionary<int, string> CampusFacilityLevelMilestones { get; set; } = [];

    public List<CampusCampaign> Campaigns { get; set; } = [];
    public List<CampusConversation> Conversations { get; set; } = [];

    public bool IsClassroom(string name) => Classrooms.ContainsKey(name);

    public bool IsPlayroom(string name) => Playrooms.ContainsKey(name);

    public bool IsObject(string name) => Objects.ContainsKey(name);

    public bool TryGetBuilding(string name, [NotNullWhen(true)] out CampusBuilding? building)
    {
        building = Classrooms.GetValueOrDefault(name) ?? Playrooms.GetValueOrDefault(name) ?? (CampusBuilding?)Objects.GetValueOrDefault(name);
        return building != null;
    }

    /// <summary>Sets each record's name to its key.</summary>
    public void NameRecords()
    {
        foreach (var (name, record) in Classrooms) record.Name = name;
        foreach (var (name, record) in Playrooms) record.Name = name;
        foreach (var (name, record) in Objects) record.Name = name;
        foreach (var (name, record) in Reports) record.Name = name;
    }
}

namespace Duskmere;

/// <summary>Written with inspiration about one classroom; all classrooms bring more with each.</summary>
public sealed class CampusReport
{
    public string Name { get; set; } = "";
    public float BaseBoost { get; set; }
    public float PerLevelIncrease { get; set; }
    public string Classroom { get; set; } = "";
    public string BaseUpgradeCost { get; set; } = "0";
    public string IconAddress => "Report_" + Name;
}

public sealed class CampusFastForwardTicket
{
    public long CapitalInspoMinutes { get; set; }
    public long ResourceHours { get; set; }
}

/// <summary>How many talks a character has to offer.</summary>
public sealed class CampusConversation
{
    public string Character { get; set; } = "";
    public int Count { get; set; }
}

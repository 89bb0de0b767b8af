using Brindle.Battle;

namespace Nightlore;

/// <summary>One character of a choice.</summary>
public class MenuMonster
{
    public Monster? Monster { get; set; }

    /// <summary>The one chosen now.</summary>
    public bool IsCurrent { get; set; }
    public bool IsAvailable { get; set; }
    public string Name => Monster?.Name ?? "";
}

/// <summary>A place that the home screen can show.</summary>
public sealed class MenuBackground(string name)
{
    public string Name { get; set; } = name;
    public string Address => Name;
    public string NameKey => Name;
    public bool IsCurrent { get; set; }
    public string Thumbnail => "HSS" + Name;
}

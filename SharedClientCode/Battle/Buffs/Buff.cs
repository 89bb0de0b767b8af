namespace Brindle.Battle;

/// <summary>A lasting change on a monster. Its components do the work.</summary>
public sealed class Buff : Model
{
    /// <summary>Names of buff components, in the order in which they act.</summary>
    public List<string>? Components { get; set; }

    public string? ApplyEffect { get; set; }
    public string? ApplyText { get; set; }
    public string? ApplyIcon { get; set; }

    /// <summary>Shown on the holder for as long as it holds the buff.</summary>
    public string? PassiveEffect { get; set; }

    /// <summary>In time units. Below 0 it never runs out.</summary>
    public int Duration { get; set; } = -1;

    /// <summary>A new buff replaces held ones of the same stack name.</summary>
    public string? StackName { get; set; }

    public string? BuffIcon { get; set; }
    public bool HideIconInBattle { get; set; }

    /// <summary>A monster condition: the icon shows only while the holder meets it.</summary>
    public string? ShowIconCondition { get; set; }

    public bool IsDebuff { get; set; }
    public List<string>? BuffDescriptions { get; set; }
    public List<string>? Tags { get; set; }
    public bool MakeSleep { get; set; }
    public bool AutoExpand { get; set; }

    public string DescriptionKey => Name + "Description";

    public BuffInstance CreateBuff()
    {
        var instance = new BuffInstance { ModelType = Name, DurationLeft = Duration };
        instance.CacheSingleton(this);
        return instance;
    }
}

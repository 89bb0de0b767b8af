using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>An effect that a skill's description speaks of.</summary>
public sealed partial class BattleSkillBuffDetailsModel : ObservableObject
{
    [ObservableProperty] private string? name;
    [ObservableProperty] private string? description;
    [ObservableProperty] private string? buffIcon;
    [ObservableProperty] private bool autoExpand;

    /// <summary>Empty texts for an effect that there isn't.</summary>
    public static BattleSkillBuffDetailsModel CreateFromBuff(Buff? buff) => buff is null
        ? new() { Name = "", Description = "", BuffIcon = "" }
        : new() { Name = buff.NameKey, Description = buff.DescriptionKey, BuffIcon = buff.BuffIcon, AutoExpand = buff.AutoExpand };
}

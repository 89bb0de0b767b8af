/*
 * Extends a skill's details with damage type and buffs, and derives flags and a text key from them
 * on each read.
 */
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A skill with all that is worth knowing before a character is trained for it.</summary>
public sealed partial class TrainingSkillDetailsModel : BattleSkillDetailsModel
{
    /// <summary>
    /// Replacing the array also announces HasBuffs; the plain properties below announce nothing
    /// when set.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBuffs))] private BattleSkillBuffDetailsModel[]? buffDetails;

    public Color TargetIconColor { get; set; }
    public DamageType DamageType { get; set; }
    public bool HideTargeting { get; set; }
    public bool AutoExpand { get; set; }
    /// <summary>
    /// DamageType.Physical gives "PhysicalDamage".
    /// </summary>
    public string DamageTypeKey => DamageType + "Damage";
    public bool IsPhysical => DamageType == DamageType.Physical;
    public bool IsMagical => DamageType == DamageType.Magical;
    public bool IsHarmless => !IsPhysical && !IsMagical;
    /// <summary>
    /// False for null and for an empty array.
    /// </summary>
    public bool HasBuffs => BuffDetails is { Length: > 0 };
}

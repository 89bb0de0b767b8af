using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A skill with all that is worth knowing before a character is trained for it.</summary>
public sealed partial class TrainingSkillDetailsModel : BattleSkillDetailsModel
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBuffs))] private BattleSkillBuffDetailsModel[]? buffDetails;

    public Color TargetIconColor { get; set; }
    public DamageType DamageType { get; set; }
    public bool HideTargeting { get; set; }
    public bool AutoExpand { get; set; }
    public string DamageTypeKey => DamageType + "Damage";
    public bool IsPhysical => DamageType == DamageType.Physical;
    public bool IsMagical => DamageType == DamageType.Magical;
    public bool IsHarmless => !IsPhysical && !IsMagical && !HasOwnSign;

    /// <summary>Lasting effects may have a picture of their own. Whatever aims at somebody wears the sign of its damage.</summary>
    public string? OwnSign => TargetIcon is null ? SkillIcon : null;
    public bool HasOwnSign => !string.IsNullOrEmpty(OwnSign);
    public bool ShowsTargets => !string.IsNullOrEmpty(TargetIcon) && !HideTargeting;
    public bool HasBuffs => BuffDetails is { Length: > 0 };
}

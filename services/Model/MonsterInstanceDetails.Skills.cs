/*
 * Turns the skills named in the character's record into panels. Each name is looked up in the
 * provider and passes through DescribeAbility or DescribeBuff, and both list the buffs they
 * mention through DescribeBuffs. Active and passive panels are kept after the first read, and the
 * damage properties are answered from the active ones. GetTargetting works out the icon, colour
 * and number that an ability's panel shows.
 */
using System.Globalization;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The character's skills as panels, and what kind of damage they do. Built once: awakening changes only the unique skill.</summary>
public sealed partial class MonsterInstanceDetails
{
    public const string TargetAllAddress = "Icon_battleTargetAmount001";
    public const string TargetOneAddress = "Icon_battleTargetAmount002";

    private const int AllTargets = 4;

    public static readonly Color TargetEnemyColor = SideColors.Foe;
    public static readonly Color TargetAllColor = SideColors.Friend;
    public static readonly Color TargetFriendly = new(1, 1, 1);

    private static readonly Color noTargetColor = new(0.5f, 0.5f, 0.5f);

    private TrainingSkillDetailsModel[]? passiveSkills;

    public TrainingSkillDetailsModel[] ActiveSkills
    {
        // An unknown ability leaves an empty panel in its place, so positions match the names in
        // the record.
        get => field ??= [.. (Monster.ActiveSkills ?? []).Select(x => DescribeAbility(cacheProvider.Get<Ability>(x)))];
        set;
    }

    /// <summary>
    /// Unknown buffs are dropped here, so there may be fewer panels than names.
    /// </summary>
    public TrainingSkillDetailsModel[] PassiveSkills => passiveSkills ??=
        [.. (Monster.PassiveSkills ?? []).Select(cacheProvider.Get<Buff>).Where(static x => x is not null).Select(DescribeBuff)];

    public bool HasPassiveSkills => Monster.PassiveSkills is { Count: > 0 };
    public bool HasUniqueSkill => Monster.UniqueSkills is { Count: > 0 };
    /// <summary>
    /// Awakening is the index: 0 takes the first name. Ask HasUniqueSkill first, and keep one name
    /// in the record for each awakening a character can reach.
    /// </summary>
    public string UniqueSkillName => Monster.UniqueSkills![Awakening];
    public TrainingSkillDetailsModel UniqueSkill => HasUniqueSkill ? CreateTrainingSkillDetailForBuffName(UniqueSkillName) : new();
    public string UniqueSkillKey => Monster.UniqueSkillKey + Awakening.ToString(CultureInfo.InvariantCulture);

    /// <summary>That of the first ability that does any.</summary>
    public DamageType DamageType => Array.Find(ActiveSkills, static x => x.DamageType != DamageType.NoDamage)?.DamageType ?? DamageType.NoDamage;
    public bool IsPhysical => Array.Exists(ActiveSkills, static x => x.IsPhysical);
    public bool IsMagical => Array.Exists(ActiveSkills, static x => x.IsMagical);
    public bool IsMixed => IsPhysical && IsMagical;
    /// <summary>
    /// Without a mix, the first ability decides, even one that does no damage; DamageType looks
    /// past those.
    /// </summary>
    public string DamageTypeKey => IsMixed ? "MixedDamaged" : ActiveSkills.FirstOrDefault()?.DamageTypeKey ?? "";

    public TrainingSkillDetailsModel CreateTrainingSkillDetailForBuffName(string name) => DescribeBuff(cacheProvider.Get<Buff>(name));

    /// <summary>Whom an ability reaches, as an icon with a colour and a number.</summary>
    public (string Icon, Color Color, int Count, bool Hide) GetTargetting(Ability? ability)
    {
        if (ability is null)
            return ("", noTargetColor, 0, false);
        // An ability whose targeting record is missing is an error in the game data, so it stops
        // here rather than show a wrong icon.
        var targeting = cacheProvider.Get<BattleTargeting>(ability.Targeting ?? "")
            ?? throw new InvalidOperationException($"The ability \"{ability.Name}\" aims by \"{ability.Targeting}\", which there isn't.");
        // Flags for a whole group go before the counts, and the number is then 4 whatever the
        // counts say. If several flags are set, the friendly one decides the colour, then the
        // enemy one.
        if (targeting.TargetAll || targeting.TargetAllEnemy || targeting.TargetAllFriendly)
            return (TargetAllAddress, targeting.TargetAllFriendly ? TargetFriendly : targeting.TargetAllEnemy ? TargetEnemyColor : TargetAllColor,
                AllTargets, targeting.HideTargeting);
        // An ability that reaches both sides is shown by its enemies: 2 enemies and 1 friend give
        // the icon for many, the foe colour and 2.
        if (targeting.EnemyTargets >= 1)
            return (IconFor(targeting.EnemyTargets), TargetEnemyColor, targeting.EnemyTargets, targeting.HideTargeting);
        // With no targets on either side, the icon for one target stays, in white and with the
        // number 0.
        return targeting.FriendlyTargets >= 1
            ? (IconFor(targeting.FriendlyTargets), TargetAllColor, targeting.FriendlyTargets, targeting.HideTargeting)
            : (TargetOneAddress, TargetFriendly, 0, targeting.HideTargeting);

        static string IconFor(int targets) => targets == 1 ? TargetOneAddress : TargetAllAddress;
    }

    private TrainingSkillDetailsModel DescribeAbility(Ability? ability)
    {
        if (ability is null)
            return new();
        var (icon, color, count, hide) = GetTargetting(ability);
        return new()
        {
            Tu = ability.TUCost,
            Spirit = ability.SpiritCost,
            TeamSpirit = ability.TeamSpiritCost,
            Name = ability.NameKey,
            Description = ability.Name + "Description",
            SkillIcon = ability.Name,
            TargetIcon = icon,
            TargetIconColor = color,
            TargetCount = count,
            HideTargeting = hide,
            DamageType = ability.DamageType,
            AutoExpand = ability.AutoExpand,
            BuffDetails = DescribeBuffs(ability.BuffDescriptions),
        };
    }

    private TrainingSkillDetailsModel DescribeBuff(Buff? buff) => buff is null ? new() : new()
    {
        Name = buff.NameKey,
        Description = buff.DescriptionKey,
        SkillIcon = buff.BuffIcon,
        DamageType = DamageType.NoDamage,
        AutoExpand = buff.AutoExpand,
        BuffDetails = DescribeBuffs(buff.BuffDescriptions),
    };

    private BattleSkillBuffDetailsModel[] DescribeBuffs(List<string>? names) =>
        [.. (names ?? []).Select(x => BattleSkillBuffDetailsModel.CreateFromBuff(cacheProvider.Get<Buff>(x)))];
}

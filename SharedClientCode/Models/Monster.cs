namespace Brindle.Battle;

/// <summary>A character card. Several cards may show the same character of the story.</summary>
public sealed class Monster : Model
{
    public string? CharacterName { get; set; }

    /// <summary>Address of the moving figure.</summary>
    public string? LayeredModel { get; set; }

    /// <summary>What the character says on the home screen.</summary>
    public string? HomeScript { get; set; }

    public List<string>? ActiveSkills { get; set; }

    /// <summary>By skill, like the effects.</summary>
    public Dictionary<string, string>? ActiveSkillAnimations { get; set; }

    public Dictionary<string, string>? AbilityEffects { get; set; }
    public List<string>? PassiveSkills { get; set; }
    public List<string>? UniqueSkills { get; set; }
    public MonsterRarity Rarity { get; set; }
    public long Strength { get; set; }
    public long Vitality { get; set; }
    public long WillPower { get; set; }
    public long Intelligence { get; set; }
    public int Speed { get; set; }
    public Element Element { get; set; }

    /// <summary>The only kind of main accessory that the character wears.</summary>
    public AccessoryType AccessoryType { get; set; }

    public bool Visible { get; set; }
    public List<string>? SummonMonsters { get; set; }

    /// <summary>For each summoned monster, whether it takes over its summoner's progress and equipment.</summary>
    public List<bool>? SummonMonstersMatchSource { get; set; }

    public string? UniqueSkillKey { get; set; }

    /// <summary>The small figure and title of another card.</summary>
    public string? HSSOverride { get; set; }

    /// <summary>Who speaks for the character.</summary>
    public string? SystemVoiceOverrideName { get; set; }

    public override string NameKey => string.IsNullOrEmpty(CharacterName) ? base.NameKey : CharacterNameKey;

    public string CharacterNameKey => "Char" + CharacterName + "Name";

    public string TitleKey => Name + "Title";

    public string HSSTitleKey => HSSName + "Title";

    public string? SystemVoiceName => SystemVoiceOverrideName ?? CharacterName;

    public string GachaGetVoiceAddress => "GachaSSRGet_" + SystemVoiceName;

    public string GachaGetKey => Name + "GachaSSRGet";

    public string GachaIntroKey => Name + "GachaIntro";

    public string VoiceActorNameKey => CharacterName + "VA";

    public string FaceThumbnail => "HSSFace_" + CharacterName;

    public string ChibiThumbnail => "HSS" + HSSName;

    public string ElementAddress => $"CommonUIAtlas[Icon_Element{Element}]";

    public string FrameAddress => Rarity == MonsterRarity.R ? "Frame_R" : "Frame_SR";

    public string MainTypeName => AccessoryType.ToString();

    public string PerfumeTypeName => nameof(SubAccessoryType.Perf);

    public string BrocTypeName => nameof(SubAccessoryType.Broc);

    public string EmptyMainAccessoryThumbnailAddress => "no-" + MainTypeName.ToLowerInvariant();

    private string HSSName => string.IsNullOrEmpty(HSSOverride) ? Name : HSSOverride;
}

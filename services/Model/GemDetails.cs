/*
 * Joins a gem with the stat preset found under the gem's name: stat and amount come from the
 * preset, while type, family, level and icons come from the gem itself.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A gem in a socket, as screens show it.</summary>
public sealed class GemDetails(Gem gem, IBattleStatPresetProvider presets)
{
    /// <summary>
    /// Looked up once, so reading the stat costs no further search.
    /// </summary>
    private readonly GemStatPreset preset = presets.GetGemPreset(gem.Name);

    public BattleStats Stat => preset.Stat;
    public string StatName => Stat.ToString();
    public string StatNameKey => StatName;
    public string StatNameShortKey => StatName + "Short";
    public string StatIconAsset => StatName;
    public long StatValue => preset.Amount;
    public GemType Type => gem.Type;
    public string FamilyName => gem.FamilyName;
    public int Level => gem.Level;
    public string Icon => gem.Icon;
    public string FullSizeImage => gem.FullSizeImage;
    public bool IsAtMaxLevel => Level >= Tables.MAX_GEM_LEVEL;
}

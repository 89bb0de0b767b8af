/*
 * Makes sample things to choose from out of the catalogue and opens each picker screen with them.
 * The pages at the top build a PickerSamples from the services for each opening and pass its lists
 * as arguments, in the order the screen expects. Levels, awakenings and similar values follow from
 * the position in the list, so they vary but are the same every time.
 */
using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("CharacterPicker", "Screens")]
public sealed class CharacterPickerPage() : ScreenPage("CharacterPicker", x => [PickerSamples.From(x).Characters(64), null, "TrainingCharacterSelectTitle"]);

[Gallery("AccessoryPicker", "Screens")]
public sealed class AccessoryPickerPage() : ScreenPage("AccessoryPicker", x => [PickerSamples.From(x).Accessories(), null]);

/// <summary>
/// No owner is given, either to the screen or to the cards.
/// </summary>
[Gallery("PostCardPicker", "Screens")]
public sealed class PostCardPickerPage() : ScreenPage("PostCardPicker", x => [null, PickerSamples.From(x).PostCards(null), null]);

[Gallery("SpiritPicker", "Screens")]
public sealed class SpiritPickerPage() : ScreenPage("SpiritPicker", x => [PickerSamples.From(x).Spirits(), null]);

[Gallery("TrainingSpiritPicker", "Screens")]
public sealed class TrainingSpiritPickerPage() : ScreenPage("TrainingSpiritPicker", x => [PickerSamples.From(x).Spirits(), null]);

/// <summary>
/// The last argument is the set of families already worn, here the one of the first gem.
/// </summary>
[Gallery("GemPicker", "Screens")]
public sealed class GemPickerPage() : ScreenPage("GemPicker", x => [PickerSamples.From(x).Gems(), 0, null, PickerSamples.From(x).WornFamilies()]);

[Gallery("SnapshotPicker", "Screens")]
public sealed class SnapshotPickerPage() : ScreenPage("SnapshotPicker", x => [PickerSamples.From(x).Snapshot(), null]);

/// <summary>
/// Fighter gives the character 9,120 Hp against a cached HP of 12,400 and up to three buffs that
/// have an icon, so the bar and the icons have something to show.
/// </summary>
[Gallery("CharacterSheet", "Screens")]
public sealed class CharacterSheetPage() : ScreenPage("CharacterSheet", x => [PickerSamples.From(x).Fighter("CharWesAcademy")]);

/// <summary>Something of everything, to choose from.</summary>
public sealed class PickerSamples(IModelMultiContainerProvider catalogue)
{
    /// <summary>
    /// The same player rank for all samples that take one.
    /// </summary>
    private const int Rank = 40;

    public static PickerSamples From(IComponentContext services) => new(services.Resolve<IModelMultiContainerProvider>());

    /// <summary>Every ninth one is busy.</summary>
    public List<MonsterInstanceDetails> Characters(int count)
    {
        // Copied into an array so that the catalogue is filtered once, and not again for each
        // index.
        Monster[] people = [.. People()];
        // People repeat once the count exceeds their number. Levels stay within 1 to 60 and jump
        // about: 1, 38, 15, 52 for the first four. An empty catalogue makes the modulo throw.
        return [.. Enumerable.Range(0, count).Select(i => new MonsterInstanceDetails(
            Rank, new() { ModelType = people[i % people.Length].Name, Xp = Tables.CharXpAtLevel(1 + i * 37 % 60),
                LimitBreak = 2, Awakening = i % 5 }, catalogue)
        {
            // Hits positions 4, 13, 22 and so on, seven of the first 64.
            SelectionError = i % 9 == 4 ? "AlreadyInCamp" : null,
            AllowErrorBypass = true,
        })];
    }

    /// <summary>
    /// Main accessories come first, then sub accessories, each group counting its stat track from 0
    /// again. The name doubles as the ID, which tells the entries apart as long as the names
    /// differ.
    /// </summary>
    public ListModel<AccessoryInstanceDetails> Accessories() => new([
        .. catalogue.GetAll<Accessory>()
            .Select((x, i) => new MainAccessoryInstanceDetails(Rank, null, new() { ModelType = x.Name, ID = x.Name, BattleStatTrackIndex = i % 4 }, catalogue)),
        .. catalogue.GetAll<SubAccessory>()
            .Select((x, i) => new SubAccessoryInstanceDetails(Rank, null, new() { ModelType = x.Name, ID = x.Name, BattleStatTrackIndex = i % 4 }, catalogue)),
    ]);

    /// <summary>
    /// The owner is passed to every card and may be null. Awakening cycles through 0 to 4 and the
    /// stat track through 0 to 3.
    /// </summary>
    public List<PostCardInstanceDetails> PostCards(MonsterInstanceDetails? owner) =>
        [.. catalogue.GetAll<PostCard>().Select((x, i) => new PostCardInstanceDetails(Rank, owner,
            new PostCardInstance { ModelType = x.Name, Awakening = i % 5, BattleStatTrackIndex = i % 4 }, catalogue))];

    public ListModel<SpiritInstanceDetails> Spirits() =>
        new([.. catalogue.GetAll<Spirit>()
            .Select(x => new SpiritInstanceDetails(null, new() { ModelType = x.Name, ID = x.Name, Spirit = x }, catalogue.BattleStatsProvider))]);

    public ListModel<Gem> Gems() => new([.. catalogue.GetAll<Gem>()]);

    /// <summary>
    /// Takes the family of the first gem, so at least one entry in the list of Gems belongs to it.
    /// Throws if the catalogue has no gems.
    /// </summary>
    public HashSet<string> WornFamilies() => [catalogue.GetAll<Gem>().First().FamilyName];

    public List<MonsterSnapshotDetails> Snapshot() =>
        [.. People().Select(static (x, i) => new MonsterSnapshotDetails(new() { Type = x.Name, Awk = i % 5 }, x))];

    /// <summary>Returns a character in the middle of a fight.</summary>
    public BattleMonsterInstance Fighter(string name) => BattleMonsterInstance.FromData(new()
    {
        Mi = new() { ModelType = name },
        Buffs = [.. catalogue.GetAll<Buff>().Where(static x => x is { HideIconInBattle: false, BuffIcon.Length: > 0 }).Take(3)
            .Select(static x => new BuffInstanceData { ModelType = x.Name, ShowIconConditionMet = true })],
        CachedBattleStats = new() { [BattleStats.HP] = 12_400 },
        Hp = 9_120,
    });

    /// <summary>
    /// Only visible monsters with a character name; the pattern also leaves out a null name.
    /// Evaluated afresh each time it is enumerated.
    /// </summary>
    private IEnumerable<Monster> People() => catalogue.GetAll<Monster>().Where(static x => x is { Visible: true, CharacterName.Length: > 0 });
}

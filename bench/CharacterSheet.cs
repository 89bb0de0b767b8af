using System.Globalization;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>
/// Prints a character in full equipment: stats, power, and the price and effect of each possible improvement.
/// Arguments: [CHARACTER] [--rank N] [--content FOLDER].
/// </summary>
public static class CharacterSheet
{
    private const string Usage = "sheet [CHARACTER] [--rank N] [--content FOLDER]";

    public static int Run(string[] args)
    {
        var (name, rank, folder) = ("CharWesAcademy", 100, "content/data/Prd6");
        for (var i = 0; i < args.Length; i++)
        {
            var isLast = i + 1 == args.Length;
            if (args[i] == "--content" && !isLast) folder = args[++i];
            else if (args[i] == "--rank" && !isLast && int.TryParse(args[i + 1], out rank) && rank >= 1 && rank <= Tables.MAX_RANK) i++;
            else if (!args[i].StartsWith('-')) name = args[i];
            else return Fail($"{Usage}\nA rank is 1 to {Tables.MAX_RANK}.");
        }

        try
        {
            var content = new ContentFolder(folder);
            if (content.Get<Monster>(name) is not { } monster)
                return Fail($"There is no character \"{name}\". There are: {string.Join(", ", content.GetAll<Monster>().Select(x => x.Name))}");

            Print(SampleCharacter.Equip(monster, rank, content), rank, content);
            return 0;
        }
        catch (ContentException mistake)
        {
            return Fail(mistake.Message);
        }
    }

    private static void Print(MonsterInstance character, int rank, ContentFolder content)
    {
        var presets = content.BattleStatsProvider;
        var monster = character.Monster!;
        Console.WriteLine($"{monster.Name}   {monster.Rarity} {monster.Element}   for a player of rank {rank}");
        Console.WriteLine(
            $"  level {Tables.CharLevel(character.Xp)} of {Tables.MaxCharacterLevel(character.LimitBreak)}, "
            + $"{character.LimitBreak} of {Tables.MaxLimitBreaks(monster.Rarity)} limit breaks, "
            + $"{character.Awakening} of {Tables.MAX_AWAKENING} awakenings, "
            + $"potential {Number(character.Potential)} of {Number(character.CurrentMaxPotential(rank))}");

        Console.WriteLine("\nWears");
        foreach (var item in ItemsOf(character))
        {
            Console.WriteLine(
                $"  {item.ModelType,-24} level {item.GetStatPreset(presets).Level}, peculiarity {item.PeculiarityRank}, "
                + $"history {item.HistoryLevel}, arcane {item.ArcaneLevel}, gems: {string.Join(", ", item.Gems ?? [])}");
        }

        foreach (var spirit in character.Spirit!)
        {
            if (spirit != null)
                Console.WriteLine($"  {spirit.ModelType,-24} level {Tables.SpiritLevel(spirit.Xp, spirit.Spirit!.Rarity)}, {spirit.Spirit.Stat}");
        }

        Console.WriteLine("\nStats");
        var stats = character.CalculateBattleStats(rank, presets, null, 0, 0f, 1f);
        foreach (var (stat, value) in stats) Console.WriteLine($"  {stat,-14}{Number(value),12}");
        var power = MonsterInstance.Power(stats);
        Console.WriteLine($"  {"Power",-14}{Number(power),12}");

        Console.WriteLine("\nNext steps");
        foreach (var step in NextStep.For(character, rank, presets))
        {
            var improved = character.DeepClone();
            var gain = step.Apply(improved) ? $"+{Number(improved.Power(rank, presets, null, 0, 0f) - power)}" : "not yet";
            Console.WriteLine($"  {step.Name,-34}{gain,14}   {(gain[0] == '+' ? Describe(step.Cost()) : "")}");
        }
    }

    private static IEnumerable<CommonEquipable> ItemsOf(MonsterInstance character)
    {
        List<CommonEquipable?> items = [character.PostCard, character.MainAccessory, .. character.SubAccessories!];
        return items.OfType<CommonEquipable>();
    }

    private static string Describe(PackagePayout cost)
    {
        var parts = (cost.Currency ?? []).Select(x => (x.Key, x.Value))
            .Concat((cost.ImproveItems ?? []).Select(x => (x.Key.ToString(), (long)x.Value)))
            .Concat((cost.Tickets ?? []).Select(x => (x.Key, (long)x.Value)))
            .Concat((cost.Recipes ?? []).Select(x => (x.Key, (long)x.Value)))
            .Concat((cost.AwkTokens ?? []).Select(x => (x.Key + " token", (long)x.Value)))
            .Concat((cost.MaestroBrushTokens ?? []).Select(x => (x.Key + " brush", (long)x.Value)))
            .Where(x => x.Item2 != 0)
            .Select(x => $"{Number(x.Item2)} {x.Item1}");
        return string.Join(", ", parts);
    }

    private static string Number(long value) => value.ToString("N0", CultureInfo.InvariantCulture);

    private static int Fail(string message)
    {
        Console.Error.WriteLine(message);
        return 2;
    }

    /// <summary>An improvement that is applied to a copy of the character, to see its effect.</summary>
    private sealed record NextStep(string Name, Func<PackagePayout> Cost, Func<MonsterInstance, bool> Apply)
    {
        public static IEnumerable<NextStep> For(MonsterInstance character, int rank, IBattleStatPresetProvider presets)
        {
            var seeds = new ImproveCharacterRequest { XpToSpend = Math.Max(Tables.CharTillLevel(character.Xp), 1) };
            yield return OfCharacter("Level", character, seeds);
            yield return OfCharacter("Limit break", character, new() { LimitBreaksToAdd = 1 });
            yield return OfCharacter("Awakening", character, new() { AwkToAdd = 1 });

            foreach (var trainingClass in Enum.GetValues<PotentialTrainingClass>())
            {
                var training = new ImproveCharacterPotentialRequest { TrainingClass = trainingClass };
                yield return new($"Training {trainingClass}", () => Tables.CostToImproveCharacterPotential(training), x => x.ApplyChange(training, rank));
            }

            if (character.PostCard is { } card)
            {
                foreach (var (name, request) in Improvements<ImprovePostCardRequest>(x => x.BattleStatTrackIndexToAdd = 1))
                    yield return new($"{card.ModelType} {name}", () => Tables.CostToImprovePostCard(card, request, presets),
                        x => x.PostCard!.ApplyChange(request, rank, presets));
            }

            if (character.MainAccessory is { } accessory)
            {
                foreach (var (name, request) in Improvements<ImproveAccessoryRequest>(x => x.BattleStatIndexToAdd = 1))
                    yield return new($"{accessory.ModelType} {name}", () => Tables.CostToImproveAccessory(accessory, request, presets),
                        x => x.MainAccessory!.ApplyChange(request, rank, presets));
            }

            for (var i = 0; i < character.SubAccessories!.Length; i++)
            {
                if (character.SubAccessories[i] is not { } sub) continue;

                var slot = i;
                foreach (var (name, request) in Improvements<ImproveSubAccessoryRequest>(x => x.BattleStatIndexToAdd = 1))
                    yield return new($"{sub.ModelType} {name}", () => Tables.CostToImproveSubAccessory(sub, request, presets),
                        x => x.SubAccessories![slot]!.ApplyChange(request, rank, presets));
            }
        }

        private static NextStep OfCharacter(string name, MonsterInstance character, ImproveCharacterRequest request) =>
            new(name, () => Tables.CostToImproveCharacter(character, request), copy => Try(copy, request));

        private static bool Try(MonsterInstance character, ImproveCharacterRequest request)
        {
            try
            {
                character.ApplyChange(request);
                return true;
            }
            catch (InvalidOperationException)
            {
                // The character is at a limit.
                return false;
            }
        }

        private static IEnumerable<(string Name, T Request)> Improvements<T>(Action<T> climb)
            where T : ImproveCommonHeldItemRequest, new()
        {
            var level = new T();
            climb(level);
            return [("level", level), ("history", new() { HistoryLevelsToAdd = 1 }), ("arcane", new() { ArcaneLevelsToAdd = 1 }),
                ("peculiarity", new() { PeculiarityRanksToAdd = 1 })];
        }
    }
}

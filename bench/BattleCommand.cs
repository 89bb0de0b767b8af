/*
 * Reads the arguments, then takes one of three ways: many fights through FightTrial, one fight
 * between sample lineups, or one from a file. Both single fights end in Show, which runs the
 * battle and prints its report. The exit code is 0 for success, 1 if a fight gets stuck or the
 * trial fails, and 2 for input that Refuse turns down.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>
/// <c>battle [FILE] [--seed N]</c> fights one battle and prints it turn by turn; <c>battle --count N</c> fights many and
/// looks for faults.
/// </summary>
public static class BattleCommand
{
    public static int Run(string[] args)
    {
        string? file = null;
        int? seed = null;
        var count = 0;
        for (var i = 0; i < args.Length; i++)
        {
            if (args[i] is "--seed" or "--count")
            {
                // The length is checked first, so that an option at the very end doesn't read past
                // the array. A seed may be negative, a count may not even be 0.
                if (i + 1 == args.Length || !int.TryParse(args[i + 1], out var number) || (args[i] == "--count" && number < 1))
                {
                    return Refuse($"{args[i]} needs a whole number");
                }

                // The increment skips the number: with "--seed" at 0, i becomes 1 here, and the
                // loop goes on at 2.
                if (args[i++] == "--seed")
                {
                    seed = number;
                }
                else
                {
                    count = number;
                }
            }
            else if (args[i].StartsWith('-') || file != null)
            {
                return Refuse($"can't use \"{args[i]}\"");
            }
            else
            {
                file = args[i];
            }
        }

        var content = SampleFights.OpenContent();
        // A count takes precedence over a file, which then isn't opened.
        if (count > 0)
        {
            return new FightTrial(content, seed ?? 0).Run(count) ? 0 : 1;
        }

        // The same seed makes the sample lineups and runs their fight, so one number repeats both.
        // For a file it stays null if not given, so that the file's own seed can count.
        return file == null ? Show(content, SampleFights.Make(content, seed ?? 1), seed ?? 1) : ShowFile(content, file, seed);
    }

    private static int ShowFile(ContentFolder content, string file, int? seed)
    {
        FightFile fight;
        try
        {
            fight = ContentFile.Read<FightFile>(file, File.ReadAllText(file));
        }
        catch (Exception mistake) when (mistake is IOException or UnauthorizedAccessException or ContentException)
        {
            return Refuse(mistake.Message);
        }

        // Names are checked before the fight, so that a wrong one is told with its file. A missing
        // team counts as empty here and is refused below.
        foreach (var monster in (fight.Team1?.Lineup ?? []).Concat(fight.Team2?.Lineup ?? []))
        {
            if (monster?.ModelType == null || content.Get<Monster>(monster.ModelType) == null)
            {
                return Refuse($"{file}: there is no monster named \"{monster?.ModelType}\"");
            }
        }

        if (fight.Team1?.Lineup is not { Count: > 0 } || fight.Team2?.Lineup is not { Count: > 0 })
        {
            return Refuse($"{file} needs \"Team1\" and \"Team2\", each with a \"Lineup\"");
        }

        // Nobody gives commands here, so both teams play by themselves, whatever the file says.
        // IDs are filled in only where they are missing.
        fight.Team1.AI = fight.Team2.AI = true;
        fight.Team1.ID ??= "Team 1";
        fight.Team2.ID ??= "Team 2";
        return Show(content, (fight.Team1, fight.Team2), seed ?? fight.Seed);
    }

    private static int Show(ContentFolder content, (BattleLineup First, BattleLineup Second) lineups, int seed)
    {
        using var battle = Battle.Over(content);
        var report = new FightReport(battle);
        // Has to come before the start, as the report gathers the turns while StartBattle runs.
        battle.SetBattleView(report);
        try
        {
            battle.StartBattle(lineups.First, lineups.Second, seed);
        }
        catch (InvalidOperationException stuck)
        {
            // The turns before the failure explain more than its message alone.
            report.Print(Console.Out);
            Console.Error.WriteLine(stuck.Message);
            return 1;
        }

        report.Print(Console.Out);
        Console.WriteLine();
        // The digest sums up all packets of the fight in 16 hexadecimal digits, so two runs can be
        // compared at a glance.
        Console.WriteLine($"winner {battle.Winner ?? "nobody"} steps {battle.StepsRun} digest {PacketDigest.Of(report.Packets):x16}");
        return 0;
    }

    private static int Refuse(string reason)
    {
        Console.Error.WriteLine($"battle: {reason}");
        Console.Error.WriteLine("usage: battle [FILE] [--seed N] [--count N]");
        return 2;
    }
}

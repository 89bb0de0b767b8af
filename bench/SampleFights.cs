using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>Creates lineups at random from all the sample data. The same seed gives the same lineups.</summary>
public static class SampleFights
{
    public static ContentFolder OpenContent()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            var content = Path.Combine(folder.FullName, "content", "data", "Prd6");
            if (Directory.Exists(content))
            {
                return new ContentFolder(content);
            }
        }

        throw new DirectoryNotFoundException($"No content/data/Prd6 in or above {AppContext.BaseDirectory}");
    }

    public static (BattleLineup First, BattleLineup Second) Make(ContentFolder content, int seed)
    {
        var draw = new SubtractiveGenerator(seed);
        var summoned = content.GetAll<BuffComponent>().OfType<SummonMonsterBuffComponent>().Select(component => component.ModelType).ToList();
        var monsters = content.GetAll<Monster>().Where(monster => !summoned.Contains(monster.Name)).ToList();
        var strength = draw.Next(4);
        return (MakeLineup("Lamplight"), MakeLineup("Moonlight"));

        BattleLineup MakeLineup(string id)
        {
            var lineup = new BattleLineup([], id) { AI = true, PlayerRank = 20 + 30 * strength };
            var free = new List<Monster>(monsters);
            for (var size = 4 + draw.Next(5); size > 0; size--)
            {
                var monster = free[draw.Next(free.Count)];
                free.Remove(monster);
                lineup.Lineup!.Add(new MonsterInstance
                {
                    ModelType = monster.Name,
                    Xp = Tables.CharXpAtLevel(1 + 20 * strength + draw.Next(40)),
                    LimitBreak = strength,
                    Awakening = draw.Next(1 + strength),
                });
            }

            return lineup;
        }
    }
}

using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>Creates a half-trained character with the best equipment that the content has for it.</summary>
public static class SampleCharacter
{
    public static MonsterInstance Equip(Monster monster, int playerRank, ContentFolder content)
    {
        var presets = content.BattleStatsProvider;
        var limitBreaks = Tables.MaxLimitBreaks(monster.Rarity) / 2;
        var character = new MonsterInstance
        {
            ModelType = monster.Name,
            Monster = monster,
            LimitBreak = limitBreaks,
            Xp = Tables.CharXpAtLevel(Tables.MaxCharacterLevel(limitBreaks) - 5),
            Awakening = Tables.MAX_AWAKENING / 2,
        };
        character.Potential = character.CurrentMaxPotential(playerRank) / 4;

        var card = content.GetAll<PostCard>().OrderByDescending(x => x.LinkTarget == monster.Name).ThenByDescending(x => x.Rarity).FirstOrDefault();
        if (card != null) character.PostCard = Trained(new PostCardInstance { ModelType = card.Name, PostCard = card }, GemType.Main);

        var accessory = content.GetAll<Accessory>().Where(x => x.Type == monster.AccessoryType).MaxBy(x => x.Rarity);
        if (accessory != null)
            character.MainAccessory = Trained(new AccessoryInstance { ModelType = accessory.Name, ID = "1", Accessory = accessory }, GemType.Main);

        character.SubAccessories = [SubAccessoryOf(SubAccessoryType.Perf), SubAccessoryOf(SubAccessoryType.Broc)];
        character.Spirit =
        [
            .. content.GetAll<Spirit>()
                .OrderByDescending(x => x.Rarity)
                .Take(MonsterInstance.MAX_SPIRITS)
                .Select((x, i) => new SpiritInstance { ModelType = x.Name, ID = $"{i + 4}", Spirit = x, Xp = Tables.GetXPForSpiritLevel(10, x.Rarity) }),
        ];
        return character;

        SubAccessoryInstance? SubAccessoryOf(SubAccessoryType type)
        {
            var model = content.GetAll<SubAccessory>().Where(x => x.Type == type).MaxBy(x => x.Rarity);
            return model == null
                ? null
                : Trained(new SubAccessoryInstance { ModelType = model.Name, ID = $"{(int)type + 2}", SubAccessory = model }, GemType.Sub);
        }

        T Trained<T>(T item, GemType gems)
            where T : CommonEquipable
        {
            item.HistoryLevel = 10;
            item.ArcaneLevel = 8;
            item.PeculiarityRank = Math.Min(30, playerRank - 1);
            item.Gems = [.. content.GetAll<Gem>().Where(x => x.Type == gems && x.Level == 3).Take(MonsterInstance.MAX_GEMS_IN_ANYTHING).Select(x => x.Name)];

            // The highest level that the player's rank allows.
            var last = Tables.MaxEquipableLevel(item, presets);
            while (item.BattleStatTrackIndex < last
                && item.EquipableModel!.GetStatPreset(presets, item.BattleStatTrackIndex + 1).Level <= playerRank) item.BattleStatTrackIndex++;
            return item;
        }
    }
}

/*
 * Derives what screens show from the user, guild, currencies, collections and local save. Values
 * are worked out at each read and not kept here, so a change of experience or of a client variable
 * shows at the next read. While the user, guild or save is missing, reads fall back to zero, empty
 * text, null or a default. Menu choices are stored as text variables and turned into characters
 * and cards through the model container.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player as screens show it.</summary>
public sealed partial class PlayerDataService
{
    /// <summary>
    /// Used twice: when no character was chosen, and when the chosen one has no model.
    /// </summary>
    private const string DefaultMenuCharacter = "CharWesAcademy";

    public long Exp => User?.Exp ?? 0;
    public int Rank => GetRank();
    public int RankIndex => Rank - 1;
    public long EXPAtCurrentRank => Tables.HeroXpAtLevel(Rank);
    public long ExpToNextRank => Tables.HeroXpAtLevel(Rank + 1);
    /// <summary>
    /// The bar runs from the threshold of this rank to that of the next, not from zero.
    /// </summary>
    public float ExpFill => Fill(Exp, EXPAtCurrentRank, ExpToNextRank);
    public int MaxPlayerRank => jsonInvalidationService?.ClientConfig.MaxPlayerRank ?? 0;
    public bool IsAtMaxPlayerRank => Rank >= MaxPlayerRank;
    public float XpBonus => (User?.XpBonus ?? 0) / 100;

    public string CustomName => User?.CustomName ?? "";
    public string CustomMessage => User?.CustomMessage ?? "";
    public string PrivateName => User?.PrivateName ?? "";
    /// <summary>
    /// A stored 0 means that no month was set. Screens get 1 instead, which is a valid month.
    /// </summary>
    public int BirthMonth => User is { BirthMonth: not 0 } user ? user.BirthMonth : 1;
    public int BirthDay => User is { BirthDay: not 0 } user ? user.BirthDay : 1;
    /// <summary>
    /// Looks at the stored values, because BirthMonth and BirthDay turn 0 into 1 and could not tell
    /// an unset birthday.
    /// </summary>
    public bool BirthdayChangeFree => User is { BirthDay: 0, BirthMonth: 0 };
    public string Icon => User?.Icon ?? "";
    public string? IconAddress => User?.IconAddress;
    public MonsterRarity IconRarity => monsters.Get(Icon)?.Rarity ?? default;
    public Monster? FavoriteMob => monsters.Get(Icon) ?? monsters.Get(Constants.DEFAULT_FAVORITE);

    public long PaidStones => Currencies.GetValueOrDefault(Constants.PSTONES);
    public long FreeStones => Currencies.GetValueOrDefault(Constants.FSTONES);
    public long TotalStones => PaidStones + FreeStones;

    public int VipLevel => CommonUtils.VIPLevel(VipPoints);
    public int VipPointsAtCurrentLevel => CommonUtils.VIPPoints(VipLevel);
    /// <summary>
    /// Capped at the highest level. There, start and end are the same number, and VipFill becomes
    /// 1.
    /// </summary>
    public int VipPointsToNextLevel => CommonUtils.VIPPoints(Math.Min(VipLevel + 1, Tables.MAX_VIP_LEVEL));
    /// <summary>
    /// Counts from the start of the level, whereas VipShare counts from zero. With 150 points in a
    /// level from 100 to 200, this is 0.5 and VipShare is 0.75.
    /// </summary>
    public float VipFill => Fill(VipPoints, VipPointsAtCurrentLevel, VipPointsToNextLevel);

    /// <summary>For a bar: as much of it as the points say that are written beside it.</summary>
    public float VipShare => VipPoints < VipPointsToNextLevel ? (float)VipPoints / VipPointsToNextLevel : 1;

    /// <summary>
    /// Null without a uid, without a guild, or when the member list does not have the player.
    /// </summary>
    public GuildRole? UserGuildRole => Uid is { } uid ? Guild?.Members?.GetValueOrDefault(uid)?.Role : null;
    public string? Gid => Guild?.Gid;
    public long GuildXp => Guild?.Xp ?? 0;
    public int GuildLevel => Tables.GuildLevel(GuildXp);
    public int GuildMaxMemberCount => Tables.GuildMemberLimit(GuildLevel);
    public int Shard => User?.Shard ?? 0;
    public string ShardName => shardService.ShardName(Shard);
    public string? Cluster => clusterService.ClusterForShard(Shard);

    /// <summary>
    /// Null only when the default character has no model either.
    /// </summary>
    public Monster? MenuCharacterMob => monsters.Get(GetClientVariable(ClientVariable.MenuCharacter, DefaultMenuCharacter)) ?? monsters.Get(DefaultMenuCharacter);
    public string? MenuCharacter => MenuCharacterMob?.CharacterName is { } name ? Constants.MobNameShortToFull.GetValueOrDefault(name) : null;
    public string? MenuCharacterName => MenuCharacterMob?.Name;
    public string? HomeScreenLayeredModel => MenuCharacterMob?.LayeredModel;
    public string? MenuHomeScript => MenuCharacterMob?.HomeScript;
    /// <summary>
    /// Empty text stands for no card chosen, and is not looked up.
    /// </summary>
    public Monster? MenuCardMob => GetClientVariable(ClientVariable.MenuCard, "") is { Length: > 0 } card ? monsters.Get(card) : null;
    public string MenuCardName => MenuCardMob?.Name ?? "";
    public string MenuShowCard => GetClientVariable(ClientVariable.MenuShowCard, "0");
    public bool IsMenuShowCard => MenuShowCard == "1";
    /// <summary>
    /// Zero, or text that is not a number, shows the layered model; other numbers show the card.
    /// With "2", HomeScreenShowCard is true although IsMenuShowCard, which accepts only "1", is
    /// false.
    /// </summary>
    public bool HomeScreenShowLayeredModel => !int.TryParse(MenuShowCard, CultureInfo.InvariantCulture, out var shown) || shown == 0;
    public bool HomeScreenShowCard => !HomeScreenShowLayeredModel;
    public string? FavoriteMobNameShort => (IsMenuShowCard ? MenuCardMob : MenuCharacterMob)?.CharacterName;
    public string? FavoriteTeamName => MenuCharacter is { } character ? Constants.MobNameToTeam.GetValueOrDefault(character) : null;
    /// <summary>
    /// Cut to three characters; a shorter name stays whole, and a missing one stays null.
    /// </summary>
    public string? FavoriteTeamNameShort => FavoriteTeamName is { Length: > 3 } team ? team[..3] : FavoriteTeamName;
    public string MenuBackgroundName => GetClientVariable(ClientVariable.BackgroundName, "BG_default");
    public MenuBackground MenuBackground => new(MenuBackgroundName);
    public string MenuBackgroundThumbnail => "HSS" + MenuBackgroundName;
    public string? FishingCharacter => LocalSaveData?.GetClientVariable(ClientVariable.FishCharacter, null);

    public bool BagAutoSell
    {
        // The save holds the opposite, a switch that turns selling off. Without a save or a bag
        // entry, auto-sell therefore counts as on.
        get => LocalSaveData?.Bag is not { DisableAutoSell: true };
        set
        {
            // Without a save the change is lost, and an unchanged value causes no write.
            if (LocalSaveData is not { } save || value == BagAutoSell)
                return;
            (save.Bag ??= new()).DisableAutoSell = !value;
            // The write runs on its own, since a setter can't wait for it.
            SaveLocalData().Forget();
        }
    }

    public int GetRank() => GetRank(Exp);

    public int GetRank(long exp) => Tables.HeroLevel(exp);

    /// <summary>For trying things out: the server does not learn of it.</summary>
    public void OverridePlayerRank(int rank)
    {
        // Only the experience is set, to the threshold of the rank. Rank and the bar follow
        // because they are derived from it.
        if (User is { } user)
            user.Exp = Tables.HeroXpAtLevel(rank);
    }

    /// <summary>What people in stories call the player, also one who never told them a name.</summary>
    public string GetPlayerFirstName() =>
        PrivateName.Length > 0 ? PrivateName : CustomName.Length > 0 ? CustomName : host.Part<StringTables>().Get("UI", "StoryNewcomer");

    /// <summary>
    /// The fallback is passed on for a variable that is not set, and used again here when there is
    /// no save.
    /// </summary>
    public string GetClientVariable(ClientVariable variable, string otherwise) => LocalSaveData?.GetClientVariable(variable, otherwise) ?? otherwise;

    /// <summary>
    /// Hands out the instances without attaching their models, unlike the two methods after it.
    /// </summary>
    public IEnumerable<MonsterInstance> GetAllMonsterInstances() => MonsterData.Values;

    public IEnumerable<PostCardInstance> GetAvailablePostCards() => WithModels(PostCardData.Values, postCards);

    public IEnumerable<SpiritInstance> GetAvailableSpirits() => WithModels(SpiritData.Values, spirits);

    /// <summary>None when a character is missing that must not.</summary>
    public Dictionary<string, MonsterInstance>? GetMonsterInstancesDictionary(IEnumerable<string> types, bool allowMissing)
    {
        // Keyed by type, so a type asked for twice appears once.
        var found = new Dictionary<string, MonsterInstance>();
        foreach (var type in types)
        {
            if (MonsterData.TryGetValue(type, out var instance))
            {
                // Attaches the model before the instance is handed out.
                instance.CacheSingleton(monsters);
                found[type] = instance;
            }
            else if (!allowMissing)
            {
                // One gap discards the whole result, so the caller never mistakes part of a group
                // for all of it.
                return null;
            }
        }
        return found;
    }

    public int GetChestsAmount(string chest) => Chests.GetValueOrDefault(chest).Quantity;

    public ChestClient? GetChest(string chest) => Chests.GetValueOrDefault(chest).Chest;

    public bool TryGetMonsterInstance(string? uid, string modelType, [NotNullWhen(true)] out MonsterInstance? instance)
    {
        // Finds only the player's own characters; another uid gives false. The null check matters
        // before there is an account, when two missing uids would otherwise match.
        instance = uid is not null && uid == Uid ? MonsterData.GetValueOrDefault(modelType) : null;
        return instance is not null;
    }

    public void StoreMonsterInstance(string? uid, string modelType, MonsterInstance instance) => MonsterData[modelType] = instance;

    public long MonsterInstanceXPAtLevel(int level) => Tables.CharXpAtLevel(level);

    public int MonsterInstanceLevel(long xp, int levelOverride = 0) => Tables.CharLevel(xp, levelOverride);

    /// <summary>What a merge gives back, as a bundle: level 0 stands for fragments.</summary>
    public static PackagePayout GemsPackagePayout(Gem gem, IReadOnlyDictionary<int, int> counts) => Tables.GemsPackagePayout(gem, counts);

    /// <summary>
    /// Runs lazily: a model is attached when its instance is reached, and again with each new
    /// enumeration.
    /// </summary>
    private static IEnumerable<T> WithModels<T, M>(IEnumerable<T> instances, IModelContainerProvider<M> models) where T : IModelInstance<M> where M : Model
    {
        foreach (var instance in instances)
        {
            instance.CacheSingleton(models);
            yield return instance;
        }
    }

    /// <summary>
    /// Equal bounds count as full, which avoids dividing by zero. With 150 between 100 and 300 the
    /// result is 0.25. It is not clamped, so a value outside the bounds gives less than 0 or more
    /// than 1.
    /// </summary>
    private static float Fill(long value, long start, long end) => start == end ? 1 : (float)(value - start) / (end - start);
}

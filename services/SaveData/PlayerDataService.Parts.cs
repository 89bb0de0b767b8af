using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>All parts of the player in one class, for code that needs many. Other code uses single parts, such as <see cref="PlayerProfile"/>.</summary>
public sealed partial class PlayerDataService
{
    public const string RESTORE_CODE_PLAYERPREFS_KEY = PlayerSave.RestoreCodeKey;

    public string? Uid => profile.Uid;
    public string? Clid => LocalSaveData?.Clid;
    public string? RCode => profile.RCode;
    public UserDataIncidental? User => profile.User;
    public long Exp => profile.Exp;
    public int Rank => profile.Rank;
    public int RankIndex => Rank - 1;
    public long EXPAtCurrentRank => profile.EXPAtCurrentRank;
    public long ExpToNextRank => profile.ExpToNextRank;
    public float ExpFill => profile.ExpFill;
    public int MaxPlayerRank => profile.MaxPlayerRank;
    public bool IsAtMaxPlayerRank => profile.IsAtMaxPlayerRank;
    public float XpBonus => profile.XpBonus;
    public long TotalPower => profile.TotalPower;
    public string CustomName => profile.CustomName;
    public string CustomMessage => profile.CustomMessage;
    public string PrivateName => profile.PrivateName;
    public int BirthMonth => profile.BirthMonth;
    public int BirthDay => profile.BirthDay;
    public bool BirthdayChangeFree => profile.BirthdayChangeFree;
    public string Icon => profile.Icon;
    public string? IconAddress => profile.IconAddress;
    public MonsterRarity IconRarity => profile.IconRarity;
    public Monster? FavoriteMob => profile.FavoriteMob;
    public int VipPoints => profile.VipPoints;
    public int VipLevel => profile.VipLevel;
    public int VipPointsAtCurrentLevel => profile.VipPointsAtCurrentLevel;
    public int VipPointsToNextLevel => profile.VipPointsToNextLevel;
    public float VipFill => profile.VipFill;
    public int Shard => profile.Shard;
    public string ShardName => profile.ShardName;
    public string? Cluster => profile.Cluster;
    public bool IsNotificationBlocked(NotificationType type) => profile.IsNotificationBlocked(type);
    public int GetRank() => Rank;
    public int GetRank(long exp) => Tables.HeroLevel(exp);

    /// <summary>For trying things out: the server does not learn of it.</summary>
    public void OverridePlayerRank(int rank)
    {
        if (User is { } user)
            user.Exp = Tables.HeroXpAtLevel(rank);
    }

    /// <summary>Returns what people in stories call the player, even if the player has never entered a name.</summary>
    public string GetPlayerFirstName() =>
        PrivateName.Length > 0 ? PrivateName : CustomName.Length > 0 ? CustomName : host.Part<StringTables>().Get("UI", "StoryNewcomer");

    /// <summary>None until the start has found or made an account.</summary>
    public LocalSaveData? LocalSaveData => parts.Save.Data;
    public Task SaveLocalData() => parts.Save.WriteAsync();
    public Task ReloadLocalSaveData() => parts.Save.ReloadAsync();
    public Task SaveRestoreFailSafe() => parts.Save.KeepCodeAsync();
    public void DeleteLocalData() => parts.Save.Delete();
    public Task OverwriteSaveDataFromRestoreAsync(RestoreResponse response, string? code) =>
        OverwriteSaveDataFromRestoreAsync(response.Clid, response.Uid, code, response.ClientVariables);
    public Task OverwriteSaveDataFromRestoreAsync(string? credential, string? uid, string? code, Dictionary<ClientVariable, string>? variables) =>
        parts.Save.TakeRestoredAsync(credential, uid, code, variables);
    public bool BagAutoSell { get => parts.Save.BagAutoSell; set => parts.Save.BagAutoSell = value; }

    public string GetClientVariable(ClientVariable variable, string otherwise) => parts.Variables.Get(variable, otherwise);
    public Task<bool> SetSaveClientVariables(
        ClientVariable variable, string value, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError) =>
        parts.Variables.SetAsync(variable, value, forceSaveLocal, responseHandling);
    public Task<bool> SetSaveClientVariables(
        Dictionary<ClientVariable, string> variables, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError) =>
        parts.Variables.SetAsync(variables, forceSaveLocal, responseHandling);
    public Task<Dictionary<int, SubAccount>?> GetSubAccountsAsync(ResponseHandling responseHandling = ResponseHandling.None, bool forceRefetch = false) =>
        parts.Variables.GetSubAccountsAsync(responseHandling, forceRefetch);
    public TutorialStatus TutorialStatus => parts.Variables.TutorialStatus;
    public bool IsInitialTutorialDone => parts.Variables.IsInitialTutorialDone;

    public bool CanShowName() => parts.Variables.CanShowName();

    public Monster? MenuCharacterMob => parts.Home.MenuCharacterMob;
    public string? MenuCharacter => parts.Home.MenuCharacter;
    public string? MenuCharacterName => parts.Home.MenuCharacterName;
    public string? HomeScreenLayeredModel => parts.Home.LayeredModel;
    public string? MenuHomeScript => MenuCharacterMob?.HomeScript;
    public Monster? MenuCardMob => parts.Home.MenuCardMob;
    public string MenuCardName => MenuCardMob?.Name ?? "";
    public string MenuShowCard => parts.Home.MenuShowCard;
    public bool IsMenuShowCard => parts.Home.IsMenuShowCard;
    public bool HomeScreenShowLayeredModel => parts.Home.ShowsCharacter;
    public bool HomeScreenShowCard => !HomeScreenShowLayeredModel;
    public string? FavoriteMobNameShort => parts.Home.FavoriteMobNameShort;
    public string? FavoriteTeamName => parts.Home.FavoriteTeamName;
    public string? FavoriteTeamNameShort => FavoriteTeamName is { Length: > 3 } team ? team[..3] : FavoriteTeamName;
    public string MenuBackgroundName => parts.Home.MenuBackgroundName;
    public MenuBackground MenuBackground => new(MenuBackgroundName);
    public string MenuBackgroundThumbnail => "HSS" + MenuBackgroundName;
    public string? FishingCharacter => LocalSaveData?.GetClientVariable(ClientVariable.FishCharacter, null);

    public PackagePayout? LoginPayout => parts.News.LoginPayout;
    public bool LoginBeginner => parts.News.LoginBeginner;
    public List<LoginPackage>? NextSevenPackages => parts.News.NextSevenPackages;
    public int LoginClaimIndex => parts.News.LoginClaimIndex;
    public Dictionary<string, NewsClient>? News => parts.News.News;
    public long LastReadMin => parts.News.LastReadMin;
    public PackagePayout? ClaimLoginPayout() => parts.News.ClaimLoginPayout();

    public long GetPlaytimeMinutes() => parts.Played.Minutes;
    public GameReviewPromptStatus? GameReviewPromptStatus { get => parts.Review.Status; set => parts.Review.Status = value; }
    public bool ShouldShowReviewPrompt() => parts.Review.ShouldShow();
    public Task ShowReviewPrompt() => parts.Review.ShowAsync();
    public void SyncReviewPromptStatus(bool declined) => parts.Review.NoteAnswer(declined);

    public GuildIncidental? Guild => house.Guild;
    public GuildRole? UserGuildRole => house.Role;
    public string? Gid => house.Gid;
    public long GuildXp => house.Xp;
    public int GuildLevel => house.Level;
    public int GuildMaxMemberCount => house.MostMembers;
    public bool CanFish => house.CanFish;
    public Dictionary<string, long> CatBounties => house.CatBounties;
    public Dictionary<string, CatMilestoneClient> CatMilestones => house.CatMilestones;
    public Dictionary<string, int> CatMilestonesClaimed => house.CatMilestonesClaimed;
    public long NextGuildLogin { get => house.NextLogin; set => house.NextLogin = value; }

    public Dictionary<RefillableCurrency, RefillableCurrencyProgress> RefillablesProgress => refills.Progress;
    public Dictionary<RefillableCurrency, long> Refillables => refills.Amounts;
    public long RefillableCheckUtx => refills.CountedUntil;
    public long Stamina => refills.Stamina;
    public int InvestigateStoneRefillsToday => refills.InvestigationsBoughtToday;
    public int ArenaStoneRefillsToday => refills.ArenaBoughtToday;
    public int ClusterArenaStoneRefillsToday => refills.ClusterArenaBoughtToday;

    public Dictionary<string, MonsterInstance> MonsterData => owned.Monsters;
    public Dictionary<string, PostCardInstance> PostCardData => owned.PostCards;
    public Dictionary<string, AccessoryInstance> AccessoryData => owned.Accessories;
    public Dictionary<string, SubAccessoryInstance> SubAccessoryData => owned.SubAccessories;
    public Dictionary<string, SpiritInstance> SpiritData => owned.Spirits;
    public Dictionary<string, long> CommonAccessoryData => owned.CommonAccessories;
    public Dictionary<string, long> CommonSubAccessoryData => owned.CommonSubAccessories;
    public Dictionary<string, long> CommonAccessoryMaxData => owned.AllCommonAccessories;
    public Dictionary<string, long> CommonSubAccessoryMaxData => owned.AllCommonSubAccessories;
    public Dictionary<string, long> Currencies => owned.AmountsOf(Belonging.Currencies);
    public Dictionary<string, long> ImproveItems => owned.AmountsOf(Belonging.ImproveItems);
    public Dictionary<string, long> AwkTokens => owned.AmountsOf(Belonging.AwkTokens);
    public Dictionary<string, long> Recipes => owned.AmountsOf(Belonging.Recipes);
    public Dictionary<string, long> Tickets => owned.AmountsOf(Belonging.Tickets);
    public Dictionary<string, long> FreeGems => owned.AmountsOf(Belonging.FreeGems);
    public Dictionary<string, long> MaestroBrushTokens => owned.AmountsOf(Belonging.MaestroBrushTokens);
    public Dictionary<string, long> Awks => owned.Awakenings;
    public Dictionary<string, long> TotalGems => owned.AllGems;
    public Dictionary<string, (ChestClient Chest, int Quantity)> Chests => owned.Chests;
    public Dictionary<string, long> Gems => owned.Gems;
    public Dictionary<string, Dictionary<string, long>> Shops => owned.Shops;
    public long PaidStones => owned.PaidStones;
    public long FreeStones => owned.FreeStones;
    public long TotalStones => owned.TotalStones;
    public List<string> Relationships => owned.Relationships;
    public HashSet<string> ClientFlags => owned.ClientFlags;
    public int GetChestsAmount(string chest) => Chests.GetValueOrDefault(chest).Quantity;
    public ChestClient? GetChest(string chest) => owned.GetChest(chest);
    public IEnumerable<MonsterInstance> GetAllMonsterInstances() => MonsterData.Values;
    public IEnumerable<PostCardInstance> GetAvailablePostCards() => WithModels(PostCardData.Values, catalogues.GetProvider<PostCard>());
    public IEnumerable<SpiritInstance> GetAvailableSpirits() => WithModels(SpiritData.Values, catalogues.GetProvider<Spirit>());
    public Dictionary<string, MonsterInstance>? GetMonsterInstancesDictionary(IEnumerable<string> types, bool allowMissing) =>
        owned.FindMonsters(types, allowMissing, catalogues.GetProvider<Monster>());

    public bool TryGetMonsterInstance(string? uid, string modelType, [NotNullWhen(true)] out MonsterInstance? instance)
    {
        instance = uid is not null && uid == Uid ? MonsterData.GetValueOrDefault(modelType) : null;
        return instance is not null;
    }

    public void StoreMonsterInstance(string? uid, string modelType, MonsterInstance instance) => MonsterData[modelType] = instance;
    public long MonsterInstanceXPAtLevel(int level) => Tables.CharXpAtLevel(level);
    public int MonsterInstanceLevel(long xp, int levelOverride = 0) => Tables.CharLevel(xp, levelOverride);

    /// <summary>What a merge gives back, as a bundle: level 0 stands for fragments.</summary>
    public static PackagePayout GemsPackagePayout(Gem gem, IReadOnlyDictionary<int, int> counts) => Tables.GemsPackagePayout(gem, counts);

    private static IEnumerable<T> WithModels<T, M>(IEnumerable<T> instances, IModelContainerProvider<M> models) where T : IModelInstance<M> where M : Model
    {
        foreach (var instance in instances)
        {
            instance.CacheSingleton(models);
            yield return instance;
        }
    }
}

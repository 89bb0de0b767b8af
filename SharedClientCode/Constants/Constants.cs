namespace Duskmere;

public static class Constants
{
    public const string GOLD = "Gold";
    public const string PSTONES = "PStones";
    public const string FSTONES = "FStones";
    public const string TOTAL_STONES = "TotalStones";
    public const string TOTAL_MAESTRO_BRUSH_TOKENS = "TotalMaestroBrushTokens";
    public const string CAPITAL = "Capital";
    public const string TWO_HOUR_TICKET = "CampTicket2";
    public const string FIVE_HOUR_TICKET = "CampTicket5";
    public const string TEN_HOUR_TICKET = "CampTicket10";
    public const string EGG_PURCHASE_TICKET = "EggPurchaseTicket";
    public const string EGG_WARMING_TICKET = "EggWarmingTicket";
    public const string TIMED_CUMULATIVE_BONUS_Ticket = "AccGachaTicket";
    public const string SUMMON_TICKET = "MainGachaTicket";
    public const string INVESTIGATION_TICKET = "InvestigationTicket";
    public const string ARCANE_LIGHT = "ArcaneLight";
    public const string EMPTY_BOTTLE = "EmptyBottle";
    public const string PRIZE_MONEY = "PrizeMoney";
    public const string HOUSE_MEDAL = "HouseMedal";
    public const string CHAMPION_TROPHY = "ChampionTrophy";
    public const string HAMMER_SSR = "HammerSSR";
    public const string HAMMER_SR = "HammerSR";
    public const string HAMMER_R = "HammerR";
    public const string HAMMER_RING_SSR = "HammerRingSSR";
    public const string HAMMER_NECK_SSR = "HammerNeckSSR";
    public const string HAMMER_EAR_SSR = "HammerEarSSR";
    public const string HAMMER_BROC_SSR = "HammerBrocSSR";
    public const string HAMMER_PERF_SSR = "HammerPerfSSR";
    public const string MAESTRO_BRUSH_TOKEN = "MaestroBrushToken";
    public const string SUPER_RARE_FLOWER = "SuperRareFlower";
    public const string SELECT_POSTCARD_CHEST_A = "SelectPostCardChestA";
    public const string SELECT_POSTCARD_PACK = "SelectPostCardPackA";

    public const string SET_DRAGON = "Dragon";
    public const string SET_RUNE = "Rune";
    public const string SET_DIVINE = "Divine";
    public const string SET_ADAMANTITE = "Adamantite";
    public const string SET_MITHRIL = "Mithril";
    public const string SET_CRYSTAL = "Crystal";
    public const string SET_PLATINUM = "Platinum";
    public const string SET_GOLD = "Gold";
    public const string SET_SILVER = "Silver";
    public const string SET_STEEL = "Steel";

    public const int PLATOON_SIZE = 6;
    public const int PLATOONS_PER_PAGE = 20;
    public const int PLATOONS_PAGE_LIMIT = 10;
    public const int PLATOONS_ARENA_SIZE = 4;
    public const int PLATOONS_WAR_SIZE = 20;
    public const int PLATOONS_RAID_SIZE = 1;
    public const int RAID_SEATS = 3;

    /// <summary>Players in a ranking. The game shows "500+" as the place of everybody below them.</summary>
    public const int RANKED_PLAYERS = 500;
    public const int RANKED_GUILDS = 20;
    public const int RESTORE_CODE_LENGTH = 12;
    public const int MAX_SSR_EXCHANGES = 5;
    public const int ARENA_COOLDOWN_SECONDS = 10;
    public const int ARENA_PER_DAY = 5;
    public const int CLUSTER_ARENA_PER_DAY = 10;
    public const int CONQUEST_INVESTIGATE_PER_DAY = 3;
    public const int MAX_STAMINA = 300;
    public const int ARENA_REQUIRED_FLOOR = 20;
    public const int CLUSTER_ARENA_REQUIRED_FLOOR = 50;
    public const int CAMP_REQUIRED_FLOOR = 17;
    public const int WAR_MAX_DEATHS = 2;
    public const int GUILD_NAME_MAX_LENGTH = 9;
    public const int GUILD_INTRO_MAX_LENGTH = 150;
    public const int GUILD_BULLETIN_MAX_LENGTH = 1000;

    /// <summary>In seconds.</summary>
    public const int MAIL_REFRESH_INTERVAL = 900;

    public const int CACHE_TOKEN_LIFESPAN_MINUTES = 60;
    public const long SECONDS_IN_DAY = 86400;
    public const long MAX_TOTAL_POWER_SEARCH = 9999999999;

    public const string CHAT_CACHE_NAME = "nl-prd-chat-cache";
    public const string GAME_CACHE_NAME = "nl-prd-game-cache";
    public const string STREAM_CACHE_NAME = "nl-prd-stream-cache";

    /// <summary>The icon of a guild that has chosen none.</summary>
    public const string GUILD_DEFAULT_ICON = "DarkLamp";

    public const string DEFAULT_FAVORITE = "Hero01";
    public const string DEFAULT_MENU_CHARACTER = "CharWesAcademy";
    public const string DEFAULT_MENU_BACKGROUND = "BG_default";
    public const string LOGIN_CLAIMED_TODAY_PREFIX = "LoginToday-";
    public const string NLWARNING = "NLWARNING";

    private static readonly (string House, (string Short, string Full)[] Characters)[] houses =
    [
        ("Winterholt", [("Dov", "Dov"), ("Per", "Percival"), ("Ned", "Nedrick"), ("Wes", "Wesley")]),
        ("Thornquay", [("Gar", "Garret"), ("Max", "Max"), ("Col", "Colby")]),
        ("Mossgrove", [("Fin", "Finley"), ("Lin", "Linden"), ("Ash", "Ash")]),
        ("Goldmarrow", [("Vic", "Victor"), ("Bas", "Bastian"), ("Nor", "Norbert")]),
        ("Emberlily", [("Emi", "Emil"), ("Qui", "Quill"), ("Oth", "Otho")]),
        ("Dimhollow", [("Mor", "Mortimer"), ("Sil", "Sil"), ("Wol", "Wolfram")]),
        ("Palewarden", [("Dre", "Drexel"), ("Nik", "Niklas")]),
        ("Ashmere", [("Ost", "Ostin"), ("Bry", "Bryce"), ("Tob", "Tobin"), ("Cas", "Casper")]),
        ("Velgrave", [("Hlm", "Holm"), ("Jas", "Jasper"), ("Roy", "Royce")]),
        ("Vinemoor", [("Aug", "August"), ("Hub", "Hubert"), ("Pip", "Pip"), ("Ivo", "Ivor")]),
        ("Wyrmholt", [("Duk", "Duke"), ("Eug", "Eugene")]),
        ("Thistlewynd", [("Tho", "Thorne"), ("Raf", "Rafael"), ("Gre", "Gregor")]),
        ("Grimfen", [("Lau", "Laurent"), ("Odo", "Odoric"), ("Jsn", "Jason"), ("Ian", "Ian")]),
        ("Blackbarrow", [("Ulr", "Ulric"), ("Ver", "Vernon")]),
        ("Elderhame", [("Yan", "Yannick"), ("Abe", "Abel"), ("Zac", "Zachary")]),
        ("Rookmere", [("Hec", "Hector"), ("Wil", "Wilmot"), ("Arn", "Arnold")]),
        ("Brackenspire", [("Cle", "Clement"), ("Ger", "Gerard")]),
    ];

    public static readonly OrderedDictionary<string, string> MobShortNameToTeam = Members(character => character.Short, (house, _) => house);
    public static readonly OrderedDictionary<string, string> MobNameToTeam = Members(character => character.Full, (house, _) => house);
    public static readonly OrderedDictionary<string, string> MobNameShortToFull = Members(character => character.Short, (_, full) => full);

    public static OrderedDictionary<string, List<string>> TeamToShortName { get; } =
        new(houses.Select(house => KeyValuePair.Create(house.House, house.Characters.Select(character => character.Short).ToList())));

    private static OrderedDictionary<string, string> Members(Func<(string Short, string Full), string> key, Func<string, string, string> value) =>
        new(houses.SelectMany(house => house.Characters.Select(character => KeyValuePair.Create(key(character), value(house.House, character.Full)))));
}

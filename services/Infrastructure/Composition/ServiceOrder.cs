namespace Nightlore;

/// <summary>
/// The order in which the game's services are registered, whichever part of the game adds them. It is behaviour: initializers, starters and services that
/// run in every frame are called in it. A service that doesn't mind needs no place here: it comes behind all others, and behind whatever it needs.
/// </summary>
public static class ServiceOrder
{
    public const string ViewModels = nameof(ViewModels);
    public const string AudioManager = nameof(AudioManager);
    public const string CommandKeys = nameof(CommandKeys);
    public const string CommandLoaders = nameof(CommandLoaders);

    private static readonly string[] names =
    [
        "TimeService",
        "RoutineFactory",
        "BConsole",
        "VIPService",
        "Messenger",
        "AppSystemService",
        "DataStoreService",
        "InjectableInstantiator",
        "RenderTextureProvider",
        "RenderTextureFadeService",
        "NLScreenConfig",
        "HomeTachieService",
        "TeamService",
        "ExchangeShopService",
        "CharacterThumbnailFactory",
        "CharacterFullSizeSpriteFactory",
        "LocalizationService",
        "NLNotificationBubbleService",
        "AssetCatalogService",
        "StandardAssetScope",
        "GameEntryPoint",
        "TextService",
        "PopupFactory",
        "PopupFactoryHudController",
        "PopupNavigation",
        "NetworkService",
        "NetworkCache",
        "IncidentalService",
        "NetworkCacheTimestampService",
        "RelationshipService",
        "RelationshipBuffsProvider",
        "MissionService",
        "PlayerSave",
        "SignIn",
        "PlayerDataService",
        "PlayerDataLocalSaveMessageHandler",
        "PlayerInventoryProvider",
        "TrainingService",
        "WarService",
        "InputService",
        "CharacterService",
        "ChibiService",
        "PackageService",
        "ShardService",
        "ClusterService",
        "RaidService",
        "MailService",
        "CommentsService",
        "SDKService",
        "CloudSaveService",
        ViewModels,
        "JsonInvalidationService",
        "TranslationService",
        "ModelContainerService<Monster>",
        "ModelContainerService<PostCard>",
        "ModelContainerService<Accessory>",
        "ModelContainerService<SubAccessory>",
        "ModelContainerService<Gem>",
        "ModelContainerService<Spirit>",
        "ModelContainerService<Buff>",
        "ModelContainerService<Ability>",
        "ModelContainerService<AbilityConfig>",
        "ModelContainerService<BattleTargeting>",
        "ModelContainerService<AbilityEffect>",
        "ModelContainerService<AnimationConfig>",
        "ModelContainerService<MonsterConditions>",
        "ModelContainerService<HouseCat>",
        "ModelContainerService<HouseFish>",
        "ModelContainerService<ItemLocations>",
        "ModelContainerService<BattleAnimation>",
        "ModelContainerService<AbilityAI>",
        "CampusService",
        "CampusStatBonusProvider",
        "EventsService",
        "StoryPackages",
        "ScheduleAdPopupsService",
        "SpecialsService",
        "TopicCacheService",
        "ChatService",
        "BadWordService",
        "FriendsService",
        "HouseService",
        "StoryChatService",
        "ServerNotificationService",
        "NLMultiModelContainerProvider",
        "ModelImageProvider",
        "MonsterInstanceDetailsCollectionSortFilter",
        "MultiModelContainerService<BuffComponent,BuffComponentFile>",
        "MultiModelContainerService<AbilityComponent,AbilityComponentFile>",
        "BattleStatPresetService",
        "ClientBattleDataService",
        "FileService",
        "SplashScreenController",
        "EventSystem",
        "GlobalBackNavigationDispatcher",
        "BrindleUIInputModule",
        AudioManager,
        "Battle",
        "StoryEventService",
        CommandKeys,
        CommandLoaders,
    ];

    public static IReadOnlyList<string> Names => names;

    public static int IndexOf(string slot) => Array.IndexOf(names, slot) is >= 0 and var index ? index : names.Length;

    /// <summary>Each behind those that its constructor asks for; else as they came.</summary>
    public static List<Type> ByNeed(IReadOnlyList<Type> services)
    {
        List<Type> ordered = [];
        HashSet<Type> seen = [];
        foreach (var service in services)
            Add(service);
        return ordered;

        void Add(Type service)
        {
            if (!seen.Add(service))
                return;
            var needed = service.GetConstructors().SelectMany(static x => x.GetParameters()).Select(static x => x.ParameterType).ToHashSet();
            foreach (var other in services.Where(x => needed.Any(x.IsAssignableTo)))
                Add(other);
            ordered.Add(service);
        }
    }

    /// <summary>The class's name, with the names of its arguments: ModelContainerService&lt;Monster&gt;.</summary>
    public static string SlotOf(Type service) => service.IsGenericType
        ? $"{service.Name[..service.Name.IndexOf('`')]}<{string.Join(',', service.GenericTypeArguments.Select(x => x.Name))}>"
        : service.Name;
}

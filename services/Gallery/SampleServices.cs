using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What screens ask of the game around them, without an account or a server.</summary>
public static class SampleServices
{
    public static void Add(ContainerBuilder builder, SceneObject owner)
    {
        var host = owner.Host;
        builder.RegisterInstance(host.Part<GameMessenger>().Messenger).ExternallyOwned();
        builder.RegisterInstance(host.Part<EventSystem>()).ExternallyOwned();
        builder.RegisterInstance(new BrindleUIInputModule(host));
        builder.RegisterInstance<ILogger>(new BConsole(host, host.Part<GameLog>().Logger));
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterType<InputService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<CameraManager>().SingleInstance();
        builder.Register(_ => new RoutineFactory(owner)).As<IRoutineFactory>().SingleInstance();
        builder.RegisterAudioManager(host.Part<Mixer>(), owner.AddComponent<AudioListener>());
        builder.RegisterType<NotificationBubbleServiceBase>().As<INotificationBubbleService>().SingleInstance();
        builder.RegisterType<FrameEntryPoints>().SingleInstance();
        builder.RegisterType<EmptyViewModel>().InstancePerLifetimeScope();
        builder.RegisterType<ShellPagePlayer>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPagePurse>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPageNetwork>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<BadWordService>().SingleInstance();
        builder.RegisterType<TimeService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPageDevice>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPageCampusGate>().AsImplementedInterfaces().SingleInstance();
        AddCatalogues(builder);
        NumberFormatters.Register(host.Part<StringTables>());
        GameFormatters.Register(host.Part<StringTables>());
    }

    private static void AddCatalogues(ContainerBuilder builder)
    {
        var content = new Duskmere.ContentFolder(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6"));
        builder.RegisterInstance<IModelMultiContainerProvider>(content);
        builder.RegisterInstance(content.GetProvider<Gem>());
        builder.RegisterInstance(content.GetProvider<Ability>());
        builder.RegisterInstance(content.GetProvider<Buff>());
        builder.RegisterInstance((IModelContainerProviderEnumerable<ItemLocations>)content.GetProvider<ItemLocations>());
        builder.RegisterType<SoughtThing>().SingleInstance();
        AddPlayer(builder, content);
        builder.RegisterInstance(content.BattleStatsProvider);
        builder.RegisterType<CampusStatBonusProvider>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<RelationshipBuffsProvider>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.Register(static x => new RelationshipService(x.Resolve<RelationshipBuffsProvider>(), x.Resolve<INLInventoryProvider>(), null!, null!,
            new IncidentalService(), new AnswerOrder())).SingleInstance();
        builder.RegisterType<PlayerInventoryProvider>().AsSelf().As<INLInventoryProvider>().SingleInstance();
        builder.RegisterType<CharacterThumbnailFactory>().SingleInstance();
        builder.RegisterType<CharacterFullSizeSpriteFactory>().SingleInstance();
        builder.RegisterType<ModelImageProvider>().AsImplementedInterfaces().SingleInstance();
    }

    /// <summary>Adds a player who hasn't signed in: nothing is ever loaded, asked or saved.</summary>
    private static void AddPlayer(ContainerBuilder builder, Duskmere.ContentFolder content)
    {
        var save = new PlayerSave(null!, null!, null!, null!, null!);
        var player = new PlayerProfile(save, content.GetProvider<Monster>(), null!, null!, null!);
        builder.RegisterInstance(save);
        builder.RegisterInstance(player);
        builder.RegisterInstance(new AccountVariables(save, player, null!));
        builder.RegisterInstance(new OwnedThings());
    }
}

/// <summary>A player for the gallery.</summary>
public sealed class ShellPagePlayer : IShellPlayer
{
    public int Rank { get; set; } = 27;
    public float ExpFill { get; set; } = 0.71f;
    public string CustomName { get; set; } = "Rowan Ashby";
    public string Icon { get; set; } = "CharWesAcademy";
    public long TotalPower { get; set; } = 58_210;
    public long Stamina { get; set; } = 84;
    public string? RCode { get; set; } = "LAMP12MOON34";
    public bool IsInitialTutorialDone { get; set; } = true;
    public GameReviewPromptStatus? GameReviewPromptStatus { get; set; }
}

public sealed class ShellPagePurse : IInventoryProvider
{
    /// <summary>The player has as much of everything.</summary>
    public long Amount { get; set; } = 3420;

    public long GetAmount(string category, string key) => Amount;

    public long GetAmount(IInventoryKey key) => Amount;

    public bool CanConsume(string category, string key, long amount) => amount <= Amount;

    public bool CanConsume(IInventoryKey key, long amount) => amount <= Amount;

    public bool CanConsume(string category, IReadOnlyDictionary<string, int>? costs) => true;

    public bool CanConsume(string category, IReadOnlyDictionary<string, long>? costs) => true;

    public List<IInventoryKey> GetKeys(string category) => [];

    public void ReturnAmount(string category, string key, long amount) { }
}

public sealed class ShellPageDevice : IScreenConfig
{
    public Rect SafeArea => new(0, 0, Host.Current.Part<GameScreen>().Size.X, Host.Current.Part<GameScreen>().Size.Y);
}

public sealed class ShellPageCampusGate : ICampusAccess
{
    public bool IsInitialized => true;
}

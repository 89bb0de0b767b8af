using System.Reflection;
using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>The stories. Keys and asset collectors of commands are found by themselves, in the order of their names.</summary>
public sealed class StoryServices : IServiceModule
{
    private static readonly Assembly[] rooms = [typeof(StoryCommandKeyBase).Assembly, typeof(StoryEventService).Assembly, typeof(StoryServices).Assembly];

    public void Register(ServiceSlots slots)
    {
        StoryCompiler.Register(slots.Scope.Host.Part<Engine.AssetLibrary>());
        slots.Add(nameof(StoryEventService), static x => x.RegisterService<ContentStoryPresets>().As<IStoryPresetsSource>().SingleInstance());
        slots.Add(nameof(StoryEventService), static x => x.RegisterService<LoggedAttributionEvents>().As<IAttributionEvents>().SingleInstance());
        slots.Add(ServiceOrder.CommandKeys, static x => AddAll<StoryCommandKeyBase>(x));
        slots.Add(ServiceOrder.CommandLoaders, static x => AddAll<IStoryCommandAssetProvider>(x));
    }

    /// <summary>For gallery pages and tests, which have no account and no server.</summary>
    public static void AddSample(ContainerBuilder builder, Engine.Host host)
    {
        IDisposable? fades = null;
        StoryCompiler.Register(host.Part<Engine.AssetLibrary>());
        AddAll<StoryCommandKeyBase>(builder);
        AddAll<IStoryCommandAssetProvider>(builder);
        builder.RegisterService<StoryEventService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterService<FolderStoryPresets>().As<IStoryPresetsSource>().SingleInstance();
        builder.RegisterService<LoggedAttributionEvents>().As<IAttributionEvents>().SingleInstance();
        builder.RegisterService<DataStoreService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterService<SampleNames>().As<IPlayerNameInputHandler>().SingleInstance();
        builder.RegisterService<RenderTextureProvider>().SingleInstance();
        builder.RegisterService<RenderTextureFadeService>().SingleInstance()
            .OnActivated(x => fades = host.On(Engine.FrameStep.LateTicks, x.Instance.PostLateTick)).OnRelease(_ => fades?.Dispose());
        builder.RegisterService<SampleLocalSave>().SingleInstance().AutoActivate();
    }

    public static IEnumerable<Type> TypesOf<T>() => rooms.SelectMany(x => x.GetTypes())
        .Where(x => x is { IsClass: true, IsAbstract: false } && x.IsAssignableTo(typeof(T)))
        .OrderBy(x => x.FullName, StringComparer.Ordinal);

    private static void AddAll<T>(ContainerBuilder builder)
    {
        foreach (var type in TypesOf<T>())
            builder.RegisterService(type).AsSelf().As(typeof(T)).SingleInstance();
    }
}

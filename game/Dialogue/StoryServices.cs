/*
 * Registers what stories need, in one of two ways: Register fills the slots of the game, while
 * AddSample fills a container builder directly, with presets from a folder and sample services for
 * names and saves. Both hand the asset library to StoryCompiler first. Both leave command keys and
 * loaders to AddAll, so a new command needs no line here as long as its type has the right ending,
 * base type and assembly.
 */
using System.Reflection;
using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>
/// The stories. Keys and asset collectors of commands are found by themselves: what is called SomethingKey and SomethingLoader, in the order of their names.
/// </summary>
public sealed class StoryServices : IServiceModule
{
    private const string Keys = "Key";
    private const string Loaders = "Loader";

    /// <summary>
    /// Limits the search of AddAll: a type from another assembly isn't registered, even when its
    /// name fits.
    /// </summary>
    private static readonly Assembly[] rooms = [typeof(StoryCommandKeyBase).Assembly, typeof(StoryEventService).Assembly, typeof(StoryServices).Assembly];

    public void Register(ServiceSlots slots)
    {
        StoryCompiler.Register(slots.Scope.Host.Part<Engine.AssetLibrary>());
        slots.Add(nameof(StoryEventService), static x => x.RegisterService<ContentStoryPresets>().As<IStoryPresetsSource>().SingleInstance());
        slots.Add(nameof(StoryEventService), static x => x.RegisterService<LoggedAttributionEvents>().As<IAttributionEvents>().SingleInstance());
        slots.Add(ServiceOrder.CommandKeys, static x => AddAll<StoryCommandKeyBase>(x, Keys));
        slots.Add(ServiceOrder.CommandLoaders, static x => AddAll<IStoryCommandAssetProvider>(x, Loaders));
    }

    /// <summary>For gallery pages and tests, which have no account and no server.</summary>
    public static void AddSample(ContainerBuilder builder, Engine.Host host)
    {
        // Shared by the two callbacks of the fade service below: its activation hooks PostLateTick
        // onto the late ticks of the host and keeps the handle here, and its release ends that
        // hook.
        IDisposable? fades = null;
        StoryCompiler.Register(host.Part<Engine.AssetLibrary>());
        AddAll<StoryCommandKeyBase>(builder, Keys);
        AddAll<IStoryCommandAssetProvider>(builder, Loaders);
        builder.RegisterService<StoryEventService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterService<FolderStoryPresets>().As<IStoryPresetsSource>().SingleInstance();
        builder.RegisterService<LoggedAttributionEvents>().As<IAttributionEvents>().SingleInstance();
        builder.RegisterService<DataStoreService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterService<SampleNames>().As<IPlayerNameInputHandler>().SingleInstance();
        builder.RegisterService<RenderTextureProvider>().SingleInstance();
        builder.RegisterService<RenderTextureFadeService>().SingleInstance()
            .OnActivated(x => fades = host.On(Engine.FrameStep.LateTicks, x.Instance.PostLateTick)).OnRelease(_ => fades?.Dispose());
        // Made as soon as the container is built, without waiting for something to ask for it.
        builder.RegisterService<SampleLocalSave>().SingleInstance().AutoActivate();
    }

    /// <summary>
    /// Each type can be resolved as itself or among all of T, and both give the same instance.
    /// </summary>
    private static void AddAll<T>(ContainerBuilder builder, string ending)
    {
        foreach (var type in Engine.TypeRegistry.FindNamed(ending, typeof(T)).Where(static x => rooms.Contains(x.Assembly)))
            builder.RegisterService(type).AsSelf().As(typeof(T)).SingleInstance();
    }
}

using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>The popup stack, the ways through the game, and what stands around the screens.</summary>
internal sealed class ShellServices : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.Only<GlobalBackNavigationDispatcher>();
        slots.ViewModel<OneButtonViewModel>();
        slots.Add(nameof(PopupFactory),
            x => x.RegisterService<CameraManager>().AsSelf().AsImplementedInterfaces().SingleInstance().IfNotRegistered(typeof(CameraManager)));
        slots.Add(nameof(PopupFactoryHudController),
            x => x.RegisterService<NotificationBlocks>().AsSelf().As<IGameEntryBeforeInitialization>().SingleInstance());
        slots.Add(nameof(GlobalBackNavigationDispatcher), x => x.RegisterBuildCallback(static scope => scope.Resolve<GlobalBackNavigationDispatcher>()));
    }
}

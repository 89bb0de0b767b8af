using Autofac;
using Brindle;

namespace Nightlore;

internal sealed class RemindersModule : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.Add(nameof(SDKService), static x => x.RegisterService<DesktopNotifications>().As<IDesktopNotifications>().SingleInstance());
        slots.Add(nameof(SDKService), static x => x.RegisterService<ReminderSchedule>().AsSelf().SingleInstance());
    }
}

/*
 * Registers one CampusService and, under that service's name, a single shared CampusSeats
 * instance.
 */
using Brindle;

namespace Nightlore;

internal sealed class CampusModule : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.Singleton<CampusService>();
        slots.Add(nameof(CampusService), static x => x.RegisterService<CampusSeats>().SingleInstance());
    }
}

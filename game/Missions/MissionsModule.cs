/*
 * Registers MissionService as a singleton, so its users share the same lists.
 */
namespace Nightlore;

internal sealed class MissionsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<MissionService>();
}

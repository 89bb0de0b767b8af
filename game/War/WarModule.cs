/*
 * Registers the war service as a singleton in the slots it is given.
 */
namespace Nightlore;

internal sealed class WarModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<WarService>();
}

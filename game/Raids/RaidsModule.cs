namespace Nightlore;

internal sealed class RaidsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<RaidService>();
}

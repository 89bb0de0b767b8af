namespace Nightlore;

internal sealed class HomeModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<HomeTachieService>();
}

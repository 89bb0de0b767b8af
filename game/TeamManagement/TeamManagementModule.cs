namespace Nightlore;

internal sealed class TeamManagementModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<TeamService>();
}

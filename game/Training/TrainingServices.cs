namespace Nightlore;

/// <summary>Improving characters and their equipment.</summary>
internal sealed class TrainingServices : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<TrainingService>();
}

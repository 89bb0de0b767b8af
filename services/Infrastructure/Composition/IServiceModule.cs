namespace Nightlore;

/// <summary>
/// Registers what needs more words than <see cref="GameServiceAttribute"/>. Modules are found by themselves; one needs a constructor without arguments.
/// </summary>
public interface IServiceModule
{
    void Register(ServiceSlots slots);
}

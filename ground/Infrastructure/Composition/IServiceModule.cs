namespace Nightlore;

/// <summary>Puts the services of one feature into their slots. Modules are found by themselves; one needs a constructor without arguments.</summary>
public interface IServiceModule
{
    void Register(ServiceSlots slots);
}
